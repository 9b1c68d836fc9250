import type { Channel } from '#foundation/collab/Channel.ts'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import type { Transmittable } from '#foundation/collab/DataTransmitter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { type ConnectedUser, type JoinResult, SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'
import { CLASS_SESSION_CONSTANTS } from './CLASS_SESSION_CONSTANTS.ts'
import { ClassSessionController, type Sparing } from './ClassSessionController.ts'

const { LEARNER, PRESENTER } = CLASS_SESSION_CONSTANTS.CLIENT_TYPE

type Place = Pick<JoinResult, 'sessionToken' | 'userToken'>

/** The session in which this page presents, for everybody on the page who reads it or sends into it. */
class PresentedSession {
  /** Whoever has joined last on this page sets it. */
  place: Place | undefined

  readonly getUserSessionData = () => ClassSessionController.getSession()
  readonly getUserSessionStatus = (userToken: string) => ClassSessionController.getUserSessionStatus(userToken)

  async joinSession(userName: string, sessionCode: string, mode: string, deviceName: string, deviceType: string) {
    const joined = await ClassSessionController.joinSession({ userName, sessionCode, mode, deviceName, deviceType })
    this.place = joined
    return joined
  }

  async startSession(sessionCode: string, options?: Sparing) {
    return ClassSessionController.startSession(await ClassSessionController.getCollabServerURL(), sessionCode, options)
  }

  async stop(sessionToken: string): Promise<void> {
    await ClassSessionController.stopSession(sessionToken)
    this.forget(sessionToken)
  }

  /** That session has ended. */
  forget(sessionToken: string | undefined): void {
    if (this.place?.sessionToken === sessionToken) this.place = undefined
  }

  async getSection() {
    return ClassSessionController.getSection((await this.findPlace()).sessionToken)
  }

  /** Those whose answers can be waited for. */
  async getLearners(): Promise<ConnectedUser[]> {
    const users = await ClassSessionController.getConnectedUsers((await this.findPlace()).sessionToken)
    return users.filter(({ mode, isAway }) => mode === LEARNER && !isAway)
  }

  sendMessageToSession(message: Transmittable): Promise<void> {
    return this.send(message, (session, user) => ChannelFactory.joinSessionChannel(session, user))
  }

  sendMessageToLearner(message: Transmittable): Promise<void> {
    return this.send(message, (session, user) => ChannelFactory.joinLearnerChannel(session, user))
  }

  sendMessageToGroup(groupId: string, message: Transmittable): Promise<void> {
    return this.send(message, (session, user) => ChannelFactory.joinGroupChannel(session, groupId, user))
  }

  sendMessageToUser(userToken: string, message: Transmittable): Promise<void> {
    return this.send(message, (session, user) =>
      ChannelFactory.joinChannel(`${session}.user.${userToken}`, undefined, user),
    )
  }

  sendMessageToServer(message: Transmittable): Promise<void> {
    return this.send(message, (session, user) => ChannelFactory.joinServerChannel(session, user), false)
  }

  /** Resolves when the server has the message: a socket that leads nowhere takes anything without a word. */
  private async send(
    message: Transmittable,
    open: (sessionToken: string, userToken: string) => Promise<Channel>,
    publish = true,
  ): Promise<void> {
    const { sessionToken, userToken } = await this.findPlace()
    const channel = await open(sessionToken, userToken)
    try {
      // The server's own word comes sooner than the channel's, and tells more.
      const sent = channel.send(message.getBody(), publish)
      const confirmed = ConnectionManager.confirm()
      await Promise.race([confirmed, sent.then(() => confirmed)])
    } finally {
      channel.unsubscribe()
    }
  }

  /** A page that hasn't joined the teacher's running session does so now. */
  private async findPlace(): Promise<Place> {
    if (this.place) return this.place
    const { sessionCode, sessionToken } = await this.getUserSessionData()
    if (!sessionCode || !sessionToken) throw SESSION_REFUSALS.notActive
    return this.joinSession('SessionJoin', sessionCode, PRESENTER, `${UserStore.userId()}_SessionJoin`, PRESENTER)
  }
}

export const ClassroomSessionService = new PresentedSession()
