// Kept for its names: nothing in the product uses this file.

import { generateHouseId } from '../users/houseIds.ts'
import { UserStore } from '../users/UserStore.ts'
import { BusMessage, type Signer } from './BusMessage.ts'
import type { CollabEnvelope } from './CollabEnvelope.ts'

const SIGNER: Signer = {
  idField: 'uid',
  signature: generateHouseId(false),
  sender: () => ({ token: UserStore.user?.collaborationToken, from: UserStore.userId() || undefined }),
}

/** A message of the channel layer itself. */
export class Message extends BusMessage {
  constructor(...message: [body: CollabEnvelope] | [type: string, envelope: CollabEnvelope]) {
    super(SIGNER, ...message)
  }
}
