/*
 * Connects `ActivityFeed` to the shared feed store and the signed-in user, and renders again when
 * the observed user data changes.
 */
import { observer } from 'mobx-react-lite'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { FeedProps } from './FeedProps.ts'
import { ActivityFeedStore } from './model/ActivityFeedStore.ts'
import { ActivityFeed } from './posts/ActivityFeed.tsx'

/** The feed of the signed-in user. */
export const ConnectedActivityFeed = observer(function ConnectedActivityFeed(props: FeedProps) {
  const { user } = UserStore
  // The key joins user and class, so that a change of either mounts a new feed and no component
  // state is carried over.
  return (
    <ActivityFeed
      key={`${user?.userId} ${props.classInfo?.classId}`}
      {...props}
      store={ActivityFeedStore}
      user={user}
      isTeacher={UserStore.isStaff()}
    />
  )
})

export default ConnectedActivityFeed
