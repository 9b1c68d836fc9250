/*
 * Frames a comment list, loaded on demand, with a heading that counts the comments. The panel has
 * to render first, because showComments() mounts the list into the element bound as commentsDOM.
 * From then on the list's events drive the panel: additions and deletions change the count and are
 * passed on, and each loaded page decides whether the button for more is shown.
 */
import type { ReactNode } from 'react'
import type { LegacyCommentList } from '#classes/feed/comments/LegacyCommentList.tsx'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { driveParts } from '../driveParts.ts'
import { plain } from '../plain.ts'
import type { DriveResource } from '../services/DriveResource.ts'

/** What colleagues have written about an item. */
export class ResourceCommentsView extends PromptablePanel {
  declare item: DriveResource
  declare commentList?: LegacyCommentList
  declare hasMoreComments: boolean
  declare count: number
  declare commentsDOM?: HTMLElement

  override get EVENTS() {
    return { ...super.EVENTS, COMMENT_COUNT: 'comment:count' }
  }

  override init(options: object): void {
    super.init({ hasMoreComments: false, ...options })
    // The starting number comes from the stored entry, as the list loads only five comments at a
    // time and can't be counted instead.
    this.count = this.item.driveEntry?.commentsCount ?? 0
  }

  override afterRender(): void {
    super.afterRender()
    // Nothing awaits this call, so a failure to load or render the list has to be caught here to
    // reach the user.
    this.showComments().catch((error) => showRefusal(error, this.lang.drive.list.failedTitle))
  }

  /** A begun comment is kept. */
  override isDirty(): boolean {
    return false
  }

  /**
   * The running number is kept in count, while the item keeps its old one and only the copy in the
   * event is updated. Starting from 3, an added comment reports 4 and a deletion after it 3 again.
   */
  _changeCommentCount(change: number): void {
    const item = plain(this.item)
    this.count += change
    this.trigger(this.EVENTS.COMMENT_COUNT, {
      item: { ...item, driveEntry: { ...item.driveEntry, commentsCount: this.count } },
    })
  }

  _commentCountLabel(): string {
    return stringFormat(this.lang.drive.details.comments.count, this.count)
  }

  override destroy(): void {
    // The list was created by hand, outside the panel's React content, so it needs its own
    // teardown.
    this._destroyProperty(this.commentList)
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { more, done } = this.lang.drive.details.comments
    return (
      <section className="ov-drive-panel" aria-label={this._commentCountLabel()}>
        <h2 className="ov-drive-panel__title">{this._commentCountLabel()}</h2>
        <div className="ov-drive-panel__body">
          <div {...bind(this, { element: 'commentsDOM' })} />
          {this.hasMoreComments && <Button buttonType={3} text={more} action={() => this.commentList?.loadMore()} />}
        </div>
        <footer className="ov-drive-panel__footer">
          <Button buttonType={1} text={done} action={() => this.cancelItemClick()} />
        </footer>
      </section>
    )
  }

  private async showComments(): Promise<void> {
    const List = await driveParts.commentList()
    // The panel may be closed while the list's code loads. Without this check a list would be
    // created after destroy() had run, and nothing would take it down.
    if (this.isDestroyed) return
    const list = new List({
      item: plain(this.item),
      contextType: 'RESOURCE',
      pagination: { pageSize: 5 },
      showMoreButton: false,
    })
    const { ADD_COMMENT = '', DELETE_COMMENT = '', COMMENTS_LOADED = '' } = list.EVENTS
    // The handlers are bound before render(), so that no event from the first loading is missed.
    list.bind(ADD_COMMENT, () => this._changeCommentCount(1))
    list.bind(DELETE_COMMENT, () => this._changeCommentCount(-1))
    // With 3 pages in total the button shows after page 1 and 2 and goes after page 3.
    list.bind(COMMENTS_LOADED, ({ totalPages, page }: { totalPages: number; page: number }) =>
      this.set('hasMoreComments', totalPages > page),
    )
    // Stored before the wait, so that destroy() finds the list even while it is still rendering.
    this.commentList = list
    await list.render(this.commentsDOM)
  }
}
