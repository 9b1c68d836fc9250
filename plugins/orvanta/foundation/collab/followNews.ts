import type { News } from '#tenant-server/contract/news.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { ChannelFactory } from './ChannelFactory.ts'
import { onReconnect } from './onReconnect.ts'

/**
 * Tells a page of everything of one kind that has changed at the school, by its id; after a break of the connection
 * without one, as anything may have. Gives back the function that ends it.
 */
export function followNews(type: News['type'], onNews: (id?: string) => void): () => void {
  const joined = ChannelFactory.joinNewsChannel((news: News) => news.type === type && onNews(news.id)).catch(
    (error) => {
      // The page then shows what is new when it is opened again.
      ErrorLog.warn('followNews', error)
    },
  )
  const stopListening = onReconnect(() => onNews())
  return () => {
    stopListening()
    void joined.then((channel) => channel?.unsubscribe())
  }
}
