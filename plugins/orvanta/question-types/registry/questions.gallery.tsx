/*
 * Shows sample questions, picked by the `question` search parameter, in two galleries. The first
 * sets an editor above a plain view of the same data, so that an edit or a change of type shows in
 * both; one set of switches serves every question in it. The second takes a learner's answer,
 * grades it and can draw the question anew with that answer. The choice of samples is made once,
 * as the module loads, so another one needs a reload of the page.
 */
import { useState } from 'react'
import { QUESTION_VIEW_MODE } from '#assessment/model/Constants.ts'
import type { Question } from '#assessment/model/Question.ts'
import type { Gallery } from '#ui-kit/gallery/gallery.ts'
import type { Answer } from '../rules/Answer.ts'
import { fitToType } from '../rules/fitToType.ts'
import { grade } from '../rules/grade.ts'
import { SAMPLES } from '../rules/sampleQuestions.ts'
import { Switch } from './builder/headerItems.tsx'
import { LearnerQuestionView } from './LearnerQuestionView.tsx'
import { createAssessmentQuestion } from './QuestionTypeRegistry.tsx'

/** `&question=sort` shows that sample, `&question=all` every one. */
const wanted = new URLSearchParams(location.search).get('question') ?? 'choice'
/**
 * An id that no sample has leaves the list empty, and then both galleries show no question.
 */
const QUESTIONS = Object.values<Question>(SAMPLES).filter(({ id }) => wanted === 'all' || wanted === id)
const FLAGS = ['showFaults', 'showAnswerable', 'showAnswerKeys', 'hideNonAnswerKeys', 'showAnswerPlaceholder'] as const
const COLUMN = { display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 16, width: '100%', maxWidth: 880 }

export default {
  AssessmentQuestion() {
    // Starts empty, so a flag is `undefined` for the views until its switch is first used.
    const [flags, setFlags] = useState<Record<string, boolean>>({})
    return (
      <div style={COLUMN}>
        {FLAGS.map((flag) => (
          <Switch key={flag} label={flag} checked={flags[flag]} onChange={(on) => setFlags({ ...flags, [flag]: on })} />
        ))}
        {QUESTIONS.map((question) => (
          <OpenAndClosed key={question.id} first={question} flags={flags} />
        ))}
      </div>
    )
  },
  LearnerQuestionView: () => (
    <div style={COLUMN}>
      {QUESTIONS.map((question) => (
        <Answered key={question.id} question={question} />
      ))}
    </div>
  ),
} satisfies Gallery

function OpenAndClosed({ first, flags }: { first: Question; flags: object }) {
  // `first` is only the starting value. Later edits live here, and the sample itself is left as it
  // was.
  const [questionData, setQuestion] = useState(first)
  // Asked for at each render, because `onQuestionTypeChange` can put another `activityType` into
  // the state.
  const View = createAssessmentQuestion(questionData.activityType?.id)
  return (
    <>
      <View
        {...flags}
        mode={QUESTION_VIEW_MODE.EDIT}
        question={{ questionData, questionNumber: 1 }}
        onChange={setQuestion}
        onQuestionTypeChange={(activityType) => setQuestion(fitToType({ ...questionData, activityType }))}
      />
      <View {...flags} question={{ questionData, questionNumber: 2 }} />
      <output hidden>{JSON.stringify(questionData)}</output>
    </>
  )
}

function Answered({ question }: { question: Question }) {
  // Stays undefined until the first `onAnswerChange`. That reads as 'Incomplete', as does an
  // invalid answer, so `grade` only ever gets a valid one.
  const [answer, setAnswer] = useState<{ isValid: boolean; data: Answer }>()
  // Used as the `key` of the view: a new number makes React throw the old view away with its
  // state. The answer is kept out here, so the new view has nothing but `currentAnswer` to start
  // from.
  const [visit, setVisit] = useState(0)
  return (
    <div style={COLUMN} data-question={question.id}>
      <LearnerQuestionView
        key={visit}
        questionData={question}
        currentAnswer={answer?.data}
        onAnswerChange={(isValid, { data }) => setAnswer({ isValid, data })}
      />
      <div className="ov-row">
        <button type="button" className="button button-secondary" onClick={() => setVisit(visit + 1)}>
          Leave and return
        </button>
        <output data-answer={JSON.stringify(answer?.data)}>
          {answer?.isValid ? grade(question, answer.data).status : 'Incomplete'}
        </output>
      </div>
    </div>
  )
}
