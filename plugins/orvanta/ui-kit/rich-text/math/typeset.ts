import 'katex/dist/katex.min.css'
import katex from 'katex'

/** Sizes in a formula are capped, in em: a text can't cover the page around it. */
const MAX_SIZE = 20

/** The markup of a formula; nothing if the LaTeX can't be read. Commands that link, load or style are not obeyed. */
export function typeset(latex: string, isBlock = false): string | undefined {
  try {
    return katex.renderToString(latex, { displayMode: isBlock, trust: false, strict: false, maxSize: MAX_SIZE })
  } catch {
    return undefined
  }
}
