import { BoardEventBus } from '../events/buses.ts'
import { createTouchEvent } from './createTouchEvent.ts'
import { followWindow, readPageSize, windowPlace } from './followWindow.ts'
import { RelayConnection } from './RelayConnection.ts'
import { type BoardEvent, readBoardEvent } from './readBoardEvent.ts'
import { type Contact, type ContactPoint, createContact, stepContact } from './stepContact.ts'

/** The topic of handsets' answers on `BoardEventBus`, and of students' names while handsets are being named. */
export const HANDSET_RESPONSE = 'roskelq:response'

export interface HandsetResponse {
  /** The handset's device id. */
  uid: string
  data: string
}

const DEVICES_PATIENCE = 3000

const relay = new RelayConnection({
  onUp() {
    if (!isFollowing) followWindow(sendGeometry)
    isFollowing = true
    relay.send('board,touchAndPenCount')
    sendGeometry()
  },
  onDown: liftContacts,
  onMessage(text) {
    const event = readBoardEvent(text)
    if (event) handleEvent(event)
  },
})

const contacts = new Map<number, Contact>()
let isFollowing = false
let isNaming = false

/**
 * The interactive board whose driver runs on this computer. Its fingers and pens touch the page, and its handsets ask
 * students.
 */
export const Board = {
  connect: () => void relay.connect(),

  isConnected: () => relay.isUp(),

  /** What students enter on their handsets now are their names. */
  isNaming: () => isNaming,

  /** Each handset is a list of fields that begins with its device id. */
  getDevices(): Promise<string[][]> {
    return new Promise((resolve, reject) => {
      if (!relay.isUp()) throw new Error('The board is not connected.')
      const settle = (devices?: string[][]) => {
        clearTimeout(timer)
        BoardEventBus.unbind('questionDevices', settle)
        if (devices) resolve(devices)
        else reject(new Error('The board does not tell its handsets.'))
      }
      const timer = setTimeout(settle, DEVICES_PATIENCE)
      BoardEventBus.bind('questionDevices', settle)
      ask('devices')
    })
  },

  /** Has the handsets ask for students' names. */
  registerRoskelq: () => ask('register'),
  /** Ends the naming, too. */
  stopQuestion: () => ask('stop'),
  askTrueFalseQuestion: (questionId: string, mode: number) => ask('trueFalse', questionId, mode),
  askYesNoQuestion: (questionId: string, mode: number) => ask('yesNo', questionId, mode),
  askMultipleChoiceQuestion: (questionId: string, optionCount: number, answerCount: number) =>
    ask('multipleChoice', questionId, optionCount, answerCount),
  askTextQuestion: (questionId: string) => ask('text', questionId),
  askNumericQuestion: (questionId: string) => ask('numeric', questionId),
  askLikertQuestion: (questionId: string, pointCount: number) => ask('likert', questionId, pointCount),
}

function handleEvent({ kind, source, fields }: BoardEvent): void {
  switch (kind) {
    case 'pen':
    case 'touch': {
      const point = readPoint(source, fields, kind)
      // The hand that writes may rest on the board.
      if (point) moveContact(point, kind === 'pen')
      break
    }
    case 'questionResponse': {
      // An answer may hold commas itself.
      const response: HandsetResponse = { uid: source, data: fields.join(',') }
      BoardEventBus.trigger(HANDSET_RESPONSE, response)
      break
    }
    case 'questionDevices': {
      const devices = fields.filter(Boolean).map((device) => device.split(';'))
      BoardEventBus.trigger(kind, devices)
      break
    }
    case 'keepAlive5':
      break
    default:
      BoardEventBus.trigger(kind, { source, fields })
  }
}

function ask(...command: (string | number)[]): void {
  if (command[0] !== 'devices') isNaming = command[0] === 'register'
  relay.send(['question', ...command].join(','))
}

function sendGeometry(): void {
  const { width, height } = readPageSize()
  const command = (...values: (string | number)[]) =>
    relay.send(values.map((value) => (typeof value === 'number' ? Math.round(value) : value)).join(','))
  command('screen', 'size', window.screen.width, window.screen.height)
  command('window', 'position', windowPlace.left, windowPlace.top, width, height)
}

/**
 * The fields of a contact: its place in the page, 1 while it is down, the number of contacts on the board, and from
 * boards that measure them its two radii.
 */
function readPoint(source: string, fields: string[], kind: 'pen' | 'touch'): ContactPoint | undefined {
  const [id = Number.NaN, x = Number.NaN, y = Number.NaN, pressed, totalTouches = 1] = [source, ...fields].map(Number)
  if (![id, x, y].every(Number.isFinite)) return undefined
  const kinds = { isPenEvent: kind === 'pen', isTouchEvent: kind === 'touch' }
  const [radiusX, radiusY] = [fields[4], fields[5]].map((radius) => Math.max(0, Number(radius)) || 0)
  return { id, x, y, radiusX, radiusY, pressed: pressed === 1, ...kinds, totalTouches, time: Date.now() }
}

function moveContact(point: ContactPoint, clicksAmongOthers: boolean): void {
  const contact = contacts.get(point.id) ?? createContact(point.id)
  contacts.set(point.id, contact)
  const type = stepContact(contact, point, findElement, clicksAmongOthers)
  if (type) contact.target?.dispatchEvent(createTouchEvent(type, contact, [...contacts.values()], windowPlace))
}

/** The relay tells all pages of a contact, also those behind the one that it touches. */
function findElement(x: number, y: number): Element | null {
  return document.hidden ? null : document.elementFromPoint(x, y)
}

/** Without the relay nobody would tell that they are up. */
function liftContacts(): void {
  for (const contact of contacts.values()) {
    const { identifier: id, pressed, lastX: x, lastY: y } = contact
    if (pressed) moveContact({ ...contact, id, x, y, pressed: false, totalTouches: 0, time: Date.now() }, false)
  }
}
