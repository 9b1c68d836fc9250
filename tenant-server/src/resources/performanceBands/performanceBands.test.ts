/*
 * Saves, lists and deletes sets of bands as an administrator and checks which bounds are accepted.
 * What a teacher is offered is read through another route than the one that saves.
 */
import { expect, test } from 'vitest'
import type { BandSet } from '../../../contract/setup.ts'
import { startTestServer } from '../../testServer.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'

/**
 * Takes pairs of lower and upper bound, highest band first, as the rules demand.
 */
const bandsOf = (...bounds: [number, number][]) =>
  bounds.map(([gradeMin, gradeMax]) => ({ label: 'Band', gradeMin, gradeMax }))

test('a new set is offered to teachers beside the default one, until it is deleted', async () => {
  const { signIn } = await startTestServer()
  const [admin, teacher] = [await signIn('admin'), await signIn('teacher')]
  const offered = async () => (await teacher('POST /tenantSetup/getBands', { sortField: 'title' })).data as BandSet[]
  const set = { title: 'A pass', gradeLevels: [EDUCATION_LEVELS[6]], performanceBands: bandsOf([49.5, 100], [0, 49.5]) }
  const { id } = (await admin('POST /performanceBand/save', set)).data as BandSet
  // Sending the id along changes the stored set instead of adding one, so the list below has two
  // sets and not three.
  await admin('POST /performanceBand/save', { ...set, id, title: 'A good pass' })
  expect(await offered()).toMatchObject([{ ...set, title: 'A good pass' }, { title: 'Default bands' }])
  await admin('POST /performanceBand/delete', { id })
  expect(await offered()).toHaveLength(1)
})

test('a set has room for every mark from 20 down to 0', async () => {
  const admin = await (await startTestServer()).signIn('admin')
  // Gives 97.5 for mark 20, 92.5 for 19 and so on to 2.5. The last would be -2.5 and is raised to
  // 0. Each band ends where the one above it begins, the first at 100.
  const lowest = Array.from({ length: 21 }, (_, place) => Math.max(0, 97.5 - 5 * place))
  const performanceBands = bandsOf(...lowest.map((from, place): [number, number] => [from, lowest[place - 1] ?? 100]))
  expect((await admin('POST /performanceBand/save', { title: 'Marks', performanceBands })).status).toBe(200)
})

test('bands cover 0 to 100, highest first, and share their bounds', async () => {
  const admin = await (await startTestServer()).signIn('admin')
  // In order: no bands, a gap between 79 and 80, lowest first, nothing below 10, and a band
  // without width.
  const wrong = [
    [],
    bandsOf([80, 100], [0, 79]),
    bandsOf([0, 50], [50, 100]),
    bandsOf([10, 100]),
    bandsOf([100, 100], [0, 100]),
  ]
  for (const performanceBands of wrong)
    expect((await admin('POST /performanceBand/save', { title: 'Set', performanceBands })).status).toBe(400)
})
