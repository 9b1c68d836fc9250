import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { CLASS_SESSION_CONSTANTS } from '../CLASS_SESSION_CONSTANTS.ts'
import { ClassSessionController } from '../ClassSessionController.ts'

/** What a class loses when the teacher's session ends, or what runs in it. */
export interface Stake {
  /** None for a session without a class. */
  classId?: string
  className?: string
  studentCount: number
  /** Also those are counted who have joined and are away. */
  evenAway?: boolean
  /** The running assessment's. */
  assessmentName?: string
  isPolling?: boolean
}

/** Nothing while nobody is connected and nothing runs. The school is asked, as another page may have begun it. */
export async function findStake(
  asked = ClassSessionController.getSession(),
  evenAway?: boolean,
): Promise<Stake | undefined> {
  const session = await asked
  if (!session.sessionToken) return undefined
  const { sectionId: classId, sectionName: className, assessmentName, isPolling } = session
  const users = await ClassSessionController.getConnectedUsers(session.sessionToken, evenAway)
  const studentCount = users.filter(({ mode }) => mode === CLASS_SESSION_CONSTANTS.CLIENT_TYPE.LEARNER).length
  return studentCount > 0 || assessmentName || isPolling
    ? { classId, className, studentCount, evenAway, assessmentName, isPolling }
    : undefined
}

/** In sentences that each stand alone. */
export function describeStake({ className, studentCount, evenAway, assessmentName, isPolling }: Stake): string[] {
  const { students, studentsOf, joined, joinedOf, assessment, poll } = lang.classSession.atStake
  const who = className
    ? stringFormat(evenAway ? joinedOf : studentsOf, className, studentCount)
    : stringFormat(evenAway ? joined : students, studentCount)
  if (assessmentName) return [who, stringFormat(assessment, assessmentName)]
  return isPolling ? [who, poll] : [who]
}
