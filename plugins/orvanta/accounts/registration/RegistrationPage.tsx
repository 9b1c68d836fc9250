/*
 * Reads the view from the route and renders the role selection, one of the two sign-up forms or
 * the final notice. All but the notice get the same props, whose callbacks change the address by
 * replacing the history entry, and the new route then leads to the next view. Which roles are
 * offered depends on the configuration, and students are left out inside the PowerPoint plugin.
 */
import './registration.css'
import { useEffect } from 'react'
import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { PageMetadata } from '#foundation/routing/PageMetadata.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { useRoute } from '#foundation/routing/useRoute.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { ExternalPage } from '../ExternalPage.tsx'
import type { SignUpViewProps } from './SignUpForm.tsx'
import { SignUpRoleSelection } from './SignUpRoleSelection.tsx'
import { StudentSignUpForm } from './StudentSignUpForm.tsx'
import { SuccessNotice } from './SuccessNotice.tsx'
import { TeacherSignUpForm } from './TeacherSignUpForm.tsx'

/** The browser's history holds one entry for the page, whatever it shows. */
const selectView = (view?: string, state?: object) =>
  AppRouter.replace([ROUTES.REGISTER, view].filter(Boolean).join('/'), true, state)

/** Where visitors make an account. The address names the view. */
export default function RegistrationPage() {
  const [route] = useRoute()
  // The third part between slashes: '/a/teacher' splits into '', 'a' and 'teacher'. A shorter
  // route gives undefined, which means that no view was named.
  const view = route.split('/')[2]
  const hasTeacherRegistration = AppConfig.hasTeacherRegistration()
  const hasStudentRegistration = AppConfig.hasStudentRegistration() && !orVantaAppQuery.isPptPlugin()
  const isFreeSite = AppConfig.isFreeSite()
  // Here the way back from a form skips the role selection and leads to the home route.
  const direct = !hasStudentRegistration || !isFreeSite
  const isRefused = view === 'teacher' && !hasTeacherRegistration
  useEffect(() => {
    // The address is corrected after the render. Until then chooseView is given undefined, so the
    // refused view isn't taken from the route.
    if (isRefused) selectView()
  }, [isRefused])

  const View = chooseView(isRefused ? undefined : view, hasStudentRegistration)
  const viewProps: SignUpViewProps = {
    sourceSystem: PROTOCOL.SOURCE.orvanta,
    isFreeSite,
    hasTeacherRegistration,
    hasStudentRegistration,
    onBackDidClick: () => (direct || View === SignUpRoleSelection ? AppRouter.navigate('/') : selectView()),
    // The role travels in the history state, since the success view has no form left to tell it
    // by. Without such a state the notice is the one for students.
    onRegister: () => selectView('success', { isTeacher: View === TeacherSignUpForm }),
    onRoleDidSelect: selectView,
  }
  const { title, description } = lang.core.pageMetadata.signUp
  return (
    <>
      <PageMetadata
        tags={[
          { name: 'title', content: title },
          { name: 'description', content: description },
        ]}
      />
      <ExternalPage wrapperCls="registrationpage">
        {view === 'success' ? <SuccessNotice isTeacher={Boolean(history.state?.isTeacher)} /> : <View {...viewProps} />}
      </ExternalPage>
    </>
  )
}

/**
 * Without student registration there is no choice to offer, so an unnamed view ends at the teacher
 * form. The student form is returned even when it isn't offered, and then tells so itself.
 */
function chooseView(view: string | undefined, hasStudentRegistration: boolean) {
  if (view === 'student') return StudentSignUpForm
  return view !== 'teacher' && hasStudentRegistration ? SignUpRoleSelection : TeacherSignUpForm
}
