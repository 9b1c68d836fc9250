import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { isConnectionFailure } from '#presenter/session/sessionFailures.ts'
import { POLL_REFUSALS, type ResponseReceipt } from '#tenant-server/contract/polls.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'
import { isBegun } from '../assessment/Drafts.ts'
import type { LearnerChannelService, LearnerResponse } from '../session/LearnerChannelService.ts'
import type { Version } from './addVersion.ts'

/** How long the school may be silent before an answer goes out again. */
const PATIENCE = 3000

const { RECONNECTED } = ConnectionManager.EVENTS

/** Sends a learner's poll answers in their order, each under one id and until the school has taken or refused it. */
export class PollOutbox {
  /** The page's current one. */
  communicator: LearnerChannelService | undefined
  private turn: Promise<unknown> = Promise.resolve()
  /** The latest answer that the school has taken from here. */
  private latest: string | undefined

  /** Resolves once the fate of all that was sent is known. */
  get settled(): Promise<unknown> {
    return this.turn
  }

  /**
   * An answer that a page before this one has sent keeps its id. The versions are what the learner has written on the way
   * to it: without a network, that may have gone on after the poll's end.
   */
  send({ data }: LearnerResponse, overBus: boolean, versions: readonly Version[] = []): Promise<void> {
    const { id = generateHouseId(), submittedAt = schoolNow() } = data
    const learner = this.communicator?.userToken
    const sent = this.turn.then(() => this.persevere({ ...data, id, submittedAt }, overBus, versions, learner))
    this.turn = sent.catch(() => undefined)
    return sent
  }

  private async persevere(
    { submittedAt, writtenAt = submittedAt, ...data }: LearnerResponse['data'] & { submittedAt: number },
    overBus: boolean,
    versions: readonly Version[],
    learner: string | undefined,
  ): Promise<void> {
    for (;;) {
      const { communicator } = this
      // At a shared tablet the next child may be there by now.
      if (!communicator || communicator.isLeft || communicator.userToken !== learner) throw POLL_REFUSALS.stopped
      const [waited, written] = [submittedAt, writtenAt].map((time) => Math.max(0, schoolNow() - time))
      const response = { data: { ...data, waited, written, basedOn: this.latest } }
      try {
        if (await (overBus && !communicator.isOver ? sendOverBus : sendByRequest)(communicator, response)) break
      } catch (reason) {
        if (reason !== POLL_REFUSALS.stopped) throw reason
        const atEnd = await findAtEnd(communicator, String(data.activityId), versions)
        if (!atEnd) throw reason
        // Over the bus, a late word on the first try could be taken for that on this one.
        const draft = { ...data, ...atEnd, id: data.id, submittedAt, isDraft: true, isOffline: false }
        await this.persevere(draft, false, [], learner)
        // What was submitted is another answer, and that one came too late.
        if (!data.isDraft) throw reason
        return
      }
    }
    this.latest = data.id
  }
}

/** What stood there when the poll ended. Only the school knows when that was. */
async function findAtEnd(
  communicator: LearnerChannelService,
  pollId: string,
  versions: readonly Version[],
): Promise<Version | undefined> {
  while (versions.length > 0) {
    try {
      const end = (await communicator.findPollEnd(pollId)) ?? 0
      const last = versions.findLast(({ writtenAt }) => writtenAt <= end)
      return last && isBegun(last) ? last : undefined
    } catch (reason) {
      if (!isConnectionFailure(reason)) return undefined
      await untilNextTry()
    }
  }
  return undefined
}

/** Each of the two tells whether the answer is stored, and when it can't tell, waits for the next try. */
async function sendOverBus(communicator: LearnerChannelService, response: LearnerResponse): Promise<boolean> {
  const { promise: confirmed, resolve, reject } = withResolvers<boolean>()
  const stopListening = communicator.listen((_, { type, data }) => {
    const receipt: ResponseReceipt | undefined = type === SESSION_MESSAGE_TYPES.POLL_RESPONSE_SAVED ? data : undefined
    if (!receipt || receipt.id !== response.data.id) return
    if (receipt.refusal) reject(receipt.refusal)
    else resolve(true)
  })
  // A message that doesn't get out is never confirmed, and so is sent again.
  if (!ConnectionManager.isLost) communicator.sendPollResponse(response, true).catch(() => undefined)
  return untilNextTry(confirmed, communicator.ended).finally(stopListening)
}

async function sendByRequest(communicator: LearnerChannelService, response: LearnerResponse): Promise<boolean> {
  try {
    await communicator.sendPollResponse(response, false)
    return true
  } catch (reason) {
    // What stands in front of a server that is down answers with a page, which is no JSON.
    if (isConnectionFailure(reason) || reason instanceof SyntaxError) return untilNextTry()
    throw reason
  }
}

/** False after a while or a reconnection, unless something else settles first. */
function untilNextTry(...others: Promise<boolean>[]): Promise<boolean> {
  const { promise: due, resolve } = withResolvers<boolean>()
  const wake = () => resolve(false)
  const timer = setTimeout(wake, PATIENCE)
  ConnectionManager.addListener(RECONNECTED, wake)
  return Promise.race([due, ...others]).finally(() => {
    clearTimeout(timer)
    ConnectionManager.removeListener(RECONNECTED, wake)
  })
}
