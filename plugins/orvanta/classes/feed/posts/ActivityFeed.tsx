/*
 * Draws a whole feed: the editor of a new post, the search, the list and what stands in for an
 * empty one. Posts come from the store, which is either resumed where it was left or opened and
 * asked for its first page. The possible recipients are loaded apart from the posts and flow into
 * the draft, the editor and the search. Drafts live outside the component, one for each user and
 * class, so they outlast it.
 */
import './posts.css'
import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useState } from 'react'
import { followNews } from '#foundation/collab/followNews.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { schoolForStudents } from '#presenter/session/studentEntrance.ts'
import { MESSAGE_KEYS, STUDENT_ENTRANCE } from '#tenant-server/contract/paths.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ActivityFeedPostInput } from '../editor/ActivityFeedPostInput.tsx'
import { openDraft } from '../editor/openDraft.ts'
import type { BegunPost, PostDraft } from '../editor/PostDraft.ts'
import type { FeedProps } from '../FeedProps.ts'
import { ActivityFeedController, type NewPost } from '../model/ActivityFeedController.ts'
import { formatData } from '../model/formatData.ts'
import { ActivityFeedPostSearch } from './ActivityFeedPostSearch.tsx'
import { ActivityFeedPostsList } from './ActivityFeedPostsList.tsx'
import { ActivityFeedEmptySearch, ActivityFeedEmptyStatePost } from './emptyStates.tsx'
import type { PostProps } from './PostComments.tsx'
import { usePlaceInFeed } from './usePlaceInFeed.ts'

export interface ActivityFeedProps extends Partial<FeedProps>, Omit<PostProps, 'post'> {
  pageSize?: number
}

/** What is begun in a feed is still there after a look at another page. */
const drafts = new Map<string, PostDraft>()
const begun = new TabDrafts<BegunPost>('post', { staysOnDevice: true })

/**
 * Gives the same object for the same key each time, so a feed that is mounted again goes on with
 * the draft it had.
 */
function draftOf(feed: string): PostDraft {
  const known = drafts.get(feed)
  if (known) return known
  const draft = openDraft(feed, begun)
  drafts.set(feed, draft)
  return draft
}

/** The posts of one class or of all, under the editor of a new one. Another class or user needs another instance. */
export const ActivityFeed = observer(function ActivityFeed(props: ActivityFeedProps) {
  const { classInfo, store, user, isTeacher, pageSize = 10, scrollContainer, onAttachmentPreview } = props
  const classId = classInfo?.classId
  // Runs once per mount, so the draft doesn't follow a later change of user or class. Without a
  // class the key ends in "undefined", which is then the feed of all classes.
  const [draft] = useState(() => draftOf(`${user?.userId} ${classId}`))
  const addressees = useLoaded(classId ?? '', () => ActivityFeedController.findRecipients(classId))
  const members = addressees.value
  const loadMore = () => store.getFeed({ pageSize })

  const feed = usePlaceInFeed(store, () => {
    // What the store still holds for this user and class is used without a new request.
    const left = store.resume(user?.userId, classId)
    if (left) return left
    // Must come before loadMore: getFeed is given only the page size, so the store has to know by
    // then whose feed it is.
    store.open(user?.userId, classId)
    loadMore()
    return undefined
  })
  // What followNews returns is the effect's cleanup. The store's refresh is handed over without
  // its object, so it has to work when called on its own.
  useEffect(() => followNews('feed', store.refresh), [store])
  useLayoutEffect(() => {
    // In a class a teacher writes to the class itself by default, a student to all the members
    // found. With classId "c1" and members c1 and p2, that is [c1] for the teacher and [c1, p2]
    // for the student. Without a class nobody is preset.
    const ofClass = members?.filter(({ id }) => classId && (id === classId || !isTeacher))
    draft.set({ defaultRecipients: ofClass ?? [] })
    // Waits for the members: while they are undefined, nobody can be told to have left.
    if (members) draft.keepRecipientsAmong(members)
  }, [draft, members, classId, isTeacher])

  const { searchedFor, feedList, hasMore, failure } = store
  // No posts yet is not the same as empty: as long as hasMore is set, a page may still bring some.
  const isEmpty = feedList.length === 0 && !hasMore
  const handlePost = async (post: NewPost) => {
    try {
      await store.createPost(post)
    } catch (refusal) {
      // One of its recipients may have left since the page was opened.
      if (hasError(refusal, MESSAGE_KEYS.accessDenied)) addressees.reload()
      // Thrown on after the reload, so that the caller doesn't take the post for sent.
      throw refusal
    }
  }
  // If both the recipients and the posts have failed, only the list shows its failure, and its
  // button leads here. One press then asks for both again; if only the recipients failed, the
  // posts are left alone.
  const handleRetry = () => {
    addressees.reload()
    if (failure) loadMore()
  }
  return (
    <div ref={feed} className="ov-feed ov-stack">
      <div className="ov-card ov-post ov-stack">
        <ActivityFeedPostInput draft={draft} members={members} isTeacher={isTeacher} onPostClick={handlePost} />
      </div>
      {addressees.hasFailed && !failure && <ListFailure failure={addressees.failure} onRetry={handleRetry} />}
      {(!isEmpty || searchedFor) && (
        <ActivityFeedPostSearch {...{ members, isTeacher, searchedFor }} onPostSearch={store.searchPost} />
      )}
      {searchedFor && (
        <p className="ov-muted">
          {lang.feedPost.ActivityFeedEmptySearchPost.searchResultsFor}
          <b>{formatData(searchedFor).displayName}</b>
        </p>
      )}
      <ActivityFeedPostsList
        {...{ store, user, isTeacher, scrollContainer, onAttachmentPreview }}
        onLoadMore={addressees.hasFailed && failure ? handleRetry : loadMore}
      />
      {isEmpty && searchedFor && <ActivityFeedEmptySearch />}
      {isEmpty && !searchedFor && (
        <ActivityFeedEmptyStatePost
          isTeacher={isTeacher}
          isEmptyClasses={members?.length === 0}
          withoutSignIn={members?.find(({ id }) => id === classId)?.withoutSignIn}
          tenantUrl={schoolForStudents().studentUrl + STUDENT_ENTRANCE.path}
          classCode={classId ? '' : ClassSessionStore.sessionState.sessionCode}
        />
      )}
    </div>
  )
})
