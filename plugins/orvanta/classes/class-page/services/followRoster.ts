import type { Channel } from '#foundation/collab/Channel.ts'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** Calls back whenever the list of a class may have changed, until the function that it gives back is called. */
export function followRoster(classId: string, onChange: () => void): () => void {
  const { RECONNECTED } = ConnectionManager.EVENTS
  const joined: Promise<Channel | undefined> = ChannelFactory.joinChannel(`class.${classId}`, onChange).catch(
    (error) => {
      ErrorLog.warn('followRoster', error)
      return undefined
    },
  )
  ConnectionManager.addListener(RECONNECTED, onChange)
  return () => {
    ConnectionManager.removeListener(RECONNECTED, onChange)
    void joined.then((channel) => channel?.unsubscribe())
  }
}
