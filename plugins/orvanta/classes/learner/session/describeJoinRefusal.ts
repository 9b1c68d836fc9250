import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { ENGINE_REFUSALS } from '#tenant-server/contract/assessmentEngine.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SESSION_REFUSALS } from '#tenant-server/contract/sessions.ts'

/**
 * Why a learner isn't let in, in words for them. Nothing for a failure that the school hasn't explained. Who `isListed`
 * has chosen a name from the class's list, and can take no other.
 */
export function describeJoinRefusal(reason: unknown, isListed: boolean): string | undefined {
  const { error, username, session, join } = lang.learner
  const isSignedIn = UserStore.isStudent()
  return new Map<unknown, string>([
    [SESSION_REFUSALS.notActive, error.sessionCode.notActive],
    [SESSION_REFUSALS.nameInUse, isListed ? join.nameTaken : username.already.inuse],
    [SESSION_REFUSALS.badName, error.name],
    [SESSION_REFUSALS.full, join.full],
    [SESSION_REFUSALS.needsSignIn, isSignedIn ? lang.class.refusals.noEnrolment : lang.login.errors.classRequiresAuth],
    [SESSION_REFUSALS.removed, session.removedTitle],
    [ENGINE_REFUSALS.notFound, stringFormat(error.othersAssessment, UserStore.userFullname())],
    [ENGINE_REFUSALS.ended, lang.assessmentPlayer.errors.ended],
    ['error.too.many.tries', error.tooManyTries],
    [MESSAGE_KEYS.noRoom, lang.security.errorCodes[MESSAGE_KEYS.noRoom]],
  ]).get(reason)
}
