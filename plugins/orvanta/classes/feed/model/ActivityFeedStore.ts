import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { routeOf } from '#foundation/routing/routeOf.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { ATTACHMENT_STATUSES } from '../attachments/AttachmentConst.ts'
import {
  ActivityFeedController,
  type AttachedFile,
  type EditedPost,
  type NewPost,
  type PageWish,
} from './ActivityFeedController.ts'
import type { CommentPage, FeedMember, FeedPage, FeedPost } from './feedRecords.ts'
import { joinPosts, type NewsRead } from './joinPosts.ts'

/** The most that the school gives at once. */
const LONGEST_PAGE = 50

/** The posts of the one feed that the page shows. A changed post is a new record. What fails rejects and changes nothing. */
export class FeedStore {
  loading = false
  /** What stands before the address of a stored file. */
  urlPreFix = ''
  /** Empty for the feed of all classes. */
  classId = ''
  feedList: FeedPost[] = []
  /** Only the posts from or to this member are shown. */
  searchedFor: FeedMember | undefined = undefined
  hasMore = true
  /** Why the next page didn't come. */
  failure: unknown = undefined
  private cursor = ''
  private pageSize: number | undefined = undefined
  private userId: string | undefined = undefined
  private readonly reads = new NewestRead()
  /** They stay on the page, whatever becomes of them at the school. */
  private readonly edited = new Set<{ id: string }>()
  /** Counts the feeds and searches that were begun. */
  private round = 0
  /** Reads of news go one after the other. */
  private refreshing: Promise<void> | undefined = undefined
  /** The page to which the user went from the feed, and the post that was in sight. */
  private left: { route: string; postId?: string } | undefined = undefined

  constructor() {
    makeAutoObservable<this, 'reads' | 'edited' | 'round' | 'refreshing' | 'left'>(
      this,
      {
        feedList: observableRef,
        searchedFor: observableRef,
        failure: observableRef,
        reads: false,
        edited: false,
        round: false,
        refreshing: false,
        left: false,
      },
      { autoBind: true },
    )
  }

  /** Begins another feed, empty. Whatever is on its way for the one before is dropped. */
  open(userId: string | undefined, classId = ''): void {
    Object.assign(this, { userId, classId, searchedFor: undefined, urlPreFix: Environment.url })
    this.empty()
  }

  /** The feed is out of sight. */
  leave(postId: string | undefined): void {
    this.left = { route: AppRouter.route, postId }
    this.reads.drop()
    this.loading = false
  }

  /** True when the user has come back to this feed by the browser's way, and finds it as it was. */
  resume(userId: string | undefined, classId = ''): { postId?: string } | undefined {
    const { left } = this
    const isSame = this.userId === userId && this.classId === classId && this.feedList.length > 0
    const next = AppRouter.getHistoryEntry(1)
    if (!left || !isSame || next === undefined || routeOf(next) !== routeOf(left.route)) return undefined
    void this.refresh()
    return left
  }

  /** Keeps a post while somebody writes on it, perhaps in two fields. Gives back what ends that. */
  keep(id: string): () => void {
    const writer = { id }
    this.edited.add(writer)
    return () => void this.edited.delete(writer)
  }

  private isEdited(id: string): boolean {
    return [...this.edited].some((writer) => writer.id === id)
  }

  /** Brings a shown post, or one that is new, in step with the school; without an id all, as far as one page reaches. */
  refresh(id?: string): Promise<void> {
    const { round } = this
    const takeNews = async (): Promise<void> => {
      const { feedList } = this
      const read = await (id ? this.readPost(id) : this.readNewest())
      if (round !== this.round) return
      // What the user has done since is newer than the answer.
      if (feedList !== this.feedList) return takeNews()
      runInAction(() => (this.feedList = joinPosts(feedList, read)))
    }
    // What is shown stays until the next news.
    const log = (error: unknown) => ErrorLog.warn('ActivityFeedStore -> refresh', error)
    this.refreshing = Promise.resolve(this.refreshing).then(takeNews).catch(log)
    return this.refreshing
  }

  getClassFeed(classId: string, wish?: PageWish): Promise<void> {
    this.open(this.userId, classId)
    return this.getFeed(wish)
  }

  /** Adds the next page. A failure is kept in `failure`. */
  async getFeed({ pageSize = this.pageSize }: PageWish = {}): Promise<void> {
    if (this.loading || !this.hasMore) return
    Object.assign(this, { loading: true, failure: undefined, pageSize })
    try {
      const read = await this.reads.run(() => this.fetchPage({ cursor: this.cursor, pageSize }))
      if (read) this.addPage(read.answer)
    } catch (failure) {
      runInAction(() => Object.assign(this, { loading: false, failure }))
    }
  }

  /** An empty list ends the search. */
  searchPost([member]: readonly FeedMember[]): void {
    if (!member && !this.searchedFor) return
    this.searchedFor = member
    this.empty()
    void this.getFeed()
  }

  getPostFromFeed(id: string | undefined): FeedPost | undefined {
    return this.feedList.find((post) => post.id === id)
  }

  updateFeed(changes: Partial<FeedPost> & { id: string }): void {
    this.change(changes.id, () => changes)
  }

  /** The new post shows where it belongs to what is looked for. */
  async createPost(post: NewPost): Promise<void> {
    const { round, classId } = this
    const { post: stored, unreached } = await ActivityFeedController.createPost(post)
    const { notReached, inMyFeed } = lang.feedPost.notices
    if (unreached.length > 0)
      showNotice({ type: 'warning', text: stringFormat(notReached, listNames(unreached)), timeout: 0 })
    if (round !== this.round || this.getPostFromFeed(stored.id)) return
    const isLetter = classId !== '' && stored.recipients.every(({ type }) => type !== 'SECTION' && type !== 'GROUP')
    if (this.searchedFor || isLetter) await this.refresh(stored.id)
    else runInAction(() => (this.feedList = [stored, ...this.feedList]))
    if (isLetter && !this.getPostFromFeed(stored.id)) showNotice({ type: 'success', text: inMyFeed })
  }

  /** The comments that have been fetched stay. */
  async updatePost(post: EditedPost): Promise<void> {
    const { id, text, attachments, modifiedOn } = await ActivityFeedController.updatePost(post)
    this.updateFeed({ id, text, attachments, modifiedOn })
  }

  async deletePost(id: string): Promise<void> {
    await ActivityFeedController.deletePost(id)
    runInAction(() => (this.feedList = this.feedList.filter((post) => post.id !== id)))
  }

  async shareActivity(id: string): Promise<void> {
    this.updateFeed({ id, permissions: (await ActivityFeedController.shareActivity(id)).permissions })
  }

  async unshareActivity(id: string): Promise<void> {
    this.updateFeed({ id, permissions: (await ActivityFeedController.unshareActivity(id)).permissions })
  }

  /** Older comments come newest first, and go ahead of those that are there. */
  async getPostComments(activityId: string, cursor?: string): Promise<CommentPage> {
    const page = await ActivityFeedController.getPostComments({ activityId, cursor })
    this.change(activityId, (post) => {
      const comments = [...post.comments.comments]
      for (const older of page.comments) if (!comments.some(({ id }) => id === older.id)) comments.unshift(older)
      // Those that were counted may have been deleted meanwhile.
      const commentCount = page.comments.length > 0 ? post.commentCount : comments.length
      return { commentCount, comments: { comments, cursor: page.cursor } }
    })
    return page
  }

  async addComment(activityId: string, text: string): Promise<void> {
    const comment = await ActivityFeedController.addComment(activityId, text)
    this.change(activityId, ({ comments, commentCount }) => {
      if (comments.comments.some(({ id }) => id === comment.id)) return {}
      return { comments: { ...comments, comments: [...comments.comments, comment] }, commentCount: commentCount + 1 }
    })
  }

  async deleteComment(activityId: string, commentId: string): Promise<void> {
    await ActivityFeedController.deleteComment(commentId)
    this.change(activityId, ({ comments, commentCount }) => {
      const kept = comments.comments.filter(({ id }) => id !== commentId)
      return {
        comments: { ...comments, comments: kept },
        commentCount: commentCount - comments.comments.length + kept.length,
      }
    })
  }

  downloadFile({ url }: { url: string }): void {
    void ActivityFeedController.directDownload({ url })
  }

  async addToResources({ baseId, fileId, fileType }: AttachedFile): Promise<void> {
    await ActivityFeedController.addToResources({ baseId, fileId, fileType })
    const status = ATTACHMENT_STATUSES.ADD_TO_RESOURCES_COMPLETE
    this.change(baseId, ({ attachments }) => {
      const attachmentList = attachments.attachmentList.map((one) => (one.id === fileId ? { ...one, status } : one))
      return { attachments: { ...attachments, attachmentList } }
    })
  }

  private async readPost(id: string): Promise<NewsRead> {
    const { classId, searchedFor, hasMore } = this
    const known = this.getPostFromFeed(id)
    const shown = known && { from: known.comments.cursor }
    const wish = { id, classId: classId || undefined, memberId: searchedFor?.id, shown }
    const found = await ActivityFeedController.findPost(wish)
    return { posts: found ? [found] : [], speaksFor: (shown) => shown.id === id && !this.isEdited(id), hasMore }
  }

  private async readNewest(): Promise<NewsRead> {
    const { feedList, hasMore } = this
    const { activities, cursor } = await this.fetchPage({
      pageSize: Math.min(Math.max(feedList.length, 10), LONGEST_PAGE),
    })
    const end = cursor ? activities.at(-1)!.createdOn : 0
    const partial = new Set(activities.filter(this.showsMoreOf).map(({ id }) => id))
    for (const id of partial) void this.refresh(id)
    return {
      posts: activities.filter(({ id }) => !partial.has(id)),
      speaksFor: ({ id, createdOn }) => createdOn > end && !partial.has(id) && !this.isEdited(id),
      hasMore,
    }
  }

  /** A page of the feed brings only the newest comments of each post. */
  private showsMoreOf({ id, comments }: FeedPost): boolean {
    return Number(this.getPostFromFeed(id)?.comments.cursor) < Number(comments.cursor)
  }

  private fetchPage(wish: PageWish): Promise<FeedPage> {
    const classId = this.classId || undefined
    if (this.searchedFor) return ActivityFeedController.searchPosts({ ...wish, classId, memberId: this.searchedFor.id })
    return classId ? ActivityFeedController.getClassFeed({ ...wish, classId }) : ActivityFeedController.getFeed(wish)
  }

  private addPage({ activities, cursor = '' }: FeedPage): void {
    const older = activities.filter(({ id }) => !this.getPostFromFeed(id))
    Object.assign(this, { feedList: [...this.feedList, ...older], cursor, hasMore: cursor !== '', loading: false })
  }

  private change(id: string, changesOf: (post: FeedPost) => Partial<FeedPost>): void {
    if (!this.getPostFromFeed(id)) return
    this.feedList = this.feedList.map((post) => (post.id === id ? { ...post, ...changesOf(post) } : post))
  }

  private empty(): void {
    this.reads.drop()
    this.round += 1
    Object.assign(this, {
      left: undefined,
      refreshing: undefined,
      feedList: [],
      cursor: '',
      hasMore: true,
      loading: false,
      failure: undefined,
    })
  }
}

export type ActivityFeedStore = FeedStore
export const ActivityFeedStore = new FeedStore()
