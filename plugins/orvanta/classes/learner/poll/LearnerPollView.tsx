import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import './learner-poll.css'
import clsx from 'clsx'
import { memo, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { LearnerCardView } from '#lesson/stage/card/LearnerCardView.tsx'
import { textOf } from '#presenter/polls/service/pollOptions.ts'
import type { QuestionResponse } from '#presenter/session/sessionRecords.ts'
import { LearnerQuestionView } from '#question-types/registry/LearnerQuestionView.tsx'
import type { Answer } from '#question-types/rules/Answer.ts'
import type { StudentQuestion } from '#question-types/rules/StudentQuestion.ts'
import { SESSION_MESSAGE_TYPES } from '#tenant-server/contract/sessions.ts'
import type { LearnerPollProps } from '../learnerViews.ts'
import { LearnerUnsupportedState } from '../parts/LearnerUnsupportedState.tsx'
import { LearnerPollService } from '../session/LearnerPollService.ts'
import { LearnerSessionManager } from '../session/LearnerSessionManager.ts'
import { addVersion, type Version } from './addVersion.ts'
import { describePollRefusal } from './describePollRefusal.ts'
import { LearnerAssessmentService } from './LearnerAssessmentService.ts'
import { LearnerQuestionToolbar } from './LearnerQuestionToolbar.tsx'
import { openPollDrafts, type SentAnswer } from './PollDrafts.ts'

const FOCUS_WATCH = 1000
/** As long as it takes to see that an answer has come back, and why. */
const READING_TIME = 5000

/** An answer that the learner has submitted, and what the school has said of it. */
interface Submission {
  number: number
  answer: Answer & { isDraft?: boolean }
  state: 'sending' | 'stored' | 'refused'
  refusal?: string
}

/** A poll on a learner's device: its card, the way to answer, and whether the answer has arrived. */
function LearnerPollView(props: LearnerPollProps & { wrapperCls?: string }) {
  const { communicator, questionMode, studentName, wrapperCls } = props
  // The same poll is fetched again after every break, which must not cost what is half typed or drawn.
  const [poll] = useState(props.questionData)
  const [drafts] = useState(() => openPollDrafts(poll, LearnerSessionManager.userToken))
  const isWordSeed = poll.activityType?.id === QUESTION_TYPES.WORD_SEED.id
  const questionData = useMemo(() => {
    // Words stand below the question once they have been sent, and any other answer in it.
    const sent = drafts.findUnsent(poll.responses).at(-1) ?? poll.responses?.map(toSubmission).at(-1)?.answer
    return { ...toQuestion(poll), feedBack: isWordSeed ? undefined : sent }
  }, [poll, drafts, isWordSeed])
  /** Stays known when it is taken away, as what is written is handed in then. */
  const question = useRef<LearnerQuestionView>(null)
  const isGone = useRef(false)
  const [canSubmit, setCanSubmit] = useState(false)
  /** The same at once, as the poll may end before the next drawing. */
  const isWritten = useRef(false)
  /** A page that was loaded again begins with what the school has. */
  const [submissions, setSubmissions] = useState(() => (poll.responses ?? []).map(toSubmission))
  /** The submission whose fate is told, until the learner changes the answer. */
  const [told, setTold] = useState(drafts.begun ? undefined : submissions.at(-1)?.number)
  const [returned, setReturned] = useState<Submission>()
  const count = useRef(submissions.length)
  /** A refusal that came a moment ago. The teacher may have gone on, and this view with it. */
  const fresh = useRef<string>(undefined)
  const versions = useRef<Version[]>([{ ...drafts.begun, writtenAt: drafts.begun?.writtenAt ?? schoolNow() }])
  const isTyping = useIsTyping()
  const isCreative = poll.activityType?.id === QUESTION_TYPES.CREATIVE_RESPONSE.id

  useEffect(() => {
    LearnerAssessmentService.init({ communicator, questionMode })
    return () => LearnerAssessmentService.cleanup()
  }, [communicator, questionMode])

  // A page that was loaded again goes on sending what the one before it couldn't get through.
  const sendLeft = useEffectEvent(() => {
    for (const data of drafts.findUnsent(poll.responses)) send(data)
  })
  useEffect(() => sendLeft(), [])
  // Half a change of mind is worth less than what was submitted before.
  const countsUnsubmitted =
    isWordSeed || submissions.every(({ answer, state }) => state === 'refused' || Boolean(answer.isDraft))
  // Whoever leaves the class may come back to it.
  const handIn = useEffectEvent(() => {
    if (!communicator.isLeft && countsUnsubmitted) give({ isDraft: true })
  })
  useEffect(
    () => () => {
      isGone.current = true
      if (fresh.current) showError(fresh.current)
      handIn()
    },
    [],
  )
  useEffect(
    () => communicator.listen((_, { type }) => void (type === SESSION_MESSAGE_TYPES.TEACHER_GONE && handIn())),
    [communicator],
  )

  const note = (submission: Submission) =>
    setSubmissions((all) => [...all.filter(({ number }) => number !== submission.number), submission])
  const handleRefusal = (submission: Submission, refusal: string) => {
    if (isGone.current || !question.current) return void showError(refusal)
    fresh.current = refusal
    setTimeout(() => {
      fresh.current = undefined
    }, READING_TIME)
    const hasAnswer = Boolean(question.current.getResponse())
    note({ ...submission, state: 'refused', refusal })
    setTold(submission.number)
    allowSubmit(hasAnswer)
    if (!hasAnswer) setReturned(submission)
  }
  const allowSubmit = (isAllowed: boolean) => {
    isWritten.current = isAllowed
    setCanSubmit(isAllowed)
  }
  const submit = () => give({ isDraft: false })
  const give = (how: { isDraft: boolean }) => {
    const response = isWritten.current && question.current?.getResponse()
    if (!response) return
    const written = versions.current
    const { id: draftId, answer: word, writtenAt, isOffline } = written.at(-1)!
    // An older tab may still hand in the same word as it was written there.
    const keepsId = how.isDraft || (isWordSeed && word === response.data.answer)
    const id = (keepsId && draftId) || generateHouseId()
    const answer = { ...response.data, id, submittedAt: schoolNow(), writtenAt, isOffline, ...how }
    if (isWordSeed) question.current?.clearAnswer()
    allowSubmit(false)
    drafts.keepSent(answer)
    send(answer, countsUnsubmitted ? written : undefined)
  }
  const send = (answer: SentAnswer, written?: readonly Version[]) => {
    const submission: Submission = { number: ++count.current, answer, state: 'sending' }
    const sender = { userIdentifier: LearnerSessionManager.userToken, userName: studentName }
    const data = { ...answer, activityId: poll.id, questionSetMode: questionMode, ...sender }
    note(submission)
    setTold(submission.number)
    const overBus = !isCreative || LearnerPollService.isLegacyPoll(poll)
    LearnerAssessmentService.submitResponse({ data }, overBus, written).then(
      () => {
        drafts.drop(answer)
        note({ ...submission, state: 'stored' })
        if (isGone.current) showNotice({ type: 'success', text: lang.assessment.submittedLbl })
      },
      (reason) => {
        drafts.giveBack(answer)
        handleRefusal(submission, describePollRefusal(reason))
      },
    )
  }
  const handleAnswerChange = (isValid: boolean, { data }: { data: Answer }) => {
    const when = { id: generateHouseId(), writtenAt: schoolNow(), isOffline: ConnectionManager.isLost }
    versions.current = addVersion(versions.current, { ...(isValid && data), ...when })
    drafts.keepBegun({ ...data, ...when, isDraft: isValid && countsUnsubmitted })
    if (isValid) setTold(undefined)
  }

  const { landscapeNotSupported, landscapeNotSupportedSubText } = lang.activitylib.messages
  return (
    <div className={clsx('question-component-ctr polling-wrapper', wrapperCls)}>
      {!isTyping && (
        <div className="ov-learner-poll__landscape">
          <LearnerUnsupportedState
            wrapperCls="mobile-landscape-unsupported"
            errorTitle={landscapeNotSupported}
            errorSubText={landscapeNotSupportedSubText}
          />
        </div>
      )}
      <div className="ov-learner-poll__question">
        {!isCreative && <PollCard card={questionData.card} />}
        <LearnerQuestionView
          key={returned?.number}
          ref={(view) => {
            question.current = view
            return () => undefined
          }}
          {...{ questionData, questionMode }}
          currentAnswer={returned?.answer ?? drafts.begun}
          onAnswerChange={handleAnswerChange}
          onResponseSet={() => allowSubmit(true)}
          onResponseClear={() => allowSubmit(false)}
          onEnterDidPress={submit}
        />
        {isWordSeed && <SentWords words={submissions.filter(({ number }) => number !== returned?.number)} />}
      </div>
      <div className="ov-learner-poll__footer">
        <div role="status">
          <Fate submission={submissions.find(({ number }) => number === told)} />
        </div>
        <LearnerQuestionToolbar showSubmit disableSubmit={!canSubmit} onActionDidClick={submit} />
      </div>
    </div>
  )
}

export default LearnerPollView

function toSubmission({ answer, jsonAnswer, optionAnswers, isDraft }: QuestionResponse, index: number): Submission {
  const chosen = optionAnswers?.map(({ activityOptionId = '' }) => ({ activityOptionId }))
  return { number: index + 1, answer: { answer, jsonAnswer, optionAnswers: chosen, isDraft }, state: 'stored' }
}

/** The answers stay in sight under it, and a blank one takes no room. */
const PollCard = memo(function PollCard({ card }: { card?: NewCard | null }) {
  if (!card?.components?.length && !card?.styles?.backgroundImage) return null
  const { width, height } = getCardSize(card)
  return (
    <div className="ov-learner-poll__card" style={{ width: `min(100%, ${(38 * width) / height}dvh)` }}>
      <LearnerCardView readOnly questionData={{ card }} />
    </div>
  )
})

const LOOKS = {
  sending: { alert: 'alert', icon: 'p-icon-clock-o' },
  stored: { alert: 'alert alert-success', icon: 'p-icon-check-circle' },
  refused: { alert: 'alert alert-danger', icon: 'p-icon-exclamation' },
}

function Fate({ submission }: { submission?: Submission }) {
  if (!submission) return null
  const { state, refusal } = submission
  const texts = { sending: lang.learner.poll.sending, stored: lang.assessment.submittedLbl, refused: refusal }
  return (
    <p className={LOOKS[state].alert}>
      <span className={LOOKS[state].icon} aria-hidden="true" /> {texts[state]}
    </p>
  )
}

function SentWords({ words }: { words: Submission[] }) {
  if (words.length === 0) return null
  return (
    <ul className="ov-learner-poll__words" aria-label={lang.learner.poll.sentWords}>
      {words.map(({ number, answer: { answer: text }, state, refusal }) => (
        <li key={number} className="ov-chip" title={refusal}>
          <span className={LOOKS[state].icon} aria-hidden="true" /> {state === 'refused' ? <s>{text}</s> : text}
        </li>
      ))}
    </ul>
  )
}

/** A drawing says on how large a card it was made, so that the board shows all of it. */
function toQuestion({ id = '', activityType, activityOptions, instructions, card }: LearnerPollProps['questionData']) {
  const sized = { ...card, styles: { ...card?.styles, ...getCardSize(card) } }
  const options = activityOptions?.map((option) => ({ ...option, optionText: textOf(option) }))
  return { id, activityType, activityOptions: options, instructions, card: sized } satisfies StudentQuestion
}

/** It ends late: whoever presses a button after typing must still hit it. */
function useIsTyping(): boolean {
  const [isTyping, setIsTyping] = useState(false)
  useEffect(() => {
    const isInField = () => document.activeElement?.matches('input, textarea, [role=textbox]') ?? false
    const timer = setInterval(() => setIsTyping(isInField()), FOCUS_WATCH)
    const listening = new AbortController()
    document.addEventListener('focusin', () => setIsTyping((was) => was || isInField()), listening)
    return () => {
      clearInterval(timer)
      listening.abort()
    }
  }, [])
  return isTyping
}
