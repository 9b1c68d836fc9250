/*
 * Shows the state of uploads in a strip at the bottom of the screen. `follow` turns the events of
 * an uploader into changes of `items`, and `_tplContent` draws the rows from that list. The list
 * and its rows are replaced, not altered in place. The `outcome` of a row steers the rest: its
 * rank, the counts in the header, when the strip opens for a failure and when it closes by itself.
 * Rows are found by the id of the uploader's item, so a row has to be added before anything else
 * is told of it.
 */
import './uploads.css'
import clsx from 'clsx'
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { useRoute } from '#foundation/routing/useRoute.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { choices } from './arrivals.ts'
import type { ImportStatus } from './ImportUploader.ts'
import type { FileItem, ResourceUploader } from './ResourceUploader.ts'

export interface UploadItem {
  id: string
  name: string
  uploading?: boolean
  /** Percent sent. */
  progress?: number
  status?: string
  /** Markup. */
  message?: string
  /** All of it has been sent, or none will be. */
  complete?: boolean
  /** Nothing while the page or the server still works on it. */
  outcome?: 'done' | 'incomplete' | 'failed'
  cancel?: () => void
}

/** Time to read what has come of the last file. */
const CLOSES_AFTER = 8000
/** The unfinished and what went wrong stand before what is done. */
const RANKS = { failed: 0, incomplete: 0, done: 2 }
/**
 * A row without an outcome ranks 1, between the two groups: done, running, failed is shown as
 * failed, running, done. Rows of equal rank keep the order in which they were added, since the
 * sort is stable.
 */
const rankOf = ({ outcome }: UploadItem) => (outcome ? RANKS[outcome] : 1)

const ICONS = { done: 'p-icon-check-circle', incomplete: 'p-icon-warning', failed: 'p-icon-exclamation' }

/**
 * Lists running and finished uploads under the page, and only counts them on the next one. It goes by itself when all
 * went well, and closing it forgets what is done: the uploads go on.
 */
export class UploadProgressWindow extends LegacyView {
  declare opened: boolean
  declare expanded: boolean
  declare items: readonly UploadItem[]
  declare closing?: ReturnType<typeof setTimeout>

  override get EVENTS() {
    return {
      ...super.EVENTS,
      MINIMIZE: 'window:minimize',
      CLOSE: 'window:close',
      OPEN: 'window:open',
      UPLOAD_REMOVE: 'upload:remove',
    }
  }

  override init(options: object): void {
    super.init({ opened: false, expanded: false, ...options })
    this.items = []
    // Later the page would grow under the hand of whoever goes on with what was chosen.
    const handleChoice = () => this.closeWhenDone(0)
    choices.subscribe(handleChoice)
    // `choices` belongs to the module and outlives a window, so the handler must be taken off
    // again.
    this.untilDestroyed(() => choices.unsubscribe(handleChoice))
  }

  get hasUploads(): boolean {
    return this.items.length > 0
  }

  create(container?: Element): Promise<void> {
    return this.render(container)
  }

  show(): void {
    // What went well while it was closed is no news.
    if (!this.opened) this.items = this.items.filter(({ outcome }) => outcome !== 'done')
    this.opened = true
    this.expanded = true
  }

  /** Shows all that an uploader tells. */
  follow(uploader: ResourceUploader): void {
    const { EVENTS } = uploader
    // The uploader tells this before it checks the file, so a file that is turned down has a row
    // too, in which its error can appear.
    uploader.bind(EVENTS.RESOURCE_UPLOAD, ({ item, cancel }: { item: FileItem; cancel: () => void }) => {
      this.addItem({ id: item.id, name: item.name, uploading: true, progress: 0, cancel }, item.message)
      this.show()
    })
    uploader.bind(EVENTS.RESOURCE_UPLOAD_PROGRESS, this.proxy(this._showProgress))
    uploader.bind(EVENTS.RESOURCE_UPLOAD_SUCCESS, this.proxy(this._uploadSuccess))
    uploader.bind(EVENTS.RESOURCE_UPLOAD_ERROR, this.proxy(this._uploadFail))
    // This can come after the row was done, as when the pages of a document are counted: the new
    // outcome then replaces `done`. A message without an outcome clears the earlier one, and the
    // row counts as running again.
    uploader.bind(EVENTS.IMPORT_STATUS_MESSAGE, ({ data, ...told }: { data: ImportStatus } & Partial<UploadItem>) => {
      this.setMessage({ id: data.sourceId }, told.message, told.status)
      this.change(data.sourceId, { outcome: told.outcome })
    })
  }

  /**
   * Calls off a pending close, or the timer set for the earlier files would shut the strip over
   * the new row.
   */
  addItem(item: UploadItem, message = item.message): void {
    clearTimeout(this.closing)
    this.items = [...this.items, { ...item, message }]
  }

  /**
   * An empty message or status leaves the text that the row already has.
   */
  setMessage({ id }: { id: string }, message?: string, status?: string): void {
    this.change(id, { ...(message && { message }), ...(status && { status }) })
  }

  _showProgress({ item: { id, message }, progress }: { item: FileItem; progress: number }): void {
    // What has arrived can't be called back.
    this.change(id, { uploading: true, progress, message, ...(progress === 100 && { cancel: undefined }) })
  }

  /**
   * While an import goes on the row gets no outcome, so it ranks as running and holds the strip
   * open until an import message brings one.
   */
  _uploadSuccess({ srcItem, isImporting }: { srcItem: FileItem; isImporting?: boolean }): void {
    this.end(srcItem, lang.drive.uploader.uploadedMsg, isImporting ? undefined : 'done')
  }

  /**
   * The uploader has written the reason into `item.message` before it tells of the error, and
   * `end` takes it from there.
   */
  _uploadFail({ item }: { item: FileItem }): void {
    this.end(item, lang.drive.uploader.failedToUploadMsg, 'failed')
  }

  _onMinimizeClick(): void {
    this.expanded = !this.expanded
    this.trigger(this.EVENTS.MINIMIZE)
  }

  _onCloseClick(): void {
    clearTimeout(this.closing)
    this.opened = !this.opened
    // Rows without an outcome stay, so later events still find them and a failure can bring the
    // strip back with its row.
    this.items = this.items.filter(({ outcome }) => !outcome)
    this.trigger(this.EVENTS.CLOSE)
  }

  /** A file that is still being sent is stopped. */
  _onDismissUpload({ id }: { id: string }): void {
    // After a cancel the uploader tells nothing more of the file, so the row has to be removed
    // here.
    this.items.find((item) => item.id === id)?.cancel?.()
    this.items = this.items.filter((item) => item.id !== id)
    // The dismissed row may have been the last one that kept the strip open. An empty list counts
    // as all done too.
    this.closeWhenDone()
  }

  override _tplContent(): ReactNode {
    const texts = lang.drive.uploader.window
    const { items, expanded } = this
    if (!this.opened || !this.hasUploads) return null
    const failed = items.filter(({ outcome }) => outcome === 'failed').length
    // Counts the incomplete as done: with one failed, one incomplete, two done and one running
    // row, four have an outcome, so this gives 3 of 5.
    const done = items.filter(({ outcome }) => outcome).length - failed
    return (
      <Dock label={texts.title} onDidLeavePage={() => this.set('expanded', false)}>
        <header>
          <h2 className="ov-cut">{texts.title}</h2>
          <span className="ov-num">{stringFormat(texts.count, done, items.length)}</span>
          {failed > 0 && <span className="ov-uploads__failed ov-num">{stringFormat(texts.failed, failed)}</span>}
          <span className="ov-grow" />
          <IconButton
            icon={expanded ? 'minimize p-icon-minus' : 'p-icon-square-o'}
            label={expanded ? texts.collapse : texts.expand}
            onClick={() => this._onMinimizeClick()}
          />
          <IconButton icon="p-icon-times" label={texts.close} onClick={() => this._onCloseClick()} />
        </header>
        {expanded && (
          <ul>
            {items
              .toSorted((a, b) => rankOf(a) - rankOf(b))
              .map((item) => (
                <UploadRow key={item.id} item={item} onDismiss={() => this._onDismissUpload(item)} />
              ))}
          </ul>
        )}
      </Dock>
    )
  }

  private end({ id, message }: FileItem, status: string, outcome: UploadItem['outcome']): void {
    this.change(id, { uploading: false, complete: true, cancel: undefined, status, message, outcome })
  }

  private change(id: string, fields: Partial<UploadItem>): void {
    // Must come before the calls below, which read the outcomes from the new list.
    this.items = this.items.map((item) => (item.id === id ? { ...item, ...fields } : item))
    // A failure is never silent.
    if (fields.outcome && fields.outcome !== 'done') this.show()
    if (fields.outcome) this.closeWhenDone()
  }

  private closeWhenDone(after = CLOSES_AFTER): void {
    clearTimeout(this.closing)
    // One running, incomplete or failed row is enough to keep the strip open. Each call starts the
    // wait anew, so it runs from the last outcome and not from the first.
    if (!this.opened || !this.items.every(({ outcome }) => outcome === 'done')) return
    this.closing = setTimeout(() => this._onCloseClick(), after)
  }
}

interface DockProps {
  label: string
  onDidLeavePage: () => void
  children: ReactNode
}

/** A strip at the bottom of the screen, for which the page makes room. */
function Dock({ label, onDidLeavePage, children }: DockProps) {
  const strip = useRef<HTMLElement>(null)
  const [route] = useRoute()
  // For a route such as "/a/b" this is "a", so going on to "/a/c" is still the same page.
  const page = route.split('/')[1]
  const shownOn = useRef(page)
  // Runs after each render, but the ref lets it report a page only once. The ref starts with the
  // first page, so mounting doesn't collapse the list.
  useEffect(() => {
    if (shownOn.current === page) return
    shownOn.current = page
    onDidLeavePage()
  })
  // Keeps the height in a style property of the root element, also when the list is expanded or
  // collapsed. Once the strip is gone the property goes too, which gives the room back.
  useLayoutEffect(() => {
    const { style } = document.documentElement
    const size = new ResizeObserver(() =>
      style.setProperty('--ov-dock-height', `${strip.current?.offsetHeight ?? 0}px`),
    )
    size.observe(strip.current!)
    return () => {
      size.disconnect()
      style.removeProperty('--ov-dock-height')
    }
  }, [])
  return (
    <section ref={strip} className="uploads-window ov-uploads" aria-label={label}>
      {children}
    </section>
  )
}

/**
 * Between the last byte and the outcome there is neither `cancel` nor `outcome`, so the row has no
 * button, and its bar has no value and shows only that work goes on.
 */
function UploadRow({ item, onDismiss }: { item: UploadItem; onDismiss: () => void }) {
  const { name, uploading, progress = 0, status, message, outcome, cancel } = item
  const texts = lang.drive.uploader.window
  return (
    <li className={clsx('ov-uploads__row', outcome && `mod-${outcome}`)}>
      <span className={outcome ? ICONS[outcome] : 'p-icon-upload'} aria-hidden />
      <div>
        <b className="ov-cut" title={name} dir="auto">
          {name}
        </b>
        {!outcome && (
          <progress aria-label={name} max={100} value={uploading && progress < 100 ? progress : undefined} />
        )}
        <div aria-live="polite">
          {status && <p className="ov-uploads__status">{status}</p>}
          {message && <SanitizedHtml isBlock text={message} />}
        </div>
      </div>
      {(cancel || outcome) && (
        <IconButton
          icon="p-icon-times"
          label={stringFormat(cancel ? texts.cancel : texts.dismiss, name)}
          onClick={onDismiss}
        />
      )}
    </li>
  )
}
