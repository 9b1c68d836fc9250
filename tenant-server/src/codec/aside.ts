import { inWorker } from '../work/inWorker.ts'
import { packText } from './packText.ts'
import { unpackRecord } from './unpackText.ts'

/** Characters. Packing or unpacking more, such as a card that holds a photo, would keep the server from everybody. */
const MOST_HERE = { plain: 100_000, packed: 250_000 }

/** Whether these packed pieces are for another thread. */
export function areHeavy(pieces: readonly string[]): boolean {
  return pieces.reduce((sum, piece) => sum + String(piece).length, 0) > MOST_HERE.packed
}

/** `packText`, in another thread when the text is long. */
export async function packAside(text: string): Promise<string[]> {
  return text.length > MOST_HERE.plain ? inWorker('packText', text) : packText(text)
}

/** `unpackRecord`, in another thread when there is much to unpack. */
export async function unpackAside(pieces: readonly string[], limit?: number): Promise<unknown> {
  return areHeavy(pieces) ? inWorker('unpackRecord', pieces, limit) : unpackRecord(pieces, limit)
}
