/*
 * Joins the channel of one lesson and turns the bodies that arrive there into a `CollabMessage`,
 * which the base class then handles.
 */
import type { Channel } from '#foundation/collab/Channel.ts'
import { ChannelFactory } from '#foundation/collab/ChannelFactory.ts'
import type { CollabEnvelope } from '#foundation/collab/CollabEnvelope.ts'
import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { DataHandler, type DataHandlerConfig } from '#foundation/collab/DataHandler.ts'

export interface LessonHandlerConfig extends DataHandlerConfig<unknown, CollabMessage | CollabEnvelope> {
  isLocalApp?: boolean
  lessonId?: string
}

/** Hears what the editors of one lesson do. */
export class LessonDataHandler extends DataHandler<unknown, CollabMessage | CollabEnvelope, LessonHandlerConfig> {
  override async joinChannels(): Promise<Channel[]> {
    const { isLocalApp, lessonId } = this.config
    // Comes before the check of the id, so a local app may do without one and joins nothing.
    if (isLocalApp) return []
    if (!lessonId) throw 'unable to join channel without lesson id'
    return [await ChannelFactory.joinLessonChannel(lessonId, (body) => this.handleMessageDidReceive(body))]
  }

  override handleMessageDidReceive(body: CollabEnvelope): void {
    // The base class gets a message, while the channel delivers bare envelopes.
    super.handleMessageDidReceive(new CollabMessage(body))
  }
}
