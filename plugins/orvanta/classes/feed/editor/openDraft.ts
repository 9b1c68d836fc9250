import { reaction } from 'mobx'
import type { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { type BegunPost, PostDraft } from './PostDraft.ts'

/** The new post of a feed, which waits on the device until it is sent. All tabs write the same one. */
export function openDraft(feed: string, begun: TabDrafts<BegunPost>): PostDraft {
  const draft = new PostDraft(undefined, begun.get(feed))
  reaction(
    () => (draft.hasChanges ? draft.begun : undefined),
    (changed) => (changed ? begun.set(feed, changed) : begun.delete(feed)),
  )
  begun.follow(feed, draft.follow)
  return draft
}
