import { useEffectEvent, useLayoutEffect, useRef } from 'react'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { ActivityFeedStore } from '../model/ActivityFeedStore.ts'

/** Opens a feed, or shows it where it was left, once the user goes back to it. The element is to hold its posts. */
export function usePlaceInFeed(store: ActivityFeedStore, open: () => { postId?: string } | undefined) {
  const element = useRef<HTMLDivElement>(null)
  const begin = useEffectEvent(open)
  useLayoutEffect(() => {
    const feed = element.current!
    const posts = () => [...feed.querySelectorAll('article')]
    const left = begin()
    let postId: string | undefined
    // By the time when the feed goes, its posts stand nowhere any more.
    const noteSight = () => {
      postId = posts().find(isInSight)?.id
    }
    // The page may not have drawn it yet.
    const drawing = new ResizeObserver(() => {
      if (feed.offsetHeight === 0) return
      drawing.disconnect()
      const post = posts().find(({ id }) => id === left?.postId)
      // Near the top it is, and moving it would hide the way into a live class above it.
      if (post && !isInSight(post)) post.scrollIntoView({ block: 'center' })
    })
    if (left) drawing.observe(feed)
    AppRouter.bind('change', noteSight)
    return () => {
      drawing.disconnect()
      AppRouter.unbind('change', noteSight)
      store.leave(postId)
    }
  }, [store])
  return element
}

/** It stands in the middle of the window. */
function isInSight(post: Element): boolean {
  const { top, bottom } = post.getBoundingClientRect()
  return top < innerHeight / 2 && bottom >= innerHeight / 2
}
