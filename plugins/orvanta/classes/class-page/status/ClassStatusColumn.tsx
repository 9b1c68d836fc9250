/*
 * Shows how the work of one class, or of all classes, stands. It first loads which lists apply,
 * then draws either those lists or, for a teacher without a class, an invitation to make one. Each
 * list then gets the class id and loads its own rows; without an id it covers all classes. Work
 * given without a class appears only when no class is set.
 */
import { driveParts } from '#drive/driveParts.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { PAGING } from '#ui-kit/legacy/lists/paging.ts'
import { ClassService } from '../services/ClassService.ts'
import { Awaited, TitledCard } from '../shell/blocks.tsx'
import type { ClassInfo } from '../shell/ClassInfo.ts'
import { isTeacherGenerated, mayCreateClass } from '../shell/classRules.ts'
import { ClassOverviewEmptyState } from './ClassOverviewEmptyState.tsx'
import { OpenClassWork } from './OpenClassWork.tsx'
import { AssessmentStatusList, AssignmentStatusList } from './statusLists.tsx'

/** The overview and the feed. */
const FIXED_FOLDERS = 2

interface ClassStatusColumnProps {
  /** None for all of the teacher's classes. */
  classInfo?: ClassInfo
  /**
   * Used only in the empty state, and only if the user may create a class; otherwise the
   * invitation comes without its button.
   */
  onCreateClass?: () => void
}

/** How the latest assessments and assignments stand, and the latest comments. */
export function ClassStatusColumn({ classInfo, onCreateClass }: ClassStatusColumnProps) {
  const classId = classInfo?.classId ?? classInfo?.id
  const content = useLoaded(classId ?? '', async () => {
    // A single class says itself which lists it shows. The flag comes after the spread, so a class
    // that is open never gets the invitation.
    if (classId) return { ...(await ClassService.getClassNode(classId)).data, emptyClass: false }
    const { folders } = (await ClassService.getClassTree()).data
    // The tree counts its fixed folders, too: two folders mean no class, three mean one. With SIS
    // enabled the invitation is withheld even then.
    const emptyClass = folders.length <= FIXED_FOLDERS && !AppConfig.isSISEnabled()
    return { showAssessments: true, showAssignments: true, emptyClass }
  })
  // Teacher-generated classes have no assignment list. Without a class the empty object fails that
  // test, so the overview keeps the list as long as assignments are enabled.
  const hasAssignments = AppConfig.hasAssignment() && !isTeacherGenerated(classInfo?.classDetail ?? {})
  return (
    <Awaited answer={content}>
      {({ emptyClass, showAssessments, showAssignments }) =>
        emptyClass ? (
          <div className="ov-stack">
            <ClassOverviewEmptyState onAddClassDidClick={mayCreateClass() ? onCreateClass : undefined} />
            <OpenClassWork />
          </div>
        ) : (
          <div className="ov-class-status">
            {showAssessments && <AssessmentStatusList classId={classId} />}
            {showAssignments && hasAssignments && <AssignmentStatusList classId={classId} />}
            {AppConfig.hasComment() && <LatestComments classId={classId} />}
            {!classId && <OpenClassWork />}
          </div>
        )
      }
    </Awaited>
  )
}

function LatestComments({ classId }: { classId?: string }) {
  // With a class the comments are those of its context, without one those of the owner. One page
  // of seven is asked for.
  const config = {
    feedVersion: true,
    sectionId: classId,
    contextType: classId ? 'CLASS' : 'OWNER',
    pagination: { type: PAGING.ALL, page: 1, pageSize: 7 },
  }
  return (
    <TitledCard title={lang.class.teacher.dashboard.comments}>
      <LegacyViewRenderer load={driveParts.commentList} config={config} />
    </TitledCard>
  )
}
