import { refusal } from '../http/refusal.ts'
import { inWorker } from '../work/inWorker.ts'
import { cleanedAhead } from './cleanRichText.ts'

/** Characters. Cleaning more than the first holds a thread too long for others, and no lesson has as many as the second. */
const TOTAL = { here: 30_000, most: 4_000_000 }
/** A few photos inside texts are longer than a book, and cost little. */
const PICTURE = /data:image\/[\w.+-]+;base64,[\w+/=]*/g

/** Has another thread clean long texts. What is stored by the function that it gives finds them cleaned. */
export async function cleanAhead(texts: readonly string[]): Promise<<Result>(store: () => Result) => Result> {
  const total = countLetters(texts)
  if (total > TOTAL.most && countLetters(texts.map((text) => text.replace(PICTURE, ''))) > TOTAL.most)
    throw refusal(400, 'error.request.too.large')
  if (total <= TOTAL.here) return (store) => store()
  const unclean = [...new Set(texts)]
  const clean = await inWorker('cleanRichTexts', unclean)
  // What is clean stays as it is.
  const known = new Map([
    ...clean.map((text) => [text, text] as const),
    ...unclean.map((text, index) => [text, clean[index]!] as const),
  ])
  return (store) => {
    for (const [text, cleaned] of known) cleanedAhead.set(text, cleaned)
    try {
      return store()
    } finally {
      cleanedAhead.clear()
    }
  }
}

const countLetters = (texts: readonly string[]): number => texts.reduce((sum, text) => sum + text.length, 0)
