import type { Channel } from '#foundation/collab/Channel.ts'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { onReconnect } from '#foundation/collab/onReconnect.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { BANK_MESSAGE, type UserSelection } from '#tenant-server/contract/itemBanks.ts'

export interface Editors {
  /** Tells them of the entry that is chosen now. */
  announce(): void
  leave(): void
}

/** Joins the other editors of a bank. Where there is no connection, the bank is edited all the same. */
export function followEditors(
  bankId: string,
  chosenId: () => string,
  onUserSelection: (held: UserSelection[]) => void,
  onMissed: () => unknown,
): Editors {
  const log = (error: unknown) => void ErrorLog.warn('ItemBankManager -> followEditors', error)
  const join = () =>
    ChannelFactory.joinItemBankChannel(bankId, (body) => {
      if (body?.type === BANK_MESSAGE.USER_SELECTION) onUserSelection(body.data)
    }).catch(log)
  let joined: Promise<Channel | undefined> = join()

  const announce = () => {
    joined = joined.then((channel) => channel ?? join())
    void joined.then((channel) => channel?.send({ type: BANK_MESSAGE.SELECT, data: { itemId: chosenId() } })).catch(log)
  }
  announce()
  const handleReconnect = () => {
    announce()
    onMissed()
  }
  const stopListening = onReconnect(handleReconnect)
  // The same teacher's other window holds no entry against this one.
  const stopFollowing = onPageReturn(onMissed)
  return {
    announce,
    leave() {
      stopListening()
      stopFollowing()
      void joined.then((channel) => channel?.unsubscribe())
    },
  }
}
