/*
 * Shows the congratulations with a text for teachers and a button that leads to the sign-in with
 * the teacher role.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ExternalPage } from '../ExternalPage.tsx'
import { goToSignIn } from '../sign-in/goToSignIn.ts'
import { Congratulations } from './SuccessNotice.tsx'

/** Where a teacher arrives whose account has just become active. */
export default function TeacherSuccessPage() {
  return (
    <ExternalPage>
      <Congratulations>
        <p>{lang.security.activation.teacherReady}</p>
        <Button buttonType={1} text={lang.security.login.submitBtn} action={() => goToSignIn('teacher')} />
      </Congratulations>
    </ExternalPage>
  )
}
