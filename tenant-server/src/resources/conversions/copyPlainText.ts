import { copyFile, readFile, writeFile } from 'node:fs/promises'
import { decodeCsv, tellingLines } from '../../csv/decodeCsv.ts'
import { delimiterOf } from '../../csv/delimiterOf.ts'
import { guessScript } from '../../csv/guessScript.ts'

/** Copies a text as UTF-8, read as the imports read it, and tells what parts its fields if it is a table. For a worker thread. */
export async function copyPlainText(from: string, to: string, language?: string): Promise<string> {
  const bytes = await readFile(from)
  const text = decodeCsv({ bytes, language }) ?? decodeForeign(bytes)
  // What reads well in no way is shown as it is.
  if (text === undefined) await copyFile(from, to)
  else await writeFile(to, text)
  return delimiterOf(text ?? '')
}

/** An import refuses what may be misread. To be looked at, the likeliest reading is better than none. */
function decodeForeign(bytes: Buffer): string | undefined {
  const encoding = guessScript(tellingLines(bytes))
  return encoding && new TextDecoder(encoding).decode(bytes)
}
