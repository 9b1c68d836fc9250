import type { PermissionCode } from '#foundation/constants/PERMISSION_CODES.ts'
import { readAssessmentArchive } from '../../assessments/importAssessment.ts'
import { readActivityArchive } from '../../learningActivities/importActivity.ts'
import { readLessonArchive } from '../../lessons/readLessonArchive.ts'

interface ExportedKind {
  /** Followed by the object's id, where a server gives its file. */
  path: string
  permission?: PermissionCode
  read: typeof readAssessmentArchive
}

/** What travels from another server as the file that it exports. A function, because these import the drive in turn. */
export const exportedKinds = (): Readonly<Record<string, ExportedKind | undefined>> => ({
  LESSON: { path: '/lesson/export?lessonId=', permission: 'LESSON_ACCESS', read: readLessonArchive },
  LEARNINGACTIVITY: { path: '/learningActivity/export?learningActivityId=', read: readActivityArchive },
  ASSESSMENT: {
    path: '/assessment/export?assessmentId=',
    permission: 'ASSESSMENT_ACCESS',
    read: readAssessmentArchive,
  },
})
