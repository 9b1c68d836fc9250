// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import type { TreeItem, TreeRequest } from './TreeSource.ts'
import { TreeView } from './TreeView.tsx'

/**
 * Replies by parent id. `top` answers the request without an id, and an id that has no entry here
 * gets an empty list.
 */
const CHILDREN: Record<string, object[]> = {
  top: [{ id: 'drive', text: 'Drive', hasChildren: true }],
  drive: [
    { id: 'maths', text: 'Maths', hasChildren: true },
    { id: 'art', text: 'Art' },
  ],
  maths: [{ id: 'year7', text: 'Year 7' }],
}

class FolderTree extends TreeView {
  /**
   * `declare` emits no field, so nothing can overwrite the delay that the constructor's options
   * bring.
   */
  declare delay: number

  override async fetchTreeData({ data: { id = 'top' } }: TreeRequest) {
    await new Promise((resolve) => setTimeout(resolve, this.delay))
    // The reply for `lost` stays pending for good, so its `_loaded` is never set.
    return id === 'lost' ? new Promise<never>(() => {}) : { items: CHILDREN[id] ?? [] }
  }
}

async function showTree(options: object = {}) {
  const tree = new FolderTree({ delay: 0, ...options })
  await tree.render(document.body)
  // `afterRender` starts the first read without waiting for it, so a rendered tree may still be
  // empty.
  await vi.waitFor(() => expect(tree.firstItem()).toBeDefined())
  return tree
}

const idOf = (tree: TreeView) => tree.findItem(tree.getCurrentSelection())?.id

beforeEach(() => {
  document.body.replaceChildren()
  // Selecting writes to the address, and a loading tree selects what it finds there. A leftover
  // hash would carry one test's selection into the next.
  location.hash = ''
})

test('a path is expanded level by level, and its last item is selected', async () => {
  const tree = await showTree({ delay: 20 })
  const handleChange = vi.fn()
  tree.bind(tree.EVENTS.TREE_SELECTION_CHANGED, handleChange)
  // Each id can be looked up only once the level above has arrived, so `maths` is not found before
  // `drive` has its children.
  await tree.expandPath([{ id: 'drive' }, { id: 'maths' }, { id: 'year7' }])
  await vi.waitFor(() => expect(idOf(tree)).toBe('year7'))
  expect(tree.findItemPath(tree.findItemById('year7')!).map(({ id }) => id)).toEqual(['drive', 'maths', 'year7'])
  // `expandPath` marks the last item through the widget and not through `selectItem`, which is
  // what triggers the change event.
  expect(handleChange).not.toHaveBeenCalled()
  tree.destroy()
})

test('a path asked for before the top level is there is opened all the same', async () => {
  const tree = new FolderTree({ delay: 20, autoSelectFirstItem: true })
  await tree.render(document.body)
  expect(tree.firstItem()).toBeUndefined()
  // The top level arrives while the path is still opening, so `drive` is not selected by itself.
  // `art` has no children to wait for, yet it is marked at the end.
  await tree.expandPath([{ id: 'drive' }, { id: 'art' }])
  await vi.waitFor(() => expect(idOf(tree)).toBe('art'))
  tree.destroy()
})

test('after two paths that opened at once, the tree selects its first item by itself again', async () => {
  const tree = await showTree({ delay: 20, autoSelectFirstItem: true })
  // The paths in progress are counted: 1, 2, then back to 1 and 0. Only at 0 may a reload select
  // the first item.
  await Promise.all([
    tree.expandPath([{ id: 'drive' }], true),
    tree.expandPath([{ id: 'drive' }, { id: 'maths' }], true),
  ])
  // Both have to go: an item named in the address would win over the first one, and an existing
  // selection would keep the tree from choosing.
  tree.clearSelection()
  location.hash = ''
  await tree.reload()
  await vi.waitFor(() => expect(idOf(tree)).toBe('drive'))
  tree.destroy()
})

test('expanding an item whose children never come ends all the same', async () => {
  const tree = await showTree()
  // Without `hasChildren`, `expandItem` would return undefined at once and never wait.
  const item = tree.addItem({ id: 'lost', text: 'Lost', hasChildren: true })
  await vi.waitFor(() => expect(tree.findNode(item)).toBeDefined())
  vi.useFakeTimers()
  const expanding = tree.expandItem('lost', 'art')
  // Just as long as `LONGEST_WAIT`. The wait then gives up, the item is returned all the same, and
  // `art` is not looked up.
  await vi.advanceTimersByTimeAsync(1600)
  await expect(expanding).resolves.toBe(item)
  expect(idOf(tree)).toBeUndefined()
  tree.destroy()
})

test('a refused selection leaves the earlier one, also in the address', async () => {
  const tree = await showTree({ asyncSelectionChange: true })
  await tree.expandItem('drive')
  await tree.selectItem('maths')
  // The rejection makes `selectIfAllowed` show the previous item again, `maths`, before it passes
  // the error on.
  tree._onItemAsyncSelect = () => Promise.reject(new Error('unsaved changes'))
  await expect(tree.selectItem('art')).rejects.toThrow('unsaved')
  expect([idOf(tree), location.hash]).toEqual(['maths', expect.stringContaining('tree-s=maths')])
  const handleReclick = vi.fn()
  tree.bind(tree.EVENTS.TREE_SELECTION_RECLICK, handleReclick)
  // The same item counts as a reclick before `_onItemAsyncSelect` is asked, so the refusal above
  // doesn't matter here.
  await tree.selectItem('maths')
  expect(handleReclick).toHaveBeenCalledOnce()
  tree.destroy()
})

test('items change places with their neighbours', async () => {
  const tree = await showTree()
  await tree.expandItem('drive')
  const places = (moved?: TreeItem[]) => moved?.map(({ id, index }) => [id, index])
  // The moved item comes first in the result, whatever the order in the tree. `art` goes from 1 to
  // 0, and `maths` is renumbered to 1.
  expect(places(tree.moveUp('art'))).toEqual([
    ['art', 0],
    ['maths', 1],
  ])
  // At the ends there is no neighbour: place -1 for `art`, place 2 for `maths`. Nothing is moved
  // then.
  expect([tree.moveUp('art'), tree.moveDown('maths')]).toEqual([undefined, undefined])
  expect(places(tree.moveDown('art'))).toEqual([
    ['art', 1],
    ['maths', 0],
  ])
  tree.destroy()
})

test('a new item can be selected at once and stays selected in a closed branch', async () => {
  const tree = await showTree()
  await tree.expandItem('drive')
  // Taken out of another record, the item may already have a holder, one without an `items` list.
  // `insert` must cope with that when it tries to remove the item from its old place.
  const record = new ObservableRecord({ item: { id: 'music', text: 'Music' } }).get<ObservableRecord>('item')
  tree.selectItem(tree.addItem(record, tree.findItemById('drive')))
  await vi.waitFor(() => expect(idOf(tree)).toBe('music'))
  tree.treeWidget?.collapse(tree.findItemById('drive'))
  // The group is hidden and not taken out of the page, so the selected node can still be found.
  await vi.waitFor(() => expect(document.querySelector('[role=group]')).toMatchObject({ hidden: true }))
  expect(idOf(tree)).toBe('music')
  tree.destroy()
})

test('a branch whose children can’t be read closes again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const tree = await showTree()
  // Replaced only after the top level is there, so the one rejection hits the read of `drive`.
  vi.spyOn(tree, 'fetchTreeData').mockRejectedValueOnce(new Error('offline'))
  const drive = tree.findItemById('drive')!
  tree.treeWidget?.expand(drive)
  // The branch opens before its children are read, and the failed read closes it again.
  expect(drive.expanded).toBe(true)
  await vi.waitFor(() => expect(drive.expanded).toBe(false))
  tree.destroy()
})

test.each([
  ['ltr', 'ArrowRight'],
  ['rtl', 'ArrowLeft'],
])('in a page that is read %s, %s opens a branch', async (direction, key) => {
  const tree = await showTree()
  const drive = tree.findItemById('drive')!
  await vi.waitFor(() => expect(tree.findNode(drive)).toBeDefined())
  const node = tree.findNode(drive)!
  node.style.direction = direction
  // Sent to the node itself, because `handleNodeKey` ignores keys that come from elements inside
  // it.
  node.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  expect(drive.expanded).toBe(true)
  tree.destroy()
})

test('Tab enters the tree at the selection, or at the closed branch that hides it', async () => {
  const tree = await showTree()
  const stops = () =>
    [...document.querySelectorAll<HTMLElement>('[role=treeitem]')]
      .filter(({ tabIndex }) => tabIndex === 0)
      .map((node) => tree.findItem(node)?.id)
  // Nothing is selected yet, so the first item of the top level is the stop.
  expect(stops()).toEqual(['drive'])
  await tree.expandPath([{ id: 'drive' }, { id: 'maths' }, { id: 'year7' }])
  await vi.waitFor(() => expect(stops()).toEqual(['year7']))
  // The path is `drive`, `maths`, `year7`. The first item on it that isn't expanded becomes the
  // stop, now `maths` instead of `year7`.
  tree.findItemById('maths')!.expanded = false
  await vi.waitFor(() => expect(stops()).toEqual(['maths']))
  tree.destroy()
})

test('from a button beside an open branch, Tab goes on to the selected node inside', async () => {
  const tree = await showTree()
  await tree.expandPath([{ id: 'drive' }, { id: 'maths' }, { id: 'year7' }])
  const nodeOf = (id: string) => tree.findNode(tree.findItemById(id))!
  const menu = nodeOf('drive').appendChild(document.createElement('button'))
  // The focus event reaches `drive` with the button as its target. As `year7` is selected below
  // `drive`, `focused` stays empty and the stop falls to the selection.
  menu.focus()
  await vi.waitFor(() => expect(nodeOf('year7').tabIndex).toBe(0))
  tree.destroy()
})

test('the keyboard goes through a tree by all keys of one', async () => {
  const tree = await showTree()
  await tree.expandPath([{ id: 'drive' }, { id: 'maths' }, { id: 'year7' }])
  const find = (id: string) => tree.findNode(tree.findItemById(id))!
  find('year7').focus()
  const press = (key: string) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
    // Tells where the focus is after the key, so each press starts from where the one before it
    // ended.
    return tree.findItem(document.activeElement)?.id
  }
  // Left goes to the parent, right from an open branch to its first child. Up on `drive` has
  // nowhere to go and leaves the focus there.
  expect(['ArrowLeft', 'ArrowRight', 'Home', 'ArrowUp', 'ArrowRight'].map(press)).toEqual([
    'maths',
    'year7',
    'drive',
    'drive',
    'maths',
  ])
  tree.destroy()
})
