/** In the order in which they are looked for in an event's second field. */
const KINDS = [
  'pen',
  'touch',
  'board',
  'questionSession',
  'questionResponse',
  'questionDevices',
  'keepAlive5',
  'information',
] as const

export type BoardEventKind = (typeof KINDS)[number]

export interface BoardEvent {
  kind: BoardEventKind
  /** The contact or device. */
  source: string
  fields: string[]
}

/** Reads one comma-separated message of the relay; nothing when it is of no known kind. */
export function readBoardEvent(text: string): BoardEvent | undefined {
  const [source = '', name = '', ...fields] = text.split(',')
  const kind = KINDS.find((known) => name.includes(known))
  return kind && { kind, source, fields }
}
