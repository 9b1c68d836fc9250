/*
 * Lets a learner type an essay and tells how many words are left as the limit comes near. A change
 * goes straight to onAnswerChange, and the count is taken from the answer in the props at each
 * render. The limit only gives a message: longer text is neither blocked nor cut here.
 */
import clsx from 'clsx'
import { useState } from 'react'
import { InstructionEditor } from '#assessment/views/InstructionEditor.tsx'
import { getSentence } from '#foundation/locale/getSentence.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { countWords } from '../../rules/plainText.ts'

const WARN_FROM = 10

export default function LearnerBody(props: LearnerProps) {
  const {
    questionData: { maxChars: maxWords },
    currentAnswer,
    allowAnswer,
    onAnswerChange,
  } = props
  const texts = lang.assessmentQuestionEssay
  // Holds back the count of words left until the first change, so a saved answer near its limit
  // opens without it. The message for too many words doesn't wait.
  const [hasChanged, setChanged] = useState(false)
  // The limit counts words, whatever its field is called. With a limit of 100, 93 words leave 7
  // and the count shows, while 101 leave -1 and the error shows. No limit, or 0, gives infinity,
  // which reaches neither message.
  const left = maxWords ? maxWords - countWords(currentAnswer.answer) : Number.POSITIVE_INFINITY
  const handleChange = (answer: string) => {
    setChanged(true)
    onAnswerChange({ answer })
  }
  const wordsLeft = () => stringFormat(getSentence(left, lang.activitylib.labels.wordsRemaining), left)
  return (
    <AnswerArea of={props} hint={texts.studentResponseTitle}>
      <InstructionEditor
        alwaysShowToolbar
        fireChangeOnBlur={false}
        wrapperCls="ov-typed-answer mod-essay"
        aria-label={lang.activitylib.labels.yourAnswerLbl}
        placeholder={allowAnswer ? texts.studentResponsePlaceholder : ''}
        readOnly={!allowAnswer}
        content={currentAnswer.answer}
        onChange={handleChange}
      />
      <p className={clsx('char-count-warning help-block ov-num', left < 0 && 'error')} role="status">
        {left < 0 ? texts.exceedLimit : hasChanged && left <= WARN_FROM && wordsLeft()}
      </p>
    </AnswerArea>
  )
}
