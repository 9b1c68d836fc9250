/*
 * Connects this page to its desktop host on import, registers it as the application and sends log
 * lines to its log service.
 */
import { logService } from '#common/LogService.ts'
import { setApplication } from '#common/shell/application.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { connectHost } from '#host/page/index.ts'
import type { LogSink } from '#main-process/services/logFile.ts'

/** The desktop host of this page. */
export const host = connectHost<Messages, WindowEvents>()

setApplication(host)

const log = host.service<LogSink>('log')
// Callers that log don't wait for the write.
logService.writeTo((line) => void log.write(line))
