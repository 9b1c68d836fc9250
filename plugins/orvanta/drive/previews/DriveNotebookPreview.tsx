/*
 * Shows one entry of a notebook at a time, picked by the number in `page`. Loading sets that
 * number along with the item; rendering limits it to the entries there are, then draws a section
 * as a message with its name and another entry as sanitized HTML. The frame's own controls and the
 * optional pager turn through the same function, which stores the new number and then triggers an
 * event with it.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Pagination } from '#ui-kit/elements/lists/Pagination.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { plain } from '../plain.ts'
import { type NotebookEntry, notebookCaption } from './notebookCaption.ts'
import { PagedFrame } from './PagedFrame.tsx'
import { PreviewMessage } from './PreviewMessage.tsx'
import { ItemView } from './viewOf.tsx'

/** Any other entry of the drive has its teacher's remarks under this name. */
type Notebook = { notes?: NotebookEntry[] | string }

/** A notebook's sections and notes in their stored order, one at a time. */
export class DriveNotebookPreview extends ItemView<Notebook> {
  declare showPager?: boolean
  /** Counted from 1. */
  declare page: number

  override get EVENTS() {
    return { ...super.EVENTS, NAVIGATE: 'card:navigate' }
  }

  override load(notebook?: Notebook, page: unknown = 1): void {
    // What can't be read as a number becomes 1, and so does 0.
    this.page = Number(page) || 1
    super.load(plain(notebook))
  }

  override _tplContent(): ReactNode {
    if (!this.item) return null
    // Remarks are a plain string, so they count as no entries and end in the empty message.
    const entries = Array.isArray(this.item.notes) ? this.item.notes : []
    // A number past the end shows the last entry: 7 with 3 entries gives 3. Without entries it is
    // 0, and index -1 finds nothing.
    const page = Math.min(this.page, entries.length)
    const entry = entries[page - 1]
    if (!entry)
      return <PreviewMessage icon="p-icon-resource-icon-notebook" text={lang.drive.details.preview.empty.notes} />
    const turnTo = (card: number) => {
      // A long page is turned at its end, and the next one begins at its top.
      if (this.element!.getBoundingClientRect().top < 0) this.element!.scrollIntoView()
      // Set before the event, so that a listener reading `page` finds the new one.
      this.page = card
      this.trigger(this.EVENTS.NAVIGATE, { card })
    }
    return (
      <>
        <PagedFrame
          page={page}
          total={entries.length}
          caption={notebookCaption(entries, entry)}
          onPageDidChange={turnTo}
        >
          {entry.type === 'NOTE_SECTION' ? (
            <PreviewMessage
              icon="p-icon-resource-icon-notebook"
              text={entry.name || lang.core.carousel.defaultFirstSegmentName}
            />
          ) : (
            <SanitizedHtml
              key={page}
              isBlock
              wrapperCls="ov-preview-note mod-page"
              text={entry.components?.[0]?.blob?.content ?? ''}
            />
          )}
        </PagedFrame>
        {this.showPager && (
          <Pagination
            hideArrows
            currentPage={page}
            totalPages={entries.length}
            onPageClick={(index) => turnTo(index + 1)}
          />
        )}
      </>
    )
  }
}
