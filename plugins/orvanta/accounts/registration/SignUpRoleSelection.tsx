/*
 * Offers a button for each role that can be registered and reports the chosen one to the page,
 * which then shows the matching form. It keeps no state of its own.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { SignUpViewProps } from './SignUpForm.tsx'

/** Teacher or student, as far as the school lets either sign up. */
export function SignUpRoleSelection(props: SignUpViewProps) {
  const { login, signUp: texts } = lang.security
  // The view also forms the keys of the texts: 'teacher' reads teacherLbl and teacherHint, so both
  // must exist for each role.
  const role = (view: 'teacher' | 'student', icon: string) => (
    <button type="button" className="ov-account-choice" onClick={() => props.onRoleDidSelect(view)}>
      <span className={icon} aria-hidden="true" />
      <span>
        <b>{login[`${view}Lbl`]}</b> <span className="ov-muted">{texts[`${view}Hint`]}</span>
      </span>
    </button>
  )
  return (
    <div className="ov-account-form">
      <h1>{texts.roleTitle}</h1>
      {props.hasTeacherRegistration && role('teacher', 'p-icon-whiteboard')}
      {props.hasStudentRegistration && role('student', 'p-icon-mortar-board')}
      <Button buttonType={3} text={lang.registration.SignUpForm.back} action={props.onBackDidClick} />
    </div>
  )
}
