import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { keepTyped } from './typedAhead.ts'

interface SignedInStudentProps {
  /** Does the work, and tells of a failure. */
  attempt(work: () => Promise<void>): unknown
}

/** Who is about to join: at a shared tablet that may be the child before. */
export function SignedInStudent({ attempt }: SignedInStudentProps) {
  const { structure, notYouBtn } = lang.google.userEmail
  const signOut = async () => {
    const { signOut } = await import('#accounts/sign-in/signOut.ts')
    const goOn = () => {
      keepTyped()
      location.reload()
    }
    // What the child before has begun isn't for this one to give up.
    await signOut(goOn, [])
  }
  return (
    <p className="ov-learner-join__sign-in">
      {stringFormat(structure, LearnerSessionManager.userName)}{' '}
      <button type="button" className="mod-link-styles ov-learner-join__not-you" onClick={() => attempt(signOut)}>
        {notYouBtn}
      </button>
    </p>
  )
}
