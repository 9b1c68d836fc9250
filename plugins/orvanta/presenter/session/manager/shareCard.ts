import type { Transmittable } from '#foundation/collab/DataTransmitter.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { ClassroomSessionService } from '../ClassroomSessionService.ts'
import { ClassSessionMessageFactory } from '../messages/ClassSessionMessageFactory.ts'

const TRIES = 5
const PAUSE = 3000

type Send = (message: Transmittable) => Promise<void>

export interface Recipients {
  groups: readonly { id: string }[]
  users: readonly { userToken: string }[]
}

/** Sends a card to groups and students, or without any to the whole class: whole, or as its id to be fetched. */
export async function shareCard(card: NewCard, { groups, users }: Recipients, isWhole: boolean): Promise<void> {
  const service = ClassroomSessionService
  const sends: Send[] = [
    ...groups.map(
      ({ id }): Send =>
        (message) =>
          service.sendMessageToGroup(id, message),
    ),
    ...users.map(
      ({ userToken }): Send =>
        (message) =>
          service.sendMessageToUser(userToken, message),
    ),
  ]
  if (sends.length === 0) sends.push((message) => service.sendMessageToLearner(message))
  // Packing a picture takes long, so it is done once. A learner in two groups also knows the card again by its message.
  const shown = ClassSessionMessageFactory.showCard(isWhole ? card : (card.id ?? ''))
  const deliver = async (send: Send) => {
    if (isWhole) await send(await ClassSessionMessageFactory.heavy())
    await send(await shown)
  }
  await Promise.all([shown, ...sends.map((send) => persevere(() => deliver(send)))])
}

async function persevere(work: () => Promise<void>): Promise<void> {
  for (let tries = 1; ; tries++) {
    try {
      return await work()
    } catch (error) {
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
      if (tries === TRIES) throw error
    }
  }
}
