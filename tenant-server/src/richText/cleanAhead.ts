import { refusal } from '../http/refusal.ts'
import { inWorker } from '../work/inWorker.ts'
import { cleanedAhead } from './cleanRichText.ts'

/** Characters. Cleaning more than the first holds a thread too long for others, and no lesson has as many as the second. */
const TOTAL = { here: 30_000, most: 4_000_000 }

/** Has another thread clean long texts, so that `use`, which stores them in one go, finds them cleaned. */
export function cleanAhead<Result>(
  texts: readonly string[],
  use: () => Result | Promise<Result>,
): Result | Promise<Result> {
  const total = texts.reduce((sum, text) => sum + text.length, 0)
  if (total > TOTAL.most) throw refusal(400, 'error.request.too.large')
  return total <= TOTAL.here ? use() : cleanElsewhere(texts, use)
}

async function cleanElsewhere<Result>(texts: readonly string[], use: () => Result | Promise<Result>): Promise<Result> {
  const unclean = [...new Set(texts)].filter((text) => !cleanedAhead.has(text))
  const clean = await inWorker('cleanRichTexts', unclean)
  // What is clean stays as it is.
  const added = [
    ...unclean.map((text, index) => [text, clean[index]!] as const),
    ...clean.map((text) => [text, text] as const),
  ]
  for (const [text, cleaned] of added) cleanedAhead.set(text, cleaned)
  try {
    return await use()
  } finally {
    for (const [text] of added) cleanedAhead.delete(text)
  }
}
