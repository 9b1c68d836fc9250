import { FileService } from '#drive/uploads/FileService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { saveBytes } from '#foundation/rest/download.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { ensureSignedIn } from '#foundation/rest/ensureSignedIn.ts'
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import {
  ActivityFeedSchema,
  type Attachment,
  CommentSchema,
  type FeedMember,
  FeedMemberListSchema,
  type FeedPost,
  FeedPostCommentSchema,
  FeedPostSchema,
} from './feedRecords.ts'
import { IframelySchema } from './linkRecords.ts'

export interface PageWish {
  cursor?: string
  pageSize?: number
}

interface PostWish {
  id: string
  classId?: string
  memberId?: string
  /** The cursor of the comments that the page shows. */
  shown?: { from?: string }
}

export interface NewPost {
  attachments: { attachmentList: Attachment[] }
  recipients: FeedMember[]
  content: string
  rawContent: string
  correlationId: string
  /** The same when it is sent again, also with another text. */
  draftId?: string
}

export interface EditedPost {
  id: string
  /** As it was when its author began to edit it. */
  lastUpdatedOn: number
  attachments: Attachment[]
  content: string
  correlationId: string
}

/** `baseId` is the post, and `fileId` its attachment. */
export interface AttachedFile {
  baseId: string
  fileId: string
  fileType?: string
}

const ask = (operation: string, body: object) => post(`/feed/${operation}`, body)
const askWhole = (operation: string, body: object) => postForEnvelope(`/feed/${operation}`, body)
const askPage = async (operation: string, body: object) => ActivityFeedSchema(await askWhole(operation, body))
const askPost = async (operation: string, body: object) => FeedPostSchema(await ask(operation, body))

/** All that the feed asks of the school. */
export const ActivityFeedController = {
  getFeed: (wish: PageWish) => askPage('getFeed', wish),
  getClassFeed: (wish: PageWish & { classId: string }) => askPage('getClassFeed', wish),
  searchPosts: (wish: PageWish & { classId?: string; memberId: string }) => askPage('searchPosts', wish),
  /**
   * With all its comments from the first of those on that are shown. Nothing where the user doesn't read it in that feed,
   * or no more.
   */
  async findPost(wish: PostWish): Promise<FeedPost | undefined> {
    const answer = await ask('findPost', wish)
    return answer ? FeedPostSchema(answer) : undefined
  },
  findRecipients: async (classId?: string) => FeedMemberListSchema(await askWhole('findRecipients', { classId })).data,

  /** `unreached` names the parents whom no mail has reached. */
  async createPost({ attachments, recipients, content, correlationId, draftId }: NewPost) {
    const stored = await post<{ unreached: string[] }>('/feed/createPost', {
      attachments: attachments.attachmentList,
      recipients: recipients.map(({ id }) => ({ id })),
      content,
      correlationId,
      draftId,
    })
    return { post: FeedPostSchema(stored), unreached: stored.unreached }
  },
  updatePost: (edited: EditedPost) => askPost('updatePost', edited),
  deletePost: (id: string) => ask('deletePost', { id }),
  shareActivity: (id: string) => askPost('shareActivity', { id }),
  unshareActivity: (id: string) => askPost('unshareActivity', { id }),

  getPostComments: async (wish: { activityId: string; cursor?: string }) =>
    FeedPostCommentSchema(await ask('getPostComments', wish)),
  addComment: async (activityId: string, text: string) => CommentSchema(await ask('addComment', { activityId, text })),
  deleteComment: (commentId: string) => ask('deleteComment', { commentId }),

  getIframe: async (url: string) => IframelySchema(await ask('getIframe', { url })),
  addToResources: (file: AttachedFile) => ask('addToResources', file),

  /** The school makes the small picture itself. */
  uploadFile: ({ imageData, uuid }: { imageData: Blob; uuid: string }) =>
    FileService.uploadFile({ imageData, baseId: uuid, baseType: FileService.FILE_BASE_TYPES.FILE_GROUP }),
  copyResource: (resourceId: string, uuid: string) => FileService.resourceCopy({ resourceId, baseId: uuid }),

  /** Tells of a failure itself. */
  async directDownload({ url }: { url: string }): Promise<void> {
    try {
      if (!(await ensureSignedIn())) return
      const response = await fetch(Environment.normalizeUrl('/feed/directDownload'), {
        method: 'POST',
        credentials: 'include',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ url }),
      })
      if (!response.ok) throw new FailedRequest(response.status, await response.text())
      const [, name = ''] = /filename\*=UTF-8''(.*)/.exec(response.headers.get('Content-Disposition') ?? '') ?? []
      // Whatever the file is, it must never open as a page of the school.
      const bytes = new Blob([await response.blob()], { type: 'application/octet-stream' })
      saveBytes(bytes, decodeURIComponent(name))
    } catch (failure) {
      showRefusal(failure, lang.class.lesson.responder.lessonViewErrorMessage)
    }
  },
}
