/*
 * Leads a learner into a live class in two steps: a code is looked up and gives a roster, then a
 * name is chosen from it or typed. Without a roster the code field is drawn; the roster's
 * `className` decides between the list of names and a free name field. A signed-in student
 * normally skips the second step and joins with their own id. All of this work runs through
 * `attempt`, which holds the shared busy state and error text. Codes come from the address, from
 * the field, or from what was typed before the application had loaded.
 */
import '../learner.css'
import { observer } from 'mobx-react-lite'
import {
  type FormEvent,
  type InputHTMLAttributes,
  useCallback,
  useEffect,
  useId,
  useLayoutEffect,
  useState,
} from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { clearErrors, showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { fetchAhead } from '#foundation/routing/Bundle.tsx'
import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { writeCookie } from '#foundation/utils/cookies.ts'
import { isConnectionFailure } from '#presenter/session/sessionFailures.ts'
import { LONGEST_LEARNER_NAME, SESSION_REFUSALS, type SessionRoster } from '#tenant-server/contract/sessions.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { joinRoute, learnerClassRoute } from '../learnerRoutes.ts'
import { describeJoinRefusal } from '../session/describeJoinRefusal.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { useGuests } from '../useGuests.ts'
import { askWho } from './askWho.ts'
import { enrolAhead } from './enrolAhead.ts'
import { isSureToJoin } from './isSureToJoin.ts'
import { LiveClasses } from './LiveClasses.tsx'
import { SignedInStudent } from './SignedInStudent.tsx'
import { forgetTypedAhead, keepCode, readTypedAhead } from './typedAhead.ts'

const SIGN_IN = '#!/login/role=student'

/** Where a learner gives the class's code and, without an account, a name. */
export default observer(function JoinPage({ params: [givenCode = ''] }: RouteProps) {
  const [roster, setRoster] = useState<SessionRoster>()
  const [error, setError] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  // Given as a function, so that it reads in the first render, while the form drawn by the school
  // can still tell its selection. Later renders keep this value.
  const [typed, setTyped] = useState(readTypedAhead)
  const { join } = lang.learner
  useGuests()

  // The empty dependency list matters beyond speed: `lookUp` depends on this function, and an
  // effect below depends on `lookUp`. If either changed with each render, that effect would clear
  // the roster again and again.
  const attempt = useCallback(
    async (work: () => Promise<void>, describe: (reason: unknown) => string = describeFailure) => {
      setError('')
      setIsBusy(true)
      // A failure ends here as a text on the page, so callers may leave the promise alone, and the
      // busy state is lifted after success and failure alike.
      await work().catch((reason) => setError(describe(reason)))
      setIsBusy(false)
    },
    [],
  )

  // Work that throws leaves its message to `attempt`; work that returns early leaves the page
  // without an error. Someone not signed in gets the roster to choose from, while a signed-in
  // student is joined at once.
  const lookUp = useCallback(
    (code: string) =>
      attempt(async () => {
        const found = await LearnerSessionManager.fetchRoster(code).catch((reason) => comeAhead(code, reason))
        // `comeAhead` has either thrown the refusal again or enrolled the student and moved on to
        // another page, so there is nothing left to join.
        if (!found) return
        if (!LearnerSessionManager.userId) return setRoster(found)
        // Saying no keeps the code field on the page, with no error and nothing joined.
        if (found.isNewcomer && !(await isSureToJoin(found.className ?? ''))) return
        const { userId, userName } = LearnerSessionManager
        try {
          await LearnerSessionManager.joinAs(found.sessionCode, userName, userId)
        } catch (reason) {
          // Only this refusal together with a list that has names leads to choosing one. With an
          // empty list there is nothing to choose, so the same refusal is shown as an error.
          if (reason !== SESSION_REFUSALS.needsSignIn || found.students.length === 0) throw reason
          // A teacher has typed the list, and the student's name may be on it.
          UserStore.actAsGuest(true)
          return setRoster(found)
        }
        AppRouter.replace(learnerClassRoute(found.sessionCode))
      }),
    [attempt],
  )

  // The code arrives trimmed from both callers, so one of spaces alone counts as missing and
  // causes no request.
  const enterCode = (code: string) => (code ? lookUp(code) : setError(join.codeMissing))

  useEffect(() => {
    // A roster belongs to the code it was fetched for, so another code in the address must not
    // leave the old names standing.
    setRoster(undefined)
    // Whoever is signed in may be the child before at a shared tablet, so they are shown the name first.
    if (givenCode && !LearnerSessionManager.userId) void lookUp(givenCode)
  }, [givenCode, lookUp])

  // The student goes on where they were.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the drawn form gives way to this page once
  useLayoutEffect(() => {
    // The text is already in `typed`, so the stored copy can go. If it stayed, a code marked as
    // sent would be looked up again at the next load.
    forgetTypedAhead()
    const field = document.activeElement
    // The new field has taken the focus by now through `autoFocus`. Without this the caret could
    // jump: someone who had stopped after the second letter of READ5 goes on at [2, 2].
    if (typed && field instanceof HTMLInputElement) field.setSelectionRange(...typed.selection)
    // A code in the address comes first, as it also does in the field's default value, so the two
    // are not looked up side by side.
    if (typed?.isSent && !givenCode) void enterCode(typed.code.trim())
  }, [])

  // It takes many trips to the school, which on a weak network are made while the learner types. A code that is there
  // already has gone first.
  useEffect(() => fetchAhead(() => import('../page/LearnerClassPage.tsx')), [])

  // Serves both second steps: the list passes a name with its id, the free field only a name. Both
  // are drawn only with a roster, which is why `roster!` holds.
  const joinAs = (name: string, classmateId?: string) => {
    clearErrors()
    return attempt(
      async () => {
        const place = await LearnerSessionManager.joinAs(roster!.sessionCode, name, classmateId, askWho)
        // Without a place the learner stays at this step, and no error is shown.
        if (place) AppRouter.replace(learnerClassRoute(roster!.sessionCode))
      },
      (reason) => describeFailure(reason, roster!.className !== null),
    )
  }

  // Goes back to the first step and undoes what `lookUp` may have done on the way, including guest
  // mode, so that a signed-in student counts as signed in again.
  const askForCode = () => {
    clearErrors()
    UserStore.actAsGuest(false)
    setRoster(undefined)
    setError('')
    // The code field mounts anew with `typed?.code` as its default, so the earlier code would
    // otherwise stand in it again.
    setTyped(undefined)
    AppRouter.replace(joinRoute())
  }

  // Runs on the click, before the link is followed. The cookie names this page as the place to
  // return to, and a code that already led to a roster is kept as sent, so its lookup goes on
  // without another press.
  const comeBackSignedIn = () => {
    if (roster) keepCode({ code: roster.sessionCode, isSent: true })
    writeCookie(REFERRER_COOKIE, joinRoute(), 1)
  }

  // Spread into whichever of the three steps is drawn; their conditions exclude one another, so
  // the error appears once.
  const step = { error, isBusy }
  return (
    <div className="ov-learner-join">
      <main className="ov-card ov-learner-join__card">
        <span className="p-icon-logo-orvanta" aria-hidden="true" />
        {!roster && (
          <OneField
            {...step}
            key={givenCode}
            heading={join.title}
            label={join.codeLabel}
            hint={join.codeHint}
            action={join.next}
            className="form-control ov-learner-join__code"
            defaultValue={givenCode || typed?.code}
            autoCapitalize="characters"
            dir="ltr"
            onEntered={enterCode}
          />
        )}
        {roster?.className && <ClassList {...step} roster={roster} onChosen={joinAs} />}
        {roster && !roster.className && (
          <OneField
            {...step}
            heading={join.nameTitle}
            label={join.nameLabel}
            action={join.join}
            className="form-control"
            maxLength={LONGEST_LEARNER_NAME}
            autoCapitalize="words"
            onEntered={(name) => (name ? joinAs(name) : setError(lang.learner.error.name))}
          />
        )}
        {LearnerSessionManager.userId && !roster && <LiveClasses />}
        {LearnerSessionManager.userId && <SignedInStudent attempt={attempt} />}
        <p className="ov-learner-join__sign-in">
          {UserStore.isAuthenticated() ? (
            <a href="#!/">{lang.tws.header.home}</a>
          ) : (
            <>
              {roster?.students.length ? join.notListed : join.haveAccount}{' '}
              <a href={SIGN_IN} onClick={comeBackSignedIn}>
                {join.signIn}
              </a>
            </>
          )}
        </p>
        {roster && <Button buttonType={3} text={join.otherCode} onClick={askForCode} />}
      </main>
    </div>
  )
})

/** In the first days codes are handed out before any lesson runs. */
async function comeAhead(code: string, reason: unknown): Promise<void> {
  const isStudent = LearnerSessionManager.userId !== undefined
  const mayBeAhead = isStudent && reason === SESSION_REFUSALS.notActive
  // Enrolling that fails, or a student who was on the list already, gives no title. Either way the
  // first refusal is thrown again, so the learner reads that reason and not one from enrolling.
  const title = mayBeAhead ? await enrolAhead(code).catch(() => undefined) : undefined
  if (!title) throw reason
  showNotice({ type: 'success', text: stringFormat(lang.class.student.successMessage, title) })
  AppRouter.replace(`/${ROUTES.CLASS_PAGE}`)
}

/**
 * A lost connection is checked first, then the known refusals, and a general text covers the rest.
 * `attempt` passes only the reason, so `isListed` is false unless a caller wraps this function, as
 * `joinAs` does.
 */
function describeFailure(reason: unknown, isListed = false): string {
  if (isConnectionFailure(reason)) return lang.core.lostConnection.noInternetMsg
  return describeJoinRefusal(reason, isListed) ?? lang.learner.error.general
}

interface StepProps {
  error: string
  isBusy: boolean
}

/**
 * Attributes not named here go on to the input itself, such as `maxLength` or `dir`.
 */
interface OneFieldProps extends StepProps, InputHTMLAttributes<HTMLInputElement> {
  heading: string
  label: string
  hint?: string
  action: string
  onEntered(text: string): unknown
}

/**
 * The input keeps its own text, which is read from the form on submit. A new default value
 * therefore shows only after a remount, which the code step gets through its `key`.
 */
function OneField({ heading, label, hint, action, error, isBusy, onEntered, ...attributes }: OneFieldProps) {
  const id = useId()
  const handleSubmit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    // Enter still submits while the button is loading, so a second press is dropped here. The name
    // 'text' must match the input's.
    if (!isBusy) onEntered(String(new FormData(event.currentTarget).get('text')).trim())
  }
  return (
    <form className="ov-learner-join__step" noValidate onSubmit={handleSubmit}>
      <h1>{heading}</h1>
      <div className="form-row">
        <label htmlFor={id}>{label}</label>
        <input
          {...attributes}
          id={id}
          name="text"
          // biome-ignore lint/a11y/noAutofocus: the page's only field
          autoFocus
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          aria-invalid={error ? true : undefined}
          aria-describedby={`${id}-note`}
        />
        <p id={`${id}-note`} role="status" className={error ? 'help-block error' : 'help-block'}>
          {error || hint}
        </p>
      </div>
      <Button buttonType={1} type="submit" text={action} isLoading={isBusy} />
    </form>
  )
}

interface ClassListProps extends StepProps {
  roster: SessionRoster
  onChosen(name: string, id: string): unknown
}

/** It stands above the names, of which a phone shows only some. */
const showNote = (note: HTMLElement | null) => note?.scrollIntoView({ block: 'center' })

/**
 * A class may have a name but no students listed. Then only the heading that asks for a sign-in is
 * drawn, with no buttons.
 */
function ClassList({ roster: { className, students }, error, isBusy, onChosen }: ClassListProps) {
  const { chooseTitle, signInTitle } = lang.learner.join
  // Marks which button shows the loading state while all are disabled. It may keep its value after
  // a failure, since it counts only together with `isBusy`.
  const [chosenId, setChosenId] = useState<string>()
  return (
    <div className="ov-learner-join__step">
      <p className="ov-muted">{className}</p>
      <h1>{students.length > 0 ? chooseTitle : signInTitle}</h1>
      {error && (
        <p ref={showNote} role="alert" className="alert alert-danger">
          {error}
        </p>
      )}
      {students.map(({ id, name }) => (
        <Button
          key={id}
          text={name}
          wrapperCls="ov-learner-join__name"
          disabled={isBusy}
          isLoading={isBusy && id === chosenId}
          onClick={() => {
            setChosenId(id)
            onChosen(name, id)
          }}
        />
      ))}
    </div>
  )
}
