/*
 * Builds messages for the signed-in user and tells whether one came from that user. The signature
 * is made once, as the module loads, while token and user are read at each call of `sender`.
 */
import { generateHouseId } from '../users/houseIds.ts'
import { UserContext } from '../users/UserContext.ts'
import { BusMessage, type Signer } from './BusMessage.ts'
import type { CollabEnvelope } from './CollabEnvelope.ts'

const SIGNER: Signer = {
  idField: '_uid',
  signature: generateHouseId(false),
  sender: () => ({ token: UserContext.collaborationToken(), from: UserContext.user() }),
}

/** A message of the features that work together; it knows the signed-in user's own ones. */
export class CollabMessage extends BusMessage {
  /** This page's. */
  static readonly signature = SIGNER.signature

  constructor(...message: [body: CollabEnvelope] | [type: string, envelope: CollabEnvelope]) {
    super(SIGNER, ...message)
  }

  isFromThisUser(): boolean {
    // Without the check for undefined, a page without a session id would match a message without
    // one.
    const own = UserContext.collaborationSessionId()
    return own !== undefined && own === this.getSessionId()
  }

  isFromThisUserOnOtherClient(): boolean {
    const { from } = this.body
    // A sender given as a plain string counts as unknown here. `typeof null` is 'object' too,
    // hence the `?.`.
    const sender = typeof from === 'object' ? from?.id : undefined
    return !this.isFromThisClient() && sender !== undefined && sender === UserContext.userId()
  }
}
