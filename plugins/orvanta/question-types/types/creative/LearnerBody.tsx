import { useLayoutEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { enlargeTools, shrinkTools } from '#lesson/stage/card/enlargeTools.ts'
import { LearnerCardView } from '#lesson/stage/card/LearnerCardView.tsx'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { baseCard } from './baseCard.ts'

/** An answer is the whole card, so it stands in for the card that it was begun on. */
export default function CreativeCardBody(props: LearnerProps) {
  const {
    questionData: { id, instructions },
    currentAnswer: { jsonAnswer },
    allowAnswer,
    isPoll,
    onAnswerChange,
  } = props
  const card = jsonAnswer?.id ? jsonAnswer : baseCard(props)
  const [begun] = useState(jsonAnswer)
  const [begunOn] = useState(card)
  // A teacher who tries the question finds the builder's tools as they were.
  const isLearners = allowAnswer && (isPoll || !UserStore.isStaff())
  // Before what follows takes the tools: that may be a card which enlarges them, too.
  useLayoutEffect(() => {
    if (!isLearners) return
    enlargeTools(begunOn)
    return shrinkTools
  }, [isLearners, begunOn])
  return (
    <AnswerArea
      of={props}
      text={<QuestionText question={{ instructions }} />}
      hint={lang.activitylib.labels.yourAnswerLbl}
    >
      <LearnerCardView
        wrapperCls="creative"
        questionData={{ id, card }}
        readOnly={!allowAnswer}
        isAssessment={!isPoll}
        onResponseDidChange={(changed) => onAnswerChange({ jsonAnswer: changed ? { ...changed } : begun })}
      />
    </AnswerArea>
  )
}
