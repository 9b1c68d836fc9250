import type { Channel } from '#foundation/collab/Channel.ts'
import { DataTransmitter } from '#foundation/collab/DataTransmitter.ts'

/** A page's channels in one session, with a sender for each role. Senders keep what comes before their channel. */
export class SessionChannels<Role extends string> {
  readonly transmitters: Record<Role, DataTransmitter>
  private readonly joins: Record<Role, () => Promise<Channel>>
  private isClosed = false

  constructor(joins: Record<Role, () => Promise<Channel>>) {
    this.joins = joins
    const senders = Object.keys(joins).map((role) => [role, new DataTransmitter()])
    this.transmitters = Object.fromEntries(senders)
  }

  /** Joins those that aren't joined yet, so it can be called again after a failure. */
  async open(): Promise<void> {
    const missing = (Object.keys(this.joins) as Role[]).filter((role) => !this.transmitters[role].channel)
    const outcomes = await Promise.allSettled(missing.map((role) => this.join(role)))
    const failure = outcomes.find((outcome) => outcome.status === 'rejected')
    if (failure) throw failure.reason
  }

  close(): void {
    this.isClosed = true
    for (const transmitter of Object.values<DataTransmitter>(this.transmitters)) transmitter.destroy()
  }

  private async join(role: Role): Promise<void> {
    const channel = await this.joins[role]()
    if (this.isClosed) channel.unsubscribe()
    else this.transmitters[role].channel = channel
  }
}
