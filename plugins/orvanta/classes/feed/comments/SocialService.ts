/*
 * Talks to the school's `/social/` endpoints about item pages, their posts and the feeds. Changes
 * go through `send` as JSON and reads through `find`, while the methods add the path and shape the
 * query. Posts, comments and page details come back as the whole answer; `updatePage` and the two
 * feed methods return its `data` alone.
 */
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { SocialComment } from '#tenant-server/contract/feed.ts'

export interface SocialPost {
  id?: string
  title?: string
  content?: string
  resourceIds?: string[]
  commentsAllowed?: boolean
}

/** Pages count from 1 here, and from 0 at the school. */
interface Paging {
  page?: number
  pageSize?: number
}

function send<Data>(method: string, path: string, body: object) {
  return RestClient.handle<Data>({ method, url: `/social/${path}`, data: JSON.stringify(body) }, true)
}

/**
 * Uncached, since a list is read again right after a comment is added or deleted and must show the
 * change.
 */
function find<Data>(path: string, query?: object) {
  return RestClient.get<Data>({ url: `/social/${path}`, data: query, cache: false }, true)
}

/** The pages on which the items of the drive are discussed, and the latest of the user's feeds. */
export const SocialService = {
  updatePage: async (pageId: string, data: object) => (await send('POST', pageId, data)).data,

  findPageDetails: (pageId: string, parameters?: object) =>
    find<{ commentsAllowed: boolean; commentsCount: number }>(`${pageId}/findPageDetails`, parameters),

  // Page 1 is asked for as 0, and so is a missing page; a size of 0 or none becomes 10.
  findPosts: (pageId: string, id: string | undefined, { page, pageSize }: Paging) =>
    find<SocialComment[]>(`${pageId}/findPosts`, { id, page: page ? page - 1 : 0, pageSize: pageSize || 10 }),

  async findComments(pageId: string, parameters?: object) {
    const answer = await find<SocialComment[]>(`${pageId}/findComments`, parameters)
    // Fills in the name on the records themselves where there is none; one that came along stays.
    for (const comment of answer.data ?? [])
      comment.authorName ||= `${comment.authorFirstName} ${comment.authorLastName}`
    return answer
  },

  /** An empty post is turned down with false, and isn't sent. */
  addPost(pageId: string, post: SocialPost, foundationObjectId?: string) {
    // Null, undefined, empty strings and empty lists count as empty. A boolean has no length, so a
    // post with just `commentsAllowed` is sent, while `{}` is turned down.
    const isEmpty = Object.values(post).every((value) => value == null || value.length === 0)
    return isEmpty ? Promise.reject(false) : send<SocialComment>('POST', `${pageId}/post`, { post, foundationObjectId })
  },

  updatePost: (pageId: string, { post, foundationObjectId }: { post: SocialPost; foundationObjectId?: string }) =>
    send<SocialComment>('POST', `${pageId}/updatePost`, { post, foundationObjectId }),

  updatePostData(pageId: string, { id, title, content, resourceIds, commentsAllowed }: SocialPost, objectId?: string) {
    // Copies the named fields alone, so extras on the caller's object aren't sent; undefined ones
    // are left out by `JSON.stringify`.
    const post = { id, title, content, resourceIds, commentsAllowed }
    return SocialService.updatePost(pageId, { post, foundationObjectId: objectId })
  },

  deletePost: (pageId: string, postId: string, foundationObjectId?: string) =>
    send('DELETE', `${pageId}/post`, { postId, foundationObjectId }),

  findStudentPostFeed: async (options?: Paging) => (await find<object[]>('findStudentPostFeed', toQuery(options))).data,

  /** Of all the teacher's classes, unless one is named. */
  async findOwnerCommentFeed({ sectionId, ...paging }: Paging & { sectionId?: string } = {}) {
    const query = { ...toQuery(paging), ...(sectionId && { sectionId }) }
    return (await find<{ comments: SocialComment[]; totalPages: number }>('findOwnerCommentFeed', query)).data
  },
}

function toQuery({ page, pageSize }: Paging = {}) {
  // Page 3 becomes 2. A missing page is handled apart, since subtracting from undefined would give
  // NaN.
  return { page: page === undefined ? '' : page - 1, pageSize: pageSize ?? '' }
}
