import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'

/** A class's record, or the node of the class tree that holds one. */
export interface GivenClass {
  id: string
  displayName?: string
  nickname?: string
  title?: string
  rosterType?: { id?: string }
  classDetail?: Partial<GivenClass>
}

export interface ClassChoice {
  id: string
  title: string
  /** Its students have no accounts, so it takes no assignments. */
  teacherGenerated: boolean
}

export function toClassChoice(given: GivenClass): ClassChoice {
  const { id, displayName, nickname, title, rosterType } = { ...given, ...given.classDetail }
  const teacherGenerated = rosterType?.id === AppConfig.getTeacherRosterID()
  const isOnlyKind = AppConfig.isTeacherRosterEnabled() && AppConfig.tenantFeatures.length === 1
  const label = teacherGenerated && !isOnlyKind ? lang.drive.details.actions.event.teacherGeneratedLabel : ''
  return { id, title: (displayName || nickname || title || '-') + label, teacherGenerated }
}
