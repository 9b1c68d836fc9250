/*
 * Lists the posts and puts a marker after them while more are to come. When the marker nears the
 * visible area, the next page is asked for. A failure takes the marker's place, so going on is
 * then up to the reader.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent, useRef } from 'react'
import { NEAR_END } from '#ui-kit/elements/lists/nearEnd.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import type { ActivityFeedPostBodyProps } from './ActivityFeedPostBody.tsx'
import { ActivityFeedPostLayout } from './ActivityFeedPostLayout.tsx'

interface ActivityFeedPostsListProps extends Omit<ActivityFeedPostBodyProps, 'post'> {
  scrollContainer?: Element
  onLoadMore: () => unknown
}

/** The store's posts. It asks for more as its end comes near. */
export const ActivityFeedPostsList = observer(function ActivityFeedPostsList({
  scrollContainer,
  onLoadMore,
  ...shared
}: ActivityFeedPostsListProps) {
  const { feedList, hasMore, loading, failure } = shared.store
  const end = useRef<HTMLDivElement>(null)
  // Calls the newest onLoadMore without being a dependency, so a new function from the parent
  // doesn't restart the watch.
  const loadMore = useEffectEvent(onLoadMore)
  // Turns false during a request and true after it. The new watch reports at once whether the
  // marker is in view, so short pages follow each other until the screen is full.
  const isWaiting = hasMore && !loading && !failure
  useEffect(() => {
    if (!isWaiting || !end.current) return
    // An observer's root must contain what it watches; otherwise null takes the viewport.
    const root = scrollContainer?.contains(end.current) ? scrollContainer : null
    const watch = new IntersectionObserver((seen) => seen.some((one) => one.isIntersecting) && loadMore(), {
      root,
      rootMargin: `${NEAR_END}px`,
    })
    watch.observe(end.current)
    return () => watch.disconnect()
  }, [isWaiting, scrollContainer])
  return (
    <>
      {feedList.map((post) => (
        <ActivityFeedPostLayout key={post.id} {...shared} post={post} />
      ))}
      {failure ? (
        <ListFailure failure={failure} onRetry={onLoadMore} />
      ) : (
        hasMore && <div ref={end} className="ov-skeleton ov-feed__more" />
      )}
    </>
  )
})
