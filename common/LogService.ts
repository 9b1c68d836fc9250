type Level = 'error' | 'warn' | 'info' | 'verbose' | 'debug' | 'silly'

const keptLevels: Level[] = ['error', 'warn']

/** The shell's one log. Each process says once where its lines go; until then they wait. */
class LogService {
  private sink: ((line: string) => void) | undefined
  private readonly waiting: string[] = []

  writeTo(sink: (line: string) => void): void {
    this.sink = sink
    for (const line of this.waiting.splice(0)) sink(line)
  }

  error(...args: unknown[]): void {
    this.write('error', args)
  }
  warn(...args: unknown[]): void {
    this.write('warn', args)
  }
  info(...args: unknown[]): void {
    this.write('info', args)
  }
  verbose(...args: unknown[]): void {
    this.write('verbose', args)
  }
  debug(...args: unknown[]): void {
    this.write('debug', args)
  }
  silly(...args: unknown[]): void {
    this.write('silly', args)
  }

  private write(level: Level, args: unknown[]): void {
    if (!keptLevels.includes(level)) return
    const line = formatLogLine(new Date(), args)
    if (this.sink) this.sink(line)
    else this.waiting.push(line)
  }
}

export const logService = new LogService()

function formatLogLine(time: Date, args: unknown[]): string {
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds(), time.getMilliseconds()].join(':')
  return `${clock} ${args.map((arg) => `${logText(arg)} `).join('')}`
}

function logText(value: unknown): string {
  // The JSON text of an error is empty.
  if (value instanceof Error) {
    const cause = value.cause === undefined ? '' : `\nbecause of ${logText(value.cause)}`
    return (value.stack ?? String(value)) + cause
  }
  if (typeof value !== 'object') return String(value)
  try {
    return JSON.stringify(value, hideSecrets) ?? String(value)
  } catch {
    return String(value)
  }
}

/** Records of sign-ins and sessions carry secrets that a log must never hold. */
function hideSecrets(name: string, value: unknown): unknown {
  return /password|token/i.test(name) && typeof value === 'string' ? '…' : value
}
