import type { News } from '#tenant-server/contract/news.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import type { Channel } from './Channel.ts'
import { ChannelFactory } from './ChannelFactory.ts'
import { onReconnect } from './onReconnect.ts'

/** Milliseconds. What changes more often than that is fetched only so often, as every open page of a class does so. */
const PAUSE = 1000
/** Milliseconds until a page that found no connection when it was opened tries again. */
const JOIN_PAUSE = 10_000

/**
 * Tells a page of everything of one kind that has changed at the school, by its id; after a break of the connection
 * without one, as anything may have. Gives back the function that ends it.
 */
export function followNews(type: News['type'], onNews: (id?: string) => void): () => void {
  const paused = new Map<string | undefined, { timer: ReturnType<typeof setTimeout>; isNew: boolean }>()
  const tell = (id?: string) => {
    const pause = paused.get(id)
    if (pause) {
      pause.isNew = true
      return
    }
    const timer = setTimeout(() => {
      const { isNew } = paused.get(id)!
      paused.delete(id)
      if (isNew) tell(id)
    }, PAUSE)
    paused.set(id, { timer, isNew: false })
    onNews(id)
  }
  const hear = (news: News) => news.type === type && tell(news.id)
  let isOver = false
  const join = async (): Promise<Channel | undefined> => {
    for (let tries = 1; !isOver; tries++) {
      try {
        const channel = await ChannelFactory.joinNewsChannel(hear)
        if (tries > 1 && !isOver) queueMicrotask(() => onNews())
        return channel
      } catch (error) {
        if (tries === 1) ErrorLog.warn('followNews', error)
        await new Promise((resolve) => setTimeout(resolve, JOIN_PAUSE))
      }
    }
    return undefined
  }
  const joined = join()
  const stopListening = onReconnect(() => onNews())
  return () => {
    isOver = true
    stopListening()
    for (const { timer } of paused.values()) clearTimeout(timer)
    void joined.then((channel) => channel?.unsubscribe())
  }
}
