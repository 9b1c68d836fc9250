import { copyFile, readFile, writeFile } from 'node:fs/promises'
import { decodeCsv } from '../../csv/decodeCsv.ts'
import { delimiterOf } from '../../csv/delimiterOf.ts'

/** Copies a text as UTF-8, read as the imports read it, and tells what parts its fields if it is a table. For a worker thread. */
export async function copyPlainText(from: string, to: string, language?: string): Promise<string> {
  const text = decodeCsv({ bytes: await readFile(from), language })
  // What reads well in no way is shown as it is.
  if (text === undefined) await copyFile(from, to)
  else await writeFile(to, text)
  return delimiterOf(text ?? '')
}
