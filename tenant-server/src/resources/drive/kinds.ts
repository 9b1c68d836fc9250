import { assessmentKind } from '../assessments/assessmentKind.ts'
import { assignmentKind } from '../assignments/assignmentKind.ts'
import { badgeKind } from '../badges/records.ts'
import { bankKind } from '../itemBanks/bankKind.ts'
import { activityKind } from '../learningActivities/activityKind.ts'
import { lessonKind } from '../lessons/lessonKind.ts'
import { notebookKind } from '../notebooks/notebookKind.ts'
import { packKind } from '../packs/members.ts'
import { rubricKind } from '../rubrics/rubricKind.ts'
import type { Kind } from './core/Kind.ts'

/**
 * What the drive must know of each object type that has tables of its own; folders, links and files need no line.
 * A function, because the kinds import the core in turn.
 */
export const kinds = (): Readonly<Record<string, Kind | undefined>> => ({
  ACTIVITYBANK: bankKind,
  ASSESSMENT: assessmentKind,
  ASSIGNMENT: assignmentKind,
  LEARNINGACTIVITY: activityKind,
  BEHAVIORAL_BADGE: badgeKind,
  LEARNING_PACK: packKind,
  LESSON: lessonKind,
  NOTEBOOK: notebookKind,
  RUBRIC: rubricKind,
})
