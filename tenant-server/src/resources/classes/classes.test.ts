import { expect, test } from 'vitest'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { startTestServer } from '../../testServer.ts'

test('a teacher sees the classes of one kind, and who is in them', async () => {
  const { signIn } = await startTestServer()
  const ask = await signIn('teacher')
  const listed = await ask('POST /staff/getLoggedInUserSections', {})
  expect(listed.data).toMatchObject([
    {
      title: 'Maths 5B',
      classCode: 'MATH5',
      studentsCount: 5,
      subject: { title: 'Mathematics' },
      educationLevel: { name: '5' },
    },
  ])
  const imported = await ask('POST /staff/getLoggedInUserSections', { rosterTypes: [ROSTER_TYPES.SIS] })
  expect(imported.data).toEqual([])

  const [{ id: sectionId }] = listed.data as [{ id: string }]
  const { data } = await ask('POST /section/findFullyLoadedSectionById', { sectionId })
  const names = (data as { studentDTOs: { lastName: string }[] }).studentDTOs.map(({ lastName }) => lastName)
  expect(names).toEqual(['Castillo', 'Haddad', 'Novak', 'Sorensen', 'Tanaka'])
})

test('nobody else reads a class: neither another teacher nor its students', async () => {
  const { signIn, db } = await startTestServer()
  const { id: sectionId } = db.one<{ id: string }>('SELECT id FROM class')!
  const student = await signIn('student1')
  const denied = { status: 403, errorMsgKeys: ['error.access.denied'] }
  expect(await student('POST /section/findFullyLoadedSectionById', { sectionId })).toMatchObject(denied)

  db.run("INSERT INTO account_permission SELECT id, 'CLASS_MANAGE' FROM account WHERE login = 'admin'")
  const colleague = await signIn('admin')
  expect((await colleague('POST /staff/getLoggedInUserSections')).data).toEqual([])
  expect(await colleague('POST /section/findFullyLoadedSectionById', { sectionId })).toMatchObject(denied)
})
