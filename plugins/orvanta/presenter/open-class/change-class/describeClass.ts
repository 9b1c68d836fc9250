import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'

export interface ClassEntry {
  id: string
  title: string
  /** Tells it from another of its title. */
  displayName?: string
  subject?: { id?: string; title?: string }
  educationLevel?: { name?: string }
  externalProvider?: { name?: string }
  rosterType?: { id?: string }
}

/** The key of a class's picture, and the few words under its name. */
export function describeClass({ subject, educationLevel, externalProvider }: ClassEntry) {
  const { googleClassLabel, gradeLabel } = lang.elementOpenClass.changeClass
  if (externalProvider?.name === 'Google') return { subjectId: 'Google', classMeta: [googleClassLabel] }
  const grade = educationLevel?.name && `${gradeLabel} ${builtInName(educationLevel.name)}`
  return { subjectId: subject?.id, classMeta: [builtInName(subject?.title), grade].flatMap((text) => text || []) }
}
