import { observer } from 'mobx-react-lite'
import { type Ref, useCallback, useEffect, useImperativeHandle, useState } from 'react'
import { learnerViews, type QuestionNavigationProps, type ScriboraqActivity } from '#classes/learner/learnerViews.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { Drafts } from './Drafts.ts'
import { LearnerAssessmentService as service } from './LearnerAssessmentService.ts'
import { QuestionList } from './QuestionList.tsx'
import { type ListedQuestion, toQuestionRow } from './questionRows.ts'

const { ORVANTA, SCRIBORAQ } = CONSTANTS.COLLAB.SOURCE

interface Props extends Partial<QuestionNavigationProps> {
  showFilters?: boolean
  ref?: Ref<{ refresh(): Promise<void> }>
}

/** The question list of the assessment that a learner takes in a session. */
export const LearnerQuestionNavigation = observer(function LearnerQuestionNavigation({ ref, ...props }: Props) {
  const { sourceSystem = ORVANTA, studentAssessmentToken, scriboraqActivities = [] } = props
  const [fetched, setFetched] = useState({ questions: [] as ListedQuestion[], turn: 0 })
  const refresh = useCallback(async () => {
    if (sourceSystem !== ORVANTA || !studentAssessmentToken) return
    try {
      const { questionSet } = await (await learnerViews.loadEngine()).getQuestionSet(studentAssessmentToken)
      const questions = new Drafts(studentAssessmentToken).fillIn(questionSet)
      setFetched(({ turn }) => ({ questions, turn: turn + 1 }))
    } catch (reason) {
      showSessionFailure(reason)
    }
  }, [sourceSystem, studentAssessmentToken])
  useEffect(() => void refresh(), [refresh])
  useImperativeHandle(ref, () => ({ refresh }), [refresh])

  const questions = sourceSystem === SCRIBORAQ ? scriboraqActivities.map(toListed) : fetched.questions
  return (
    <QuestionList
      // New rows come with none selected.
      key={fetched.turn}
      {...props}
      rows={questions.map((question) => toQuestionRow(question, props, (id) => service.isQuestionFlagged(id)))}
      onFlagDidClick={(id) => service.handleFlagQuestion(id)}
    />
  )
})

export default LearnerQuestionNavigation

/** The page notes in `status` what the learner has done with a question. */
function toListed({ status, ...question }: ScriboraqActivity): ListedQuestion {
  return status ? { ...question, seen: true, skipped: status === 'SKIPPED', answered: status === 'ANSWERED' } : question
}
