// @vitest-environment jsdom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { dragging } from '../list/dragging.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { DriveTreePanel } from './DriveTreePanel.tsx'

/**
 * Nothing is withheld, so `goalAt` and `menuOf` are never held back by a missing right in these
 * tests.
 */
const FULL = { read: true, edit: true, copy: true, share: true, move: true }
const DRIVE = { id: 'drive', name: 'My Drive', sourceType: 'user_drive', rights: FULL }
const SHARED = { id: 'shared', name: 'Shared folders', sourceType: 'micro_community', rights: FULL }
/**
 * It has no `sourceType` of its own. The drag test relies on that: the value expected there can
 * only come from the folder above.
 */
const ANGLES = { id: 'angles', name: 'Angles', objectType: 'CATEGORY', rights: FULL }

/**
 * Looked up anew at each call, because the field comes and goes with each naming. It is null while
 * no name is being entered.
 */
const field = () => document.querySelector<HTMLInputElement>('.ov-folder-name')

/**
 * Waits until the field is there, sets its value directly and then sends Enter. The key event
 * bubbles, so a listener further up also gets it.
 */
async function type(name: string) {
  await vi.waitFor(() => expect(field()).not.toBeNull())
  field()!.value = name
  field()!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
}

beforeEach(() => {
  Object.assign(lang, root)
  const data = [{ orvantaDrives: [DRIVE, SHARED] }]
  vi.spyOn(ResourceProviderService, 'getDriveMenu').mockResolvedValue({ data } as never)
  // Whatever is requested through `RestClient` is answered with Angles, so a folder that loads its
  // children gets it as its child. Each call returns a new array, but the folder object in it is
  // shared.
  vi.spyOn(RestClient, 'handle').mockImplementation(async () => ({ data: [ANGLES] }) as never)
})

test('a folder that is opened while the addressed one is still looked up stays open', async () => {
  // The test holds the lookup open and decides itself when the answer comes.
  const { promise, resolve } = withResolvers<object>()
  vi.spyOn(ResourceProviderService, 'fetchResourceDetail').mockReturnValue(promise as never)
  const panel = new DriveTreePanel({ initialFolder: 'angles' })
  // Spied on before rendering, so that the promise of this very call can be awaited below.
  const opening = vi.spyOn(panel, 'initTreesWithRootData')
  onTestFinished(() => panel.destroy())
  void panel.render(document.body)
  // From here on `firstPath` is known to be waiting for its answer, so the selection below really
  // falls into that gap.
  await vi.waitFor(() => expect(ResourceProviderService.fetchResourceDetail).toHaveBeenCalled())
  const tree = panel.trees.orvantaDrives!
  await tree.selectItem('shared')
  // Taken at its word, this answer would lead from `drive` down to `angles`.
  resolve({ id: 'angles', path: [{ id: 'drive' }], driveEntry: { objectType: 'CATEGORY' } })
  // The late answer must have had its chance to open a folder, or the check below would pass too
  // early.
  await opening.mock.results[0]!.value
  expect(panel.currentDirectory?.id).toBe('shared')
})

// Each row gives the end of the title, the id expected to be open and a step taken before the
// folders arrive. In the first row nothing may open. In the second, `showPath([])` finds no trees
// yet and only takes back `showsOther`, so the user's drive opens after all.
test.each([
  ['stays', undefined, () => undefined],
  ['makes room for a folder once it is cleared', 'drive', (panel: DriveTreePanel) => panel.showPath([])],
])('a search that is made before the folders are listed %s', async (_, opened, goOn) => {
  const { promise, resolve } = withResolvers<object>()
  vi.spyOn(ResourceProviderService, 'getDriveMenu').mockReturnValue(promise as never)
  const panel = new DriveTreePanel({})
  const loading = vi.spyOn(panel, 'loadTrees')
  onTestFinished(() => panel.destroy())
  void panel.render(document.body)
  await vi.waitFor(() => expect(loading).toHaveBeenCalled())
  // There are no trees yet, so this leaves only the `showsOther` flag for the later opening to
  // read.
  panel.clearSelection()
  await goOn(panel)
  resolve({ data: [{ orvantaDrives: [DRIVE, SHARED] }] })
  await loading.mock.results[0]!.value
  expect(panel.currentDirectory?.id).toBe(opened)
})

test('the name of a folder that the school refuses stays to be sent again, until its field is left', async () => {
  const refusal = new FailedRequest(403, '{"errorMsgKeys":["error.too.much.sent"]}')
  const create = vi.spyOn(ResourceProviderService, 'createCommunityFolder').mockRejectedValue(refusal)
  const rename = vi.spyOn(ResourceProviderService, 'renameFolder').mockRejectedValue(refusal)
  const panel = new DriveTreePanel({})
  onTestFinished(() => panel.destroy())
  void panel.render(document.body)
  // Angles turns up only after the drive has opened by itself and loaded its children, which also
  // means that `currentTree` is set.
  await vi.waitFor(() => expect(panel.currentTree?.findFolder('angles')).toBeDefined())
  const tree = panel.currentTree!

  const ways = [
    { begin: () => tree.createDirectory('drive'), send: create },
    { begin: () => panel._onFolderRenameClick(tree.recordOf(tree.findFolder('angles')!)), send: rename },
  ]
  for (const { begin, send } of ways) {
    // Not awaited here: the promise is still pending after each refusal and settles once the field
    // is left.
    const ending = begin()
    // The first round types the name. The second sends whatever the field still holds, which shows
    // that the refused name needn't be typed again.
    for (const times of [1, 2]) {
      await type(times === 1 ? 'Ponds and streams' : field()!.value)
      await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(times))
      await vi.waitFor(() => expect(field()?.value).toBe('Ponds and streams'))
    }
    // Leaving the field ends the naming without a third request, as the count below confirms.
    field()!.blur()
    await ending
    await vi.waitFor(() => expect(field()).toBeNull())
    expect(send).toHaveBeenCalledTimes(2)
  }
})

test('a folder that is dragged tells where it lies, as others lose what leaves their shared folder', async () => {
  const panel = new DriveTreePanel({})
  onTestFinished(() => panel.destroy())
  void panel.render(document.body)
  const row = () => document.querySelector('[title="Angles"]')
  await vi.waitFor(() => expect(row()).not.toBeNull())
  row()!.dispatchEvent(new Event('dragstart', { bubbles: true }))
  expect(dragging.items).toMatchObject([{ id: 'angles', sourceType: DRIVE.sourceType }])
})
