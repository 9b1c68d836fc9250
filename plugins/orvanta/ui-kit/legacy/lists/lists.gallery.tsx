/*
 * Shows the older lists and the tree at work on made-up data, with buttons that set off the cases
 * worth watching. LessonList and FolderTree play the back-end themselves: they override the fetch
 * method and answer after a short pause. Each sample passes such a class to LegacyViewRenderer and
 * gets the view back through onComponentDidLoad, to bind its events to the gallery's log, to keep
 * it in state for the buttons, or both. The counter draws is shared by the module and links
 * CountingList's row template to the rename button.
 */
import type { ReactNode } from 'react'
import { useState } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import type { Gallery, Log } from '../../gallery/gallery.ts'
import type { RecordEvent } from '../core/ObservableRecord.ts'
import { LegacyViewRenderer } from '../LegacyViewRenderer.tsx'
import type { ListItem, ReadRequest } from './ListSource.ts'
import { PagedListView } from './PagedListView.tsx'
import { PAGING } from './paging.ts'
import type { TreeItem, TreeRequest } from './TreeSource.ts'
import { TreeView } from './TreeView.tsx'

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** A made-up back-end: 120 lessons, and the more of a search text is typed, the faster it answers. */
class LessonList extends PagedListView {
  /**
   * The options are spread last, so a sample's config can replace these defaults, as the one with
   * 2000 records does.
   */
  override init(options: object): void {
    super.init({ autoSelectFirstItem: true, count: 120, ...options })
  }

  override async fetchListData({ data }: ReadRequest) {
    const { page, pageSize = Number.POSITIVE_INFINITY, keyword = '' } = data
    // An empty search waits 120 ms, one letter 80, two 40, and three or more wait 0. The answer to
    // an early, short search can thus arrive after that to a later, longer one.
    await pause(Math.max(0, 120 - String(keyword).length * 40))
    // The prefix keeps ids apart between lists with different identifiers, such as "all-s-1" and
    // "scroll-s-1". Without an identifier they read "lesson-1", which the rename button counts on.
    const lessons = Array.from({ length: this.get<number>('count') }, (_, index) => ({
      id: `${this.selectionStateIdentifier ?? 'lesson'}-${index + 1}`,
      name: `Lesson ${index + 1}`,
    })).filter(({ name }) => name.includes(String(keyword)))
    // Pages count from 1: page 2 of size 4 is slice(4, 8), lessons 5 to 8. With no page size, page
    // 1 starts at 0 * Infinity, which is NaN; slice takes that as 0 and returns everything. The
    // total is counted after the search but before the cut.
    return { data: lessons.slice((page - 1) * pageSize, page * pageSize), totalElements: lessons.length }
  }

  override _listTemplate(item: ListItem): ReactNode {
    return (
      <>
        <span className="p-icon-file-text" />
        <span className="ov-grow">{item.get<string>('name')}</span>
      </>
    )
  }
}

/**
 * An entry without a count gets 120 records in the sample below, and what stands beside type and
 * count goes into the pagination config. Nine records at 3 a page make three pages.
 */
const KINDS = [
  { type: PAGING.ALL, count: 8 },
  { type: PAGING.SCROLL },
  { type: PAGING.NAVIGATION, pageSize: 4 },
  { type: PAGING.MIN_MAX, pageSize: 3, count: 9 },
  { type: PAGING.INCREMENT, pageSize: 3, count: 9 },
]

let draws = 0

class CountingList extends LessonList {
  override _listTemplate(item: ListItem): ReactNode {
    draws++
    return super._listTemplate(item)
  }
}

/**
 * Children by the id of their parent: "school" gives Maths and Art. An item marked hasChildren
 * needs an entry of its own here, or it opens to an empty list.
 */
const FOLDERS: Record<string, object[]> = {
  '': [
    { id: 'school', text: 'School drive', hasChildren: true },
    { id: 'mine', text: 'My drive' },
  ],
  school: [
    { id: 'maths', text: 'Maths', hasChildren: true },
    { id: 'art', text: 'Art' },
  ],
  maths: [
    { id: 'year7', text: 'Year 7' },
    { id: 'year8', text: 'Year 8' },
  ],
}

class FolderTree extends TreeView {
  override async fetchTreeData({ data: { id = '' } }: TreeRequest) {
    await pause(100)
    return FOLDERS[id] ?? []
  }

  override _nodeTemplate(item: TreeItem): ReactNode {
    return (
      <>
        <span className="p-icon-folder" /> {item.get<string>('text')}{' '}
        <button
          type="button"
          data-tt="tooltip"
          className="button js-configuration p-icon-ellipsis-v"
          aria-label="Menu"
        />
      </>
    )
  }
}

const gallery: Gallery = {
  PagedListView: ({ log }) =>
    KINDS.map(({ type, count = 120, ...paging }) => (
      <div key={type} className="gallery-older-list" data-paging={type}>
        <h3>{type}</h3>
        <LegacyViewRenderer
          controller={LessonList}
          config={{
            pagination: { type, ...paging },
            count,
            autoBind: true,
            selectionStateIdentifier: `${type}-s`,
            showSelectedCheckBox: type === PAGING.ALL,
          }}
          onComponentDidLoad={(list: LessonList) => logSelection(list, log)}
        />
      </div>
    )),
  ListSource: function ListSourceSample({ log }) {
    const [list, setList] = useState<CountingList>()
    const rename = () => {
      // Set back before the change, so that the number logged in the next animation frame leaves
      // out the rows drawn earlier.
      draws = 0
      list?.findItemById('lesson-1000')?.set('name', 'Renamed')
      requestAnimationFrame(() => log('rows drawn again')(draws))
    }
    return (
      <>
        <Button
          text="Search quickly"
          action={() => {
            // The loads are started without waiting for each other. The first takes 120 ms and the
            // other two 0, so the oldest search is answered last and must not replace the newest
            // result.
            for (const keyword of ['', 'Lesson 1', 'Lesson 11']) list?.load({ keyword })
          }}
        />
        <Button text="Rename one of 2000" action={rename} />
        <div className="gallery-older-list">
          <LegacyViewRenderer
            controller={CountingList}
            config={{ count: 2000, autoBind: true }}
            onComponentDidLoad={setList}
          />
        </div>
      </>
    )
  },
  TreeView: function TreeViewSample({ log }) {
    const [tree, setTree] = useState<FolderTree>()
    const handleLoad = (view: FolderTree) => {
      setTree(view)
      const { TREE_SELECTION_CHANGED, NODE_CONFIG_SELECT, TREE_ITEM_UPDATED } = view.EVENTS
      for (const event of [TREE_SELECTION_CHANGED, NODE_CONFIG_SELECT, TREE_ITEM_UPDATED] as string[]) {
        view.bind(event, ({ item }: RecordEvent) => log(event)((item as TreeItem).id))
      }
    }
    return (
      <>
        <LegacyViewRenderer controller={FolderTree} onComponentDidLoad={handleLoad} />
        {tree && (
          <>
            <Button
              text="Go to year 8"
              action={() => tree.expandPath([{ id: 'school' }, { id: 'maths' }, { id: 'year8' }])}
            />
            <Button text="Move year 8 up" action={() => tree.moveUp('year8')} />
          </>
        )}
      </>
    )
  },
}

export default gallery

function logSelection(list: LessonList, log: Log): void {
  list.bind(list.EVENTS.LIST_SELECTION_CHANGED, ({ item, userSelect }: RecordEvent) =>
    log('list:selection:changed')((item as { id?: string }).id, userSelect),
  )
}
