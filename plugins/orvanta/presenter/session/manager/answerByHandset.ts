import { Board, type HandsetResponse } from '#foundation/board/Board.ts'
import { type HandsetPoll, HandsetPollBridge } from '#foundation/board/HandsetPollBridge.ts'
import { activityServices } from '../activityServices.ts'
import { ConnectedUserStore, toHandsetUser } from '../ConnectedUserStore.ts'
import { ClassSessionMessageFactory } from '../messages/ClassSessionMessageFactory.ts'
import type { PresenterSessionManager } from './PresenterSessionManager.ts'

/** Passes what a student has entered on a handset into the running poll: an answer, or the student's name. */
export async function answerByHandset(manager: PresenterSessionManager, entered: HandsetResponse): Promise<void> {
  const isName = Board.isNaming()
  const poll = (await activityServices.polls()).getActivePoll()
  // Where the poll doesn't ask for names, the view that does takes them.
  if (!poll || (isName && !poll.registerRoskelq)) return
  if (poll.registerRoskelq) {
    await ConnectedUserStore.addUser(toHandsetUser(entered))
    await manager.refreshConnectedStudents()
    return
  }
  // A running poll has all that handsets need.
  const { from, data } = HandsetPollBridge.mapToPollResponse(entered.data, poll as HandsetPoll, entered.uid)
  const [named] = ConnectedUserStore.getUser(from)
  const message = await ClassSessionMessageFactory.questionResponse(
    { data: { ...data, userName: named?.userName } },
    from,
  )
  await manager.transmitters.server?.transmit(message, false)
}
