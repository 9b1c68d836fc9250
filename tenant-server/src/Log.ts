/**
 * What the server has to tell its operator: a path that nobody serves, what the event bus refused, a fault, or by whom
 * somebody's password was tried or changed.
 */
export interface LogLine {
  kind: 'unknown-path' | 'refused' | 'fault' | 'account'
  text: string
}

const KEPT = 1000
const LONGEST_TEXT = 4000
const LONGEST_CAUSE = 300
/** Within this time a line is written once, and of each kind only so many different ones. The others are counted. */
const PERIOD = { time: 60_000, lines: 100 }

/** Writes lines out and remembers the latest ones. Bodies, passwords and tokens have no place here. */
export class Log {
  lines: LogLine[] = []
  private readonly write: (text: string) => void
  private readonly now: () => number
  /** How often each text of this period has come again. */
  private readonly repeats = new Map<LogLine['kind'], Map<string, number>>()
  private periodEnd: NodeJS.Timeout | undefined

  constructor(write: (text: string) => void, now: () => number) {
    this.write = write
    this.now = now
  }

  add({ kind, text: whole }: LogLine): void {
    this.periodEnd ??= setTimeout(() => this.flush(), PERIOD.time).unref()
    const repeats = this.repeats.get(kind) ?? new Map<string, number>()
    this.repeats.set(kind, repeats)
    const text = whole.slice(0, LONGEST_TEXT)
    if (repeats.has(text) || repeats.size >= PERIOD.lines) {
      const counted = repeats.has(text) ? text : 'others like these'
      repeats.set(counted, (repeats.get(counted) ?? 0) + 1)
      return
    }
    repeats.set(text, 0)
    this.lines = [...this.lines.slice(1 - KEPT), { kind, text }]
    this.writeLine(`${kind}: ${text}`)
  }

  /** Why another system hasn't let somebody in, or couldn't be asked. Its words may come from anybody. */
  addSignInFailure(system: string, cause: unknown): void {
    const words = wordsOf(cause)
      .replace(/[\s\p{C}]+/gu, ' ')
      .slice(0, LONGEST_CAUSE)
    this.add({ kind: 'refused', text: `sign-in at ${system}: ${words}` })
  }

  /** Ends the period, and writes what was counted in it. */
  flush(): void {
    clearTimeout(this.periodEnd)
    this.periodEnd = undefined
    for (const [kind, repeats] of this.repeats) {
      for (const [text, count] of repeats)
        if (count) this.writeLine(`${kind}, ${count} more: ${text.split('\n', 1)[0]}`)
    }
    this.repeats.clear()
  }

  private writeLine(text: string): void {
    this.write(`${new Date(this.now()).toISOString()} ${text}`)
  }
}

/** Where a host has several addresses and none answers, the error itself says nothing. */
function wordsOf(cause: unknown): string {
  if (cause instanceof AggregateError && !cause.message) return cause.errors.map(wordsOf).join(', ')
  return cause instanceof Error ? cause.message : String(cause)
}
