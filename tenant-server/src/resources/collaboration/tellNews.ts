import { type News, newsAddress } from '../../../contract/news.ts'
import type { Bus } from '../../bus/Bus.ts'

/** Tells the open pages of these users that there is something new to fetch. */
export function tellNews(bus: Bus, userIds: Iterable<string>, news: News): void {
  for (const userId of new Set(userIds)) bus.publish(newsAddress(userId), news)
}
