import { showSuccess } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import type { ActivityFeedStore } from '../model/ActivityFeedStore.ts'
import type { Attachment, FeedPost } from '../model/feedRecords.ts'

/** Tells the user if the change isn't stored. */
export function attempt(change: Promise<unknown>, failedText = lang.security.errorCodes.default): void {
  change.catch((failure) => showRefusal(failure, failedText))
}

const copying = new Set<string>()

/** A second press while the first is on its way makes no second copy. */
export function addToResources(store: ActivityFeedStore, post: FeedPost, { id, type }: Attachment): void {
  const key = `${post.id} ${id}`
  if (copying.has(key)) return
  copying.add(key)
  const copy = store.addToResources({ baseId: post.id, fileId: id, fileType: type })
  attempt(copy.then(() => showSuccess(lang.feedPost.attachments.added)).finally(() => copying.delete(key)))
}
