import { isDiskFull } from '#common/files/isDiskFull.ts'
import { logService } from '#common/LogService.ts'
import { USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { i18n } from '#common/shell/i18n.ts'
import { dialogs } from './dialogs.ts'

/** Tells the teacher why something didn't work; the log says where. Whoever gave up knows. */
export async function showFailure(source: string, failure: unknown): Promise<void> {
  const { error, errorCode, message } = Object(failure)
  if (errorCode === USER_CANCELLED) return
  logService.error(source, failure)
  const { noRoom } = i18n.components.panels.Apps.fileErrors
  await dialogs.error(i18n.errors.title, isDiskFull(failure) ? noRoom : String(error ?? message ?? failure))
}
