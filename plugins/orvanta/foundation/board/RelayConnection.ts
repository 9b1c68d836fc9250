import { EventBus } from '../collab/EventBus.ts'

const RELAY = 'localhost:9082'
const PROTOCOL = 'relay-protocol'
const COMMAND_ADDRESS = 'brannsystem.api'
const EVENT_ADDRESS = 'brannsystem.event'
const RECONNECTION_DELAY = 1000

type Send = (command: string) => void

interface Events {
  onUp(): void
  onDown(): void
  onMessage(text: string): void
}

/** Opens a line to the relay. Fulfils when the line has ended, with whether it had ever been open. */
type OpenLine = (onOpen: (send: Send) => void, onMessage: (text: string) => void) => Promise<boolean>

/** The connection to the board's driver on this computer, which may be missing, start late or restart. */
export class RelayConnection {
  private readonly events: Events
  private sendCommand: Send | undefined
  private isConnecting = false

  constructor(events: Events) {
    this.events = events
  }

  isUp(): boolean {
    return this.sendCommand !== undefined
  }

  /** Commands to a board that isn't there are dropped. */
  send(command: string): void {
    this.sendCommand?.(command)
  }

  /** Tries each way once. A line that had been open is opened again until the relay answers. */
  async connect(): Promise<void> {
    if (this.isConnecting) return
    this.isConnecting = true
    for (const openLine of [openSocket(), openSocket(PROTOCOL), openEventBus]) {
      if (!(await this.use(openLine))) continue
      const reopenLine = openLine === openEventBus ? openEventBus : openSocket(PROTOCOL)
      for (;;) {
        await new Promise((resolve) => setTimeout(resolve, RECONNECTION_DELAY))
        await this.use(reopenLine)
      }
    }
    this.isConnecting = false
  }

  private async use(openLine: OpenLine): Promise<boolean> {
    const handleOpen = (send: Send) => {
      this.sendCommand = send
      this.events.onUp()
    }
    const hadOpened = await openLine(handleOpen, this.events.onMessage)
    this.sendCommand = undefined
    if (hadOpened) this.events.onDown()
    return hadOpened
  }
}

function openSocket(protocol?: string): OpenLine {
  return (onOpen, onMessage) =>
    new Promise((resolve) => {
      let hasOpened = false
      const socket = new WebSocket(`wss://${RELAY}`, protocol)
      socket.onopen = () => {
        hasOpened = true
        onOpen((command) => socket.send(JSON.stringify({ address: COMMAND_ADDRESS, body: command })))
      }
      socket.onmessage = ({ data }) => onMessage(String(data))
      socket.onclose = () => resolve(hasOpened)
    })
}

/** For relays that speak to the event-bus client only. */
const openEventBus: OpenLine = (onOpen, onMessage) =>
  new Promise((resolve) => {
    let hasOpened = false
    const bus = new EventBus(`https://${RELAY}/eventbus`)
    bus.onopen = () => {
      hasOpened = true
      bus.registerHandler(EVENT_ADDRESS, (text) => onMessage(String(text)))
      onOpen((command) => bus.send(COMMAND_ADDRESS, command))
    }
    bus.onclose = () => resolve(hasOpened)
  })
