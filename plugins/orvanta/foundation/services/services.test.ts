// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { DEFAULT_COUNTRY_ID, REFERENCE_TYPES, TAXONOMIES } from '../constants/REFERENCE_TYPES.ts'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { openTestPage } from '../rest/testPage.ts'
import { Help } from './HelpService.ts'
import { RefCodeService, refCodeService } from './RefCodeService.ts'
import { ReferenceDataService } from './ReferenceDataService.ts'
import { CountryStates } from './StatesService.ts'
import { TaxonomyService } from './TaxonomyService.ts'
import { VideoMarkService } from './VideoMarkService.ts'

let page: Awaited<ReturnType<typeof openTestPage>>
// Gives each test a newly opened page. The exported services are shared by the whole file and keep
// what they have fetched, so tests that count requests for help or states create their own Help or
// CountryStates.
beforeEach(async () => {
  page = await openTestPage()
})

test('both kinds of screens read the code lists, and component types only once', async () => {
  expect(await RefCodeService.getCountries()).toEqual(await refCodeService.getCountries())
  // Watches without replacing, so the requests still get real answers. It starts after the
  // countries were read, which keeps those out of the count.
  const ask = vi.spyOn(window, 'fetch')
  // Each lesson of a list asks for itself.
  const [types, same] = await Promise.all([RefCodeService.fetchComponentTypes(), RefCodeService.fetchComponentTypes()])
  expect(types).toContainEqual(expect.objectContaining({ shortName: 'image' }))
  expect([same, await RefCodeService.fetchComponentTypes()]).toEqual([types, types])
  // The first two calls share the pending promise, and a list that isn't empty is kept for the
  // third.
  expect(ask).toHaveBeenCalledOnce()
})

test('inside the desktop application the shell answers the older screens', async () => {
  const query = vi.fn(async () => [{ id: '1', name: 'Image', shortName: 'image' }])
  vi.spyOn(DesktopBridge, 'isDesktopApp').mockReturnValue(true)
  // Both are needed: without a refCodeService on the bridge, the older lists go to the back-end
  // even in the desktop application.
  DesktopBridge.refCodeService = { query }
  await expect(refCodeService.getLanguages()).resolves.toHaveLength(1)
  expect(query).toHaveBeenCalledWith(REFERENCE_TYPES.LANGUAGES)
  // The bridge is one object for the whole file, so what is set on it would otherwise outlast this
  // test.
  delete DesktopBridge.refCodeService
})

test('taxonomies, subjects and grades are there to choose from', async () => {
  const [category] = await TaxonomyService.findCategories(TAXONOMIES.DEPTH_OF_KNOWLEDGE)
  // The second level is found by the id of a category from the first, so this fails as well when
  // no category has come.
  expect(await TaxonomyService.findSubCategories(category?.id ?? '')).not.toHaveLength(0)
  expect(await ReferenceDataService.getAllSubjects()).toContainEqual({ id: expect.any(String), title: 'Mathematics' })
  expect(await ReferenceDataService.reallyGetAllEducationLevels()).toContainEqual({
    id: expect.any(String),
    name: '12',
  })
})

test('the states of a country are asked for once, also when it has none', async () => {
  const states = new CountryStates()
  // Nothing has been fetched yet, and an unknown country counts as one with states. Only an empty
  // list that has arrived turns this to false.
  expect(states.countryHasStates('elsewhere')).toBe(true)
  expect(await states.getStates(DEFAULT_COUNTRY_ID)).toHaveLength(51)
  expect(await states.getStates('elsewhere')).toEqual([])
  expect(states.countryHasStates('elsewhere')).toBe(false)
  const ask = vi.spyOn(window, 'fetch')
  // An empty array is truthy, so the cache also answers for a country without states.
  await states.getStates('elsewhere')
  expect(ask).not.toHaveBeenCalled()
})

test('help is asked for once per keyword, and again after a failure', async () => {
  const help = new Help()
  expect(await help.findByKeyword('')).toEqual([])
  // Only the first request fails; later ones go through to the real fetch of the test page.
  const ask = vi.spyOn(window, 'fetch').mockResolvedValueOnce(new Response('', { status: 500 }))
  // Both calls are made before the failure arrives, so they hold the same promise and cost one
  // request.
  const lost = [help.findByKeyword('home-page'), help.findByKeyword('home-page')]
  for (const answer of lost) await expect(answer).rejects.toThrow()
  const [first] = await help.findByKeyword('home-page')
  expect(first?.description).toMatch(/\?$/)
  await help.findByKeyword('home-page')
  // The failed request and the one that succeeded. The last call was answered from the kept
  // promise.
  expect(ask).toHaveBeenCalledTimes(2)
})

test('help elements are counted, below zero too', () => {
  const help = new Help()
  const handle = vi.fn()
  help.bind(help.EVENTS.ELEMENTS_CHANGED, handle)
  help.removeElement()
  // Listeners get the name of the event as a second argument.
  expect(handle).toHaveBeenCalledWith({ count: -1 }, 'ELEMENTS_CHANGED')
  expect(help.getElementCount()).toBe(-1)
})

// Goes once round: not seen, seen, cleared. Each write is followed by a read, which shows that the
// back-end has stored it. A cleared mark comes back with the status null, not as an error.
test('an introduction video is marked as seen', async () => {
  await page.signIn()
  expect(await VideoMarkService.shouldShowVideo('USER_DRIVE', 'first steps')).toMatchObject({ data: true })
  await VideoMarkService.setVideoMarkStatus('first steps', 'SEEN')
  expect(await VideoMarkService.getVideoMarkStatus('first steps')).toMatchObject({ status: 'SEEN' })
  expect(await VideoMarkService.shouldShowVideo('USER_DRIVE', 'first steps')).toMatchObject({ data: false })
  await VideoMarkService.clearAllVideoMarks()
  expect(await VideoMarkService.getVideoMarkStatus('first steps')).toMatchObject({ status: null })
})
