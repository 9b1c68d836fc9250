/*
 * Shows comments from `SocialService` and, for an item, lets the user write and delete them.
 * `init` sets the paging state and picks up a kept draft; `afterRender` ties drafts, the leave
 * guard and pending reads to the life of the view and starts the first read. Loading more,
 * retrying, and a successful send or deletion go through `show`, which reads from the first page
 * again and replaces the list. `contextType` decides the source: the posts of an item, or a
 * comment feed that has no form.
 */
import type { FormEvent, ReactNode } from 'react'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { LONGEST_ITEM_COMMENT, type SocialComment } from '#tenant-server/contract/feed.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { PAGING, type Paging } from '#ui-kit/legacy/lists/paging.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { ErrorBlock } from '../../class-page/shell/blocks.tsx'
import { askToDelete } from '../posts/askToDelete.ts'
import { CommentRow } from './CommentRow.tsx'
import { SocialService } from './SocialService.ts'

const CONTEXT_TYPES = namesOf('RESOURCE', 'CLASS', 'OWNER')

type ContextType = keyof typeof CONTEXT_TYPES

/** What is begun about an item is still there after a look at another. */
const drafts = new TabDrafts<string>('item-comment', { staysOnDevice: true })

/** The comments on an item of the drive, or to read only, the latest in one or all of a teacher's class feeds. */
export class LegacyCommentList extends LegacyView {
  static readonly CONTEXT_TYPES = CONTEXT_TYPES
  static readonly PAGING = PAGING

  /**
   * `declare` only types these properties. It creates no class fields, which could overwrite at
   * construction what the base class has already set.
   */
  declare item?: { id?: string; categoryObjectId?: string; objectId?: string }
  declare sectionId?: string
  declare contextType?: ContextType
  declare commentsAllowed: boolean
  declare pagination?: Partial<Paging>
  /** False where the owner has a button of its own that calls `loadMore`. */
  declare showMoreButton: boolean
  declare comments?: SocialComment[]
  /**
   * Counts pages of the configured size, though they are read in a single request.
   */
  declare pagesShown: number
  declare totalPages: number
  declare failure?: unknown
  declare draft: string
  declare isSending: boolean
  declare reads: NewestRead

  override get EVENTS() {
    return {
      ...super.EVENTS,
      ADD_COMMENT: 'comment:add',
      DELETE_COMMENT: 'comment:delete',
      COMMENTS_LOADED: 'comments:loaded',
    }
  }

  override init(options: object): void {
    super.init({ commentsAllowed: true, showMoreButton: true, ...options })
    // Set after the options, so a caller can't start the list at another page count or in the
    // sending state.
    Object.assign(this, { pagesShown: 1, totalPages: 0, isSending: false, reads: new NewestRead() })
    this.draft = drafts.get(this.draftKey) ?? ''
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(() => this.reads.drop())
    const follow = (draft = '') => {
      // Compared without outer spaces, so a space just typed at the end isn't taken away when the
      // stored draft differs by that alone.
      if (draft.trim() !== this.draft.trim()) this.set('draft', draft)
    }
    this.untilDestroyed(drafts.follow(this.draftKey, follow))
    this.untilDestroyed(guardLeaving(this.proxy(this.isDirty), async () => true, askToDiscard))
    void this.show(1)
  }

  loadMore(): Promise<void> {
    return this.show(this.pagesShown + 1)
  }

  isDirty(): boolean {
    return this.draft.trim() !== ''
  }

  override _tplContent(): ReactNode {
    const { comments, failure, lang } = this
    const hasMore = this.isOfItem && this.showMoreButton && this.totalPages > this.pagesShown
    return (
      <div className="ov-comments ov-stack mod-tight">
        {this.isOfItem && this.commentsAllowed && this.renderForm()}
        {!comments && !failure && <div className="ov-skeleton ov-comments__skeleton" />}
        {comments?.length === 0 && !this.isOfItem && (
          <p className="ov-class-note">{lang.comment.commentFeed.bodyTxt}</p>
        )}
        {Boolean(comments?.length) && (
          <ul className="ov-comments__list ov-stack mod-tight">
            {comments?.map((comment) => this.renderComment(comment))}
          </ul>
        )}
        {Boolean(failure) && <ListFailure failure={failure} onRetry={() => this.show(this.pagesShown)} />}
        {hasMore && <Button buttonType={3} text={lang.drive.details.comments.more} action={() => this.loadMore()} />}
      </div>
    )
  }

  /**
   * A missing `contextType` means an item; CLASS and OWNER both count as the feed.
   */
  private get isOfItem(): boolean {
    return (this.contextType ?? CONTEXT_TYPES.RESOURCE) === CONTEXT_TYPES.RESOURCE
  }

  /**
   * Holds the user as well as the page, so on a shared device one user's draft isn't offered to
   * another.
   */
  private get draftKey(): string {
    return `${UserStore.user?.userId} ${this.pageId}`
  }

  /**
   * The first id that isn't empty wins, with `categoryObjectId` before the item's own id. Reading,
   * sending, deleting and the draft key use this same id, so they agree on the page.
   */
  private get pageId(): string {
    return this.item?.categoryObjectId || this.item?.id || this.item?.objectId || ''
  }

  /** All pages are read again, since each comment that comes or goes moves their edges. */
  private async show(pages: number): Promise<void> {
    this.failure = undefined
    try {
      const read = await this.reads.run(() => this.fetch(pages))
      // Without a result from `run` the list stays as it is and no event goes out.
      if (!read) return
      // `pagesShown` changes together with the data, so a failed `loadMore` leaves the old list
      // and count, and a retry asks for that count.
      Object.assign(this, { ...read.answer, pagesShown: pages })
      this.trigger(this.EVENTS.COMMENTS_LOADED, { totalPages: this.totalPages, page: pages })
    } catch (failure) {
      // Kept and not thrown on: `add` and `remove` await `show`, and a list that can't be read
      // mustn't be reported as a comment not sent or not deleted.
      this.failure = failure
    }
  }

  private async fetch(pages: number) {
    const onePage = this.pagination?.pageSize ?? 5
    // One page that grows: with a `pageSize` of 2 and 2 pages wanted, it asks for page 1 with 4
    // entries.
    const paging = { page: 1, pageSize: pages * onePage }
    if (!this.isOfItem) return SocialService.findOwnerCommentFeed({ ...paging, sectionId: this.sectionId })
    const { data, totalElements } = await SocialService.findPosts(this.pageId, undefined, paging)
    // Counted in the configured size and not the enlarged one: 3 comments at 2 a page give 2
    // pages, so the button goes once `pagesShown` is 2.
    return { comments: data, totalPages: Math.ceil(Number(totalElements) / onePage) }
  }

  private async add(event: FormEvent): Promise<void> {
    event.preventDefault()
    const content = this.draft.trim()
    // A second submit during sending, an empty comment and one over the limit end here; a text of
    // exactly the limit passes.
    if (this.isSending || !content || content.length > LONGEST_ITEM_COMMENT) return
    this.isSending = true
    try {
      const { data: comment } = await SocialService.addPost(this.pageId, { content }, this.item?.objectId)
      // Cleared only once the comment is stored, so after a refusal the words are still in the
      // field.
      this.keepDraft('')
      this.trigger(this.EVENTS.ADD_COMMENT, { comment })
      await this.show(this.pagesShown)
    } catch (failure) {
      showRefusal(failure, this.lang.feedComment.errors.notSent)
    } finally {
      this.isSending = false
    }
  }

  private async remove(comment: SocialComment): Promise<void> {
    if (!(await askToDelete(undefined, this.lang.feedComment.deleteDescription))) return
    try {
      await SocialService.deletePost(this.pageId, comment.id, this.item?.objectId)
      this.trigger(this.EVENTS.DELETE_COMMENT, { comment })
      await this.show(this.pagesShown)
    } catch (failure) {
      showRefusal(failure, this.lang.feedPost.errorMessage.notDeleted)
    }
  }

  private keepDraft(draft: string): void {
    // Set first, since `isDirty` reads `this.draft`. A draft of mere spaces stays in the field but
    // isn't stored.
    this.set('draft', draft)
    if (this.isDirty()) drafts.set(this.draftKey, draft)
    else drafts.delete(this.draftKey)
  }

  private renderForm(): ReactNode {
    const { commentFeed, error } = this.lang.comment
    const isTooLong = this.draft.trim().length > LONGEST_ITEM_COMMENT
    return (
      <form className="ov-comments__form" onSubmit={(event) => this.add(event)}>
        <textarea
          className="form-control"
          dir="auto"
          rows={2}
          aria-label={commentFeed.placeHolderText}
          aria-invalid={isTooLong}
          placeholder={commentFeed.placeHolderText}
          readOnly={this.isSending}
          value={this.draft}
          onChange={({ target }) => this.keepDraft(target.value)}
        />
        {isTooLong && <ErrorBlock>{error.tooLong}</ErrorBlock>}
        <Button
          type="submit"
          text={commentFeed.submit}
          isLoading={this.isSending}
          disabled={isTooLong || !this.isDirty()}
        />
      </form>
    )
  }

  private renderComment(comment: SocialComment): ReactNode {
    const { id, authorId, authorFirstName: firstName, authorLastName: lastName, createdOn, content } = comment
    const { authorNamesakeLogin: namesakeLogin, authorAvatarPath: avatarPath } = comment
    const author = { id: authorId, firstName, lastName, namesakeLogin, avatarPath }
    const onDelete = comment.deletable && this.commentsAllowed ? () => this.remove(comment) : undefined
    return (
      <CommentRow key={id} author={author} createdOn={createdOn} onDelete={onDelete}>
        <p className="ov-comment__plain">{content}</p>
      </CommentRow>
    )
  }
}

export default LegacyCommentList
