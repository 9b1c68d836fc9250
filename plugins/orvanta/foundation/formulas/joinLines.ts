/** A whole equation, as its ends show: a PDF file also breaks a line behind x =, or before a plus. */
const EQUATION = /^[\p{L}\p{N}([|√\\][^=]*=.*[\p{L}\p{N})\]}|%°!'′]$/u

/** One line of a pasted text. Between two equations below each other belongs a semicolon. */
export const joinLines = (text: string): string =>
  text
    .split(/\s*[\r\n]+\s*/)
    .map((line, at, lines) => (at === 0 ? '' : [lines[at - 1]!, line].every(isEquation) ? '; ' : ' ') + line)
    .join('')

const isEquation = (line: string) => EQUATION.test(line)
