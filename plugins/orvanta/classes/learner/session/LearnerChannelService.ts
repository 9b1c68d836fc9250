// Comes with the learner's page: asked for later, it would wait behind the cards and pictures that are fetched ahead.
import '#foundation/collab/sockets.ts'
import { observable, runInAction } from 'mobx'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import type { DataTransmitter, Transmittable } from '#foundation/collab/DataTransmitter.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ClassSessionMessageFactory, type Device } from '#presenter/session/messages/ClassSessionMessageFactory.ts'
import type { SessionMessage } from '#presenter/session/messages/SessionMessage.ts'
import { SessionChannels } from '#presenter/session/SessionChannels.ts'

const JOIN_PAUSE = 2000

export type LearnerChannelKey = 'learner' | 'learnerGroups' | 'session' | 'userSession'
export type LearnerMessageHandler = (channel: LearnerChannelKey, message: SessionMessage) => unknown

export interface LearnerChannelParams {
  sessionToken: string
  userToken: string
  userGroups?: readonly string[]
  handlers?: { onMessageDidReceive?: LearnerMessageHandler }
}

export interface LearnerResponse {
  data: Record<string, unknown>
}

/** The learner's end of a session on the event bus. */
export class LearnerChannelService {
  private readonly userToken: string
  private isClosed = false
  private readonly channels: SessionChannels<string>
  private readonly listeners = new Set<LearnerMessageHandler>()
  private readonly retrying = observable.box(false)
  private readonly joined = withResolvers<void>()
  private retry: ReturnType<typeof setTimeout> | undefined

  constructor({ sessionToken, userToken, userGroups = [], handlers }: LearnerChannelParams) {
    this.userToken = userToken
    if (handlers?.onMessageDidReceive) this.listeners.add(handlers.onMessageDidReceive)
    const hear = (key: LearnerChannelKey) => (message: SessionMessage) => {
      for (const listener of [...this.listeners]) listener(key, message)
    }
    const groups = userGroups.map((id) => [
      `group.${id}`,
      () => ChannelFactory.joinGroupChannel(sessionToken, id, userToken, hear('learnerGroups')),
    ])
    this.channels = new SessionChannels({
      learner: () => ChannelFactory.joinLearnerChannel(sessionToken, userToken, hear('learner')),
      ...Object.fromEntries(groups),
      presenter: () => ChannelFactory.joinPresenterChannel(sessionToken, userToken),
      session: () => ChannelFactory.joinSessionChannel(sessionToken, userToken, hear('session')),
      userSession: () => ChannelFactory.joinUserSessionChannel(sessionToken, userToken, hear('userSession')),
    })
    void this.open()
  }

  /** Resolves once all channels are joined, however many tries that takes. */
  get ready(): Promise<void> {
    return this.joined.promise
  }

  /** A channel couldn't be joined yet. Screens that read this are drawn anew when it changes. */
  get isRetrying(): boolean {
    return this.retrying.get()
  }

  /** For views that wait for a message of their own. The answer stops it. */
  listen(listener: LearnerMessageHandler): () => void {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  deviceJoin(device: Device): void {
    this.hand(ClassSessionMessageFactory.deviceJoin(device), true).catch(() => undefined)
  }

  getScriboraqQuestion(questionNumber: number, sender = this.userToken): void {
    const message = ClassSessionMessageFactory.getScriboraqQuestion(questionNumber, sender)
    this.hand(message, true).catch(() => undefined)
  }

  sendScriboraqAssessmentResponse(response: LearnerResponse, sender = this.userToken): Promise<void> {
    return this.hand(ClassSessionMessageFactory.questionResponse(response, sender), false)
  }

  closeChannels(): void {
    this.isClosed = true
    clearTimeout(this.retry)
    this.listeners.clear()
    this.channels.close()
  }

  private async open(): Promise<void> {
    let hasFailed = false
    try {
      await this.channels.open()
      // Only now is it certain that nothing that is said from here on is missed.
      await ConnectionManager.confirm()
    } catch {
      hasFailed = true
    }
    if (this.isClosed) return
    runInAction(() => this.retrying.set(hasFailed))
    if (hasFailed) this.retry = setTimeout(() => this.open(), JOIN_PAUSE)
    else this.joined.resolve()
  }

  /** Resolves once the message is on its way, or waits in line for its channel. */
  private async hand(message: Promise<Transmittable>, publish: boolean): Promise<void> {
    const transmitter: DataTransmitter | undefined = this.channels.transmitters.presenter
    const ready = await message
    // A transmitter's own queue would publish what is meant for one receiver.
    void this.ready.then(() => transmitter?.transmit(ready, publish)).catch(() => undefined)
  }
}
