/*
 * Shows one poll to a learner, takes the answer and tells what has become of it. What is written
 * and sent lives in the object from `openPollAnswers`, so the view can go and come back without
 * losing it. The question reports changes, which are written there, and the button or Enter hands
 * the finished response to its `submit`. When the school's reply changes the observable `given`,
 * `toldId` or `returnedId`, the observer renders again: the status line, the sent words, and a
 * refused answer back in the field.
 */
import '../questions.css'
import { observer } from 'mobx-react-lite'
import { memo, useEffect, useMemo, useRef, useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { LearnerCardView } from '#lesson/stage/card/LearnerCardView.tsx'
import { looksOf } from '#presenter/polls/service/pollKinds.ts'
import { textOf } from '#presenter/polls/service/pollOptions.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import { LearnerQuestionView } from '#question-types/registry/LearnerQuestionView.tsx'
import type { StudentQuestion } from '#question-types/rules/StudentQuestion.ts'
import type { LearnerPollProps } from '../learnerViews.ts'
import { LearnerQuestionToolbar } from '../parts/LearnerQuestionToolbar.tsx'
import { LearnerUnsupportedState } from '../parts/LearnerUnsupportedState.tsx'
import { type GivenAnswer, openPollAnswers } from './PollAnswers.ts'

/**
 * Milliseconds between two looks at what has the focus.
 */
const FOCUS_WATCH = 1000

/** A poll on a learner's device: its card, the way to answer, and whether the answer has arrived. */
const LearnerPollView = observer(function LearnerPollView({ place, userName, ...props }: LearnerPollProps) {
  // The same poll is fetched again after every break, which must not cost what is half typed or drawn.
  const [poll] = useState(props.poll)
  // Opening registers the answers and merges in the stored responses, so it runs when the view
  // mounts and not at each render. Another poll or place therefore needs a new mount.
  const [answers] = useState(() => {
    const { sessionToken, userToken } = place
    return openPollAnswers(poll, { sessionToken, userToken, userName })
  })
  // `returnedId` is also the key of the question below. When a refused answer comes back, the key
  // changes and the question mounts anew with `written` as its current answer. That is needed
  // because `written` isn't observable: changing it alone renders nothing.
  const { given, toldId, returnedId } = answers
  // A kind without known looks is treated as neither a drawing nor a poll of several words.
  const { answer, isSeveral } = looksOf(poll.activityType?.id) ?? {}
  const isCreative = answer === 'card'
  // Words stand below the question once they have been sent, and any other answer in it.
  const [feedBack] = useState(isSeveral ? undefined : given.at(-1)?.answer)
  // Both inputs stay the same for as long as the view is mounted, so the question and the memoized
  // card get the same objects at each render, also while answers change state.
  const questionData = useMemo(() => ({ ...toQuestion(poll), feedBack }), [poll, feedBack])
  const question = useRef<LearnerQuestionView>(null)
  const [canSubmit, setCanSubmit] = useState(false)
  const isTyping = useIsTyping()

  const submit = () => {
    // Enter can arrive while the button is disabled, so the check is made here too.
    const response = canSubmit && question.current?.getResponse()
    if (!response) return
    answers.submit(response.data)
    // The field is emptied for the next word. In other polls the submitted answer stays in it.
    if (isSeveral) question.current?.clearAnswer()
    question.current?.disableSubmit()
    // Nothing can be sent a second time until the question reports a response again.
    setCanSubmit(false)
  }

  const { landscapeNotSupported, landscapeNotSupportedSubText } = lang.activitylib.messages
  return (
    <div className="question-component-ctr polling-wrapper">
      {!isTyping && (
        <div className={`ov-learner-poll__landscape ${isCreative ? 'mod-drawing' : ''}`}>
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
          key={returnedId}
          ref={question}
          questionData={questionData}
          questionMode={CONSTANTS.QUESTION_SET_MODE.POLL}
          currentAnswer={answers.written}
          onAnswerChange={(isValid, { data }) => answers.write(data, isValid)}
          onResponseSet={() => setCanSubmit(true)}
          onResponseClear={() => setCanSubmit(false)}
          onEnterDidPress={submit}
        />
        {isSeveral && <SentWords words={given.filter(({ id }) => id !== returnedId)} />}
      </div>
      <div className="ov-learner-poll__footer">
        <div role="status">
          <Fate given={given.find(({ id }) => id === toldId)} />
        </div>
        <LearnerQuestionToolbar showSubmit disableSubmit={!canSubmit} onActionDidClick={submit} />
      </div>
    </div>
  )
})

export default LearnerPollView

/** The answers stay in sight under it, and a blank one takes no room. A game would be played in place of an answer. */
const PollCard = memo(function PollCard({ card }: { card?: NewCard | null }) {
  const isGame = card?.components?.some(({ type }) => type === COMPONENT_TYPE.LEARNINGACTIVITY)
  // `toQuestion` makes a card object even for a poll without one, so blank means neither
  // components nor a background image.
  if (isGame || (!card?.components?.length && !card?.styles?.backgroundImage)) return null
  // The width is limited so that the height stays within `--height`. A card of 800 by 600 with a
  // `--height` of 300px becomes at most 1.33 × 300 = 400px wide, and so 300px high.
  const { width, height } = getCardSize(card)
  return (
    <div className="ov-learner-poll__card" style={{ width: `min(100%, ${width / height} * var(--height))` }}>
      <LearnerCardView readOnly questionData={{ card }} />
    </div>
  )
})

/**
 * Keyed by the state of a given answer, for the status line and the words alike. A new state needs
 * an entry here and a text in `Fate`.
 */
const LOOKS = {
  sending: { alert: 'alert', icon: 'p-icon-clock-o' },
  stored: { alert: 'alert alert-success', icon: 'p-icon-check-circle' },
  refused: { alert: 'alert alert-danger', icon: 'p-icon-exclamation' },
}

function Fate({ given }: { given?: GivenAnswer }) {
  // The element with the status role stays in the page around this, so that screen readers notice
  // when a text appears in it.
  if (!given) return null
  const { state, refusal } = given
  const texts = { sending: lang.learner.poll.sending, stored: lang.assessment.submittedLbl, refused: refusal }
  return (
    <p className={LOOKS[state].alert}>
      <span className={LOOKS[state].icon} aria-hidden="true" /> {texts[state]}
    </p>
  )
}

function SentWords({ words }: { words: GivenAnswer[] }) {
  // Without this an empty but labelled list would be announced. A refused word that isn't back in
  // the field stays in the list, struck through and with its reason as the title.
  if (words.length === 0) return null
  return (
    <ul className="ov-learner-poll__words ov-buttons" aria-label={lang.learner.poll.sentWords}>
      {words.map(({ id, answer: { answer: text }, state, refusal }) => (
        <li key={id} className="ov-chip" title={refusal}>
          <span className={LOOKS[state].icon} aria-hidden="true" /> {state === 'refused' ? <s>{text}</s> : text}
        </li>
      ))}
    </ul>
  )
}

/** A drawing says on how large a card it was made, so that the board shows all of it. */
function toQuestion({ id = '', activityType, activityOptions, instructions, card }: QuestionSession) {
  // The size is spread last and so wins over the same keys in the card's own styles. A missing
  // card spreads to nothing, which leaves one that has just its size.
  const sized = { ...card, styles: { ...card?.styles, ...getCardSize(card) } }
  const options = activityOptions?.map((option) => ({ ...option, optionText: textOf(option) }))
  return { id, activityType, activityOptions: options, instructions, card: sized } satisfies StudentQuestion
}

/** An open keyboard takes so much of the height that the phone may pass for one held sideways. */
function useIsTyping(): boolean {
  const [isTyping, setIsTyping] = useState(false)
  useEffect(() => {
    // With nothing focused the answer is false. Setting the same value again causes no further
    // update, so the steady looking costs little.
    const look = () => setIsTyping(document.activeElement?.matches('input, textarea, [role=textbox]') ?? false)
    // The notice about landscape can come or go up to a second after the focus has changed.
    const timer = setInterval(look, FOCUS_WATCH)
    return () => clearInterval(timer)
  }, [])
  return isTyping
}
