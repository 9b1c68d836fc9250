import { i18n } from '#common/shell/i18n.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

/** What ends with the session, for the question before; nothing while nothing runs. */
export function describeActivity(session: SessionState | null | undefined): string | undefined {
  const { sessionActivity, assessmentName } = session ?? {}
  const { assessment, poll } = i18n.components.panels.ClassSession.endSession
  if (!sessionActivity) return undefined
  return sessionActivity.assessmentToken ? stringFormat(assessment, assessmentName) : poll
}
