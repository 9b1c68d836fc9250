/*
 * Keeps the one codec through which the page packs and unpacks, and starts a worker when there is
 * none. A worker deals in bytes, so its codec turns them into base64 or text on the way; a host's
 * codec deals in strings and is only wrapped. Callers should ask `getInstance` for each use,
 * because a crash or a switch replaces the codec.
 */
import { LzmaWorker } from './LzmaWorker.ts'
import { bytesToText, pieceToStream, toBase64 } from './pieces.ts'

type Done = (text: string) => void
type Fail = (reason: unknown) => void

/** Packs a text into base64 and back. */
export interface LzmaCodec {
  compress(text: string, level: number, done: Done, fail?: Fail): void
  decompress(piece: string, done: Done, fail?: Fail): void
}

let instance: LzmaCodec | undefined

/** The page's one codec: a background worker of its own, or what the page's host brings. */
export const LzmaWorkerClient = {
  getInstance(): LzmaCodec {
    return instance ?? startWorker()
  },

  useWebWorker: startWorker,

  useCustom(host: LzmaCodec): LzmaCodec {
    instance = {
      compress: (text, level, done, fail) => host.compress(text, level, done, fail),
      // Line breaks are taken out here because the host gets the piece as text, without passing
      // `pieceToStream`.
      decompress: (piece, done, fail) => host.decompress(piece.replace(/[\r\n]+/g, ''), done, fail),
    }
    return instance
  },
}

function startWorker(): LzmaCodec {
  const worker = new LzmaWorker(() => {
    // A worker that was already replaced may still crash; the comparison keeps it from removing
    // its successor.
    if (instance === codec) instance = undefined
  })
  const codec = workerCodec(worker)
  instance = codec
  return codec
}

function workerCodec(worker: LzmaWorker): LzmaCodec {
  return {
    compress: (text, level, done, fail) => worker.Compress(text, level, (bytes) => done(toBase64(bytes)), fail),
    decompress: (piece, done, fail = () => {}) => {
      worker.Decompress(
        pieceToStream(piece),
        (bytes) => {
          // Bytes that are no UTF-8 make `bytesToText` throw inside the message handler. Without
          // the catch the caller would hear nothing and wait forever.
          try {
            done(bytesToText(bytes))
          } catch (error) {
            fail(error)
          }
        },
        fail,
      )
    },
  }
}
