/*
 * Follows one video mark through a test server: not yet set, set, read back and cleared, with the
 * offer asked for in between.
 */
import { expect, test } from 'vitest'
import { startTestServer } from '../../testServer.ts'

const offer = 'GET /onboarding/video/show/?driveType=USER_DRIVE&videoMarkName=drive-tour'

test('a video is offered until its user has marked it, and again after clearing', async () => {
  const { signIn, visitor } = await startTestServer()
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  expect(await teacher(offer)).toMatchObject({ data: true })

  await teacher('POST /videoMark/drive-tour', { infoMsgKeys: 'drive-tour', status: 'SEEN' })
  expect(await teacher('GET /videoMark/drive-tour')).toMatchObject({ status: 'SEEN', infoMsgKeys: ['drive-tour'] })
  // The student has marked nothing, so a mark shared by all accounts would turn the second value
  // false.
  expect([(await teacher(offer)).data, (await student(offer)).data]).toEqual([false, true])

  await teacher('POST /videoMark/clear', {})
  expect(await teacher(offer)).toMatchObject({ data: true })
  expect(await visitor()(offer)).toMatchObject({ status: 401 })
})
