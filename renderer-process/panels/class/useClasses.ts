import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { ClassEntry } from '../../components/lists/ClassList.tsx'
import { classService } from '../../services/classService.ts'

/** What a session can be started with: no class, then the teacher's classes. They are read whenever they are wanted anew. */
export function useClasses(isWanted: boolean): { classes: ClassEntry[]; isLoading: boolean; hasFailed: boolean } {
  const [own, setOwn] = useState<ClassEntry[] | 'failed'>()
  useEffect(() => {
    if (!isWanted) return
    classService.getUserClasses().then(
      (found) =>
        setOwn(
          found.map(({ id, displayName, subject }) => {
            return { id, title: displayName, subject: nameOfSubject(subject?.title) }
          }),
        ),
      (error) => {
        logService.warn('useClasses', error)
        setOwn('failed')
      },
    )
  }, [isWanted])
  const adHoc = { id: null, title: i18n.components.panels.Class.adhoc }
  return {
    classes: [adHoc, ...(Array.isArray(own) ? own : [])],
    isLoading: isWanted && !own,
    hasFailed: own === 'failed',
  }
}

/** The school sends it in English. */
function nameOfSubject(title = ''): string {
  const subjects: Record<string, string> = i18n.names.subjects
  return subjects[title] ?? title
}
