import { connectHost } from '#host/page/index.ts'
import type { LogSink } from '#main-process/services/logFile.ts'
import type { Messages, WindowEvents } from './constants/messages.ts'
import { logService } from './services/LogService.ts'
import { setApplication } from './utils/application.ts'

/** The desktop host of this page. */
export const host = connectHost<Messages, WindowEvents>()

setApplication(host)

const log = host.service<LogSink>('log')
logService.writeTo((line) => void log.write(line))
