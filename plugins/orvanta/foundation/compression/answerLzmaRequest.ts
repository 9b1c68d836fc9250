/*
 * Turns a request to pack or unpack bytes into a reply, with failures as text in `Error`, so that
 * nothing is thrown to the caller and the same code runs inside a worker or without one.
 */
import { packStream, unpackStream } from './lzmaStream.ts'

export interface LzmaRequest {
  Type: string
  PacketID?: number
  Data?: unknown
  /** Only to compress: 1 (fast) to 9 (small). */
  Level?: number
}

export interface LzmaReply {
  PacketID?: number
  Result?: Uint8Array
  Error?: string
}

/** What the background worker answers to one request. */
export function answerLzmaRequest(request: LzmaRequest): LzmaReply {
  // The number goes back unchanged, as `LzmaWorker` finds the waiting caller by it; a request
  // without one gets a reply without one.
  const number = request.PacketID === undefined ? {} : { PacketID: request.PacketID }
  try {
    return { ...number, Result: work(request) }
  } catch (error) {
    return { ...number, Error: error instanceof Error ? error.message : String(error) }
  }
}

function work({ Type, Data, Level }: LzmaRequest): Uint8Array {
  if (!Data) throw new Error('No input data.')
  // This comes before the check of the data's kind, so other types get an empty result whatever
  // they carry.
  if (Type !== 'compress' && Type !== 'decompress') return new Uint8Array()
  if (!(Data instanceof Uint8Array)) throw new Error('Input data is not Uint8Array.')
  return Type === 'compress' ? packStream(Data, Level) : unpackStream(Data)
}
