/*
 * Sets out two parts of the feed for the gallery, filled with sample records. Both entries share
 * the members and the store made here, and that store has not been opened for a user or a class.
 */
import { useState } from 'react'
import type { Gallery } from '#ui-kit/gallery/gallery.ts'
import { ActivityFeedPostInputSelector } from './editor/ActivityFeedPostInputSelector.tsx'
import { FeedStore } from './model/ActivityFeedStore.ts'
import { type FeedMember, FeedMemberListSchema } from './model/feedRecords.ts'
import { MockDataActivityFeedPost, MockMemberList } from './model/sampleFeed.ts'
import { ActivityFeedPostLayout } from './posts/ActivityFeedPostLayout.tsx'

const store = new FeedStore()
const members = FeedMemberListSchema(MockMemberList).data

const gallery: Gallery = {
  ActivityFeedPostLayout: ({ log }) => (
    <ActivityFeedPostLayout
      isTeacher
      store={store}
      post={MockDataActivityFeedPost}
      onAttachmentPreview={log('onAttachmentPreview')}
    />
  ),
  // A component of its own, since it holds state: the selector gets its recipients from outside
  // and shows a new choice only once `onChange` has put it back in.
  ActivityFeedPostInputSelector: function Selector() {
    const [recipients, setRecipients] = useState<FeedMember[]>([])
    return (
      <ActivityFeedPostInputSelector isTeacher members={members} recipients={recipients} onChange={setRecipients} />
    )
  },
}

export default gallery
