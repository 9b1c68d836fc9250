/*
 * Supplies live samples of the list components, keyed by component name, for the gallery to show.
 * Generated students serve as rows, and callbacks go to the `log` that each sample receives, so
 * that what a component reports can be watched. Samples that need an owner's state are function
 * components with hooks; the others just return markup. The samples with ten thousand rows wait
 * for a click, and lists that need a scroll container are drawn only once its element exists.
 */
import { type ReactNode, useRef, useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Button } from '../buttons/Button.tsx'
import { EmptyState } from '../states/EmptyState.tsx'
import { AssessmentSlideshow } from './AssessmentSlideshow.tsx'
import { DataList } from './DataList.tsx'
import { ImageLoaderPlus } from './ImageLoaderPlus.tsx'
import { LazyList } from './LazyList.tsx'
import { CardPagination, Pagination } from './Pagination.tsx'
import { type PanelAction, PanelContainer } from './PanelContainer.tsx'
import { SelectableListItem } from './SelectableListItem.tsx'
import { SimpleList, type SimpleListRow } from './SimpleList.tsx'
import { Spinner } from './Spinner.tsx'

interface Student {
  id: string
  text: string
}

const NAMES = ['Amara Okafor', 'Mei-Ling Chen', 'Γιώργος Παππάς', 'Дмитро Коваленко', 'Nguyễn Ánh', 'Şule Yıldız']

/**
 * Ids continue from `start`, so successive pages don't repeat a key. For start 40 the first id is
 * 40 and its text is "41 Nguyễn Ánh", because 40 % 6 is 4.
 */
const students = (count: number, start = 0): Student[] =>
  Array.from({ length: count }, (_, index) => ({
    id: String(start + index),
    text: `${start + index + 1} ${NAMES[(start + index) % NAMES.length]}`,
  }))

/**
 * Far above the 200 rows up to which RowWindow draws a list whole.
 */
const MANY = students(10_000)
const FEW = students(4)
/**
 * Inline, so that the sample needs no request. The encoding matters: a bare # in the colour would
 * end the data and start a fragment.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="160" height="90"><path fill="#e3dbf3" d="M0 0h160v90H0z"/></svg>')}`

class StudentItem extends SelectableListItem {
  override renderMetadata(): ReactNode {
    return <span className="resource-info-meta">Class 7B</span>
  }
}

/**
 * The class `list-item` is what SimpleList's arrow keys look for, so the rows must keep it.
 */
const renderStudent = ({ item, isSelected, onClick }: SimpleListRow<Student>) => (
  <button type="button" className="list-item" aria-current={isSelected || undefined} onClick={onClick}>
    {item.text}
  </button>
)

/** Lists of ten thousand rows, which would hold up the rest of the gallery. */
function OnDemand({ children }: { children: (frame: HTMLElement) => ReactNode }) {
  const [isShown, setShown] = useState(false)
  // Held as state rather than in a ref: the element exists only after the first commit, and
  // setting it causes the second render, in which the children get a container that is not null.
  const [frame, setFrame] = useState<HTMLElement | null>(null)
  if (!isShown) return <Button text="Show 10,000 rows" action={() => setShown(true)} />
  return (
    <div ref={setFrame} className="gallery-frame" data-sample="long">
      {frame && children(frame)}
    </div>
  )
}

/**
 * Covers the ways an action can differ. For the item named lesson, the last is left out, Deliver
 * becomes the main button and Preview the second, and "Rename lesson" and the disabled Delete
 * share the menu.
 */
const ACTIONS: PanelAction[] = [
  { action: 'deliver', text: 'Deliver', icon: 'p-icon-send-to-device' },
  { action: 'preview', text: 'Preview' },
  { action: 'rename', text: ({ name }: { name: string }) => `Rename ${name}`, icon: 'p-icon-pencil' },
  { action: 'delete', text: 'Delete', icon: 'p-icon-trash-o', enabled: () => false },
  { action: 'hidden', text: 'Never seen', capable: () => false },
]

const gallery: Gallery = {
  DataList: function DataListSample({ log }) {
    const [scroller, setScroller] = useState<HTMLElement | null>(null)
    const searches = useRef<DataList<Student>>(null)
    // Page 1 answers after 400 ms and page 0 almost at once. Pressing the slow button and then the
    // fast one makes the older reply arrive last, which shows whether it replaces the newer one.
    const search = async (page: number) => {
      await new Promise((resolve) => setTimeout(resolve, page === 1 ? 400 : 0))
      return { data: [{ id: `page ${page}`, text: page === 1 ? 'A late reply' : 'The newest reply' }] }
    }
    // The paged sample makes 5 pages of 20 rows, 100 in all; page 2 holds ids 40 to 59. Its
    // callbacks leave out their first argument, so that the log gets just the count or the item.
    return (
      <>
        <div ref={setScroller} className="gallery-frame" data-sample="pages">
          {scroller && (
            <DataList<Student>
              itemClass={StudentItem}
              scrollContainer={scroller}
              listHeadings={[{ title: 'Name', sortField: 'name', isSelected: true, isSortedAscending: true }]}
              isSortable
              onSortAction={log('onSortAction')}
              pageSize={20}
              dataService={async (page, size) => ({ data: students(size, page * size), totalPages: 5 })}
              onDataDidLoad={(_, items) => log('onDataDidLoad')(items.length)}
              onSelectionDidChange={(_, item) => log('onSelectionDidChange')(item)}
            />
          )}
        </div>
        <OnDemand>{(frame) => <DataList<Student> data={MANY} scrollContainer={frame} maxSelection={3} />}</OnDemand>
        <div className="gallery-wide" data-sample="late">
          <div className="ov-row">
            <Button text="Search slowly" action={() => searches.current?.fetchData(1)} />
            <Button text="Search fast" action={() => searches.current?.fetchData(0)} />
          </div>
          <DataList<Student> ref={searches} dataService={search} appendData={false} autoSelectFirstItem={false} />
        </div>
        <DataList emptyClass={EmptyState} />
      </>
    )
  },
  SelectableListItem: ({ log }) => (
    <ul className="ov-list gallery-wide">
      <SelectableListItem text="A row" onItemDidClick={log('onItemDidClick')} />
      <SelectableListItem text="Selected" isSelected onItemDidClick={log('onItemDidClick')} />
    </ul>
  ),
  // The first row is selected and reported as soon as the list is there. A click on it takes it
  // out again, and it stays out, since the automatic choice runs again only when the first item
  // changes. The second list has no rows and so draws its empty state.
  SimpleList: ({ log }) => (
    <div className="gallery-wide">
      <SimpleList
        data={FEW}
        rowRenderer={renderStudent}
        multiselectable
        autoSelectFirstItem
        onSelect={log('onSelect')}
      />
      <SimpleList data={[]} rowRenderer={renderStudent} emptyRenderer={() => <EmptyState />} />
    </div>
  ),
  // Rows take up 56 pixels until they are drawn. The frame is passed on as the scroll container,
  // by which the rows are told what is in view.
  LazyList: ({ log }) => (
    <OnDemand>
      {(frame) => (
        <LazyList
          data={MANY}
          rowMinHeight={56}
          rowRenderer={renderStudent}
          scrollContainer={frame}
          onSelect={log('onSelect')}
        />
      )}
    </OnDemand>
  ),
  PanelContainer: ({ log }) => (
    <>
      <PanelContainer
        title="Angles in a triangle"
        wrapperCls="gallery-frame"
        actions={ACTIONS}
        item={{ name: 'lesson' }}
        onActionDidClick={(_, { action }) => log('onActionDidClick')(action)}
      >
        Seven cards
      </PanelContainer>
      <PanelContainer title="No actions" wrapperCls="gallery-wide" headerIcon="p-icon-folder" />
    </>
  ),
  Pagination: function PaginationSample({ log }) {
    // An index counted from 0, so the sample opens on page 5.
    const [index, setIndex] = useState(4)
    // Plays the owner: without setting the index, the click would be logged but the same page
    // would stay current.
    const handlePageClick = (page: number) => {
      log('onPageClick')(page)
      setIndex(page)
    }
    return (
      <>
        <Pagination totalPages={10} currentPage={index + 1} onPageClick={handlePageClick} />
        <Pagination totalPages={3} currentPage={1} hideArrows />
      </>
    )
  },
  // Shows both ends: on the cover the previous arrow is disabled, on card 10 the next one. The
  // current page is fixed, so clicks are only logged.
  CardPagination: ({ log }) => (
    <>
      <CardPagination totalPages={10} currentPage={0} onPageClick={log('onPageClick')} />
      <CardPagination totalPages={10} currentPage={10} />
    </>
  ),
  AssessmentSlideshow: ({ log }) => (
    <>
      <AssessmentSlideshow
        items={FEW as never[]}
        showNavigate
        itemRenderer={({ text }: Student) => <p>{text}</p>}
        onNavigationClick={log('onNavigationClick')}
      />
      <AssessmentSlideshow itemNumber={7} itemsCount={20} hasNext={false} onPreviousClick={log('onPreviousClick')} />
    </>
  ),
  // The second address holds no real picture, so the image element fires its error event and the
  // message takes its place.
  ImageLoaderPlus: ({ log }) => (
    <>
      <ImageLoaderPlus url={PICTURE} onLoad={log('onLoad')} />
      <ImageLoaderPlus url="data:image/png,broken" onError={log('onError')} />
    </>
  ),
  Spinner: () => (
    <div className="gallery-frame">
      <Spinner isFullHeight />
    </div>
  ),
}

export default gallery
