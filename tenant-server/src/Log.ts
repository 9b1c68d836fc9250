/** What the server has to tell its operator: a path that nobody serves, what the event bus refused, or a fault. */
export interface LogLine {
  kind: 'unknown-path' | 'refused' | 'fault'
  text: string
}

const KEPT = 1000

/** Writes lines out and remembers the latest ones. Bodies, passwords and tokens have no place here. */
export class Log {
  lines: LogLine[] = []
  private readonly write: (text: string) => void

  constructor(write: (text: string) => void) {
    this.write = write
  }

  add(line: LogLine): void {
    this.lines = [...this.lines.slice(1 - KEPT), line]
    this.write(`${line.kind}: ${line.text}`)
  }
}
