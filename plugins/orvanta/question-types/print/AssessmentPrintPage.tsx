/*
 * Loads an assessment, draws its sections read-only, and tells whoever prints it when the page is
 * complete or has failed. The address is first read into an id, an option and a source. The page
 * then goes through fixed steps: load the assessment, load the builders of its question types,
 * draw, wait until everything stands, and only then report that it is ready. Readiness is told by
 * a flag on the window and a class on the page, failure by a message to the embedding page.
 */
import './print.css'
import clsx from 'clsx'
import { useEffect, useState } from 'react'
import type { Assessment } from '#assessment/model/Assessment.ts'
import type { AssessmentSection } from '#assessment/model/AssessmentSection.ts'
import { QUESTION_VIEW_MODE } from '#assessment/model/Constants.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { whenTypeset } from '#ui-kit/rich-text/math/typesetter.ts'
import { createAssessmentQuestion } from '../registry/QuestionTypeRegistry.tsx'
import { findQuestionType } from '../registry/questionTypes.ts'
import { loadForPrint } from './loadForPrint.ts'
import { PRINT_FAILED, readOlderAddress, toReadOnlyFlags } from './PrintOption.ts'

interface PrintPageProps {
  assessmentId: string
  printOption?: string
  isLocalApp?: boolean
}

/**
 * Milliseconds between two looks at whether the page is complete.
 */
const LOOKING_PAUSE = 100

/** The page of both print addresses: `<id>/<option>/<is local>`, and the older one. */
export default function AssessmentPrintTestPage({ params }: RouteProps) {
  const [assessmentId = '', printOption, isLocal] = params
  const isOlder = assessmentId.startsWith('itemId=')
  const wish = isOlder ? readOlderAddress(params) : { assessmentId, printOption, isLocalApp: isLocal === 'true' }
  // The key makes another address start a fresh page, so that its state begins at "loading" and no
  // earlier assessment is left standing.
  return <AssessmentPrintPage key={params.join('/')} {...wish} />
}

/** Every section on paper. Whoever prints it waits for `_printRenderReady`, or for the class "assessment-printer". */
export function AssessmentPrintPage({ assessmentId, printOption, isLocalApp = false }: PrintPageProps) {
  const [assessment, setAssessment] = useState<Assessment>()
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading')
  useEffect(() => {
    const page = new AbortController()
    const prepare = async () => {
      // An earlier readiness is taken back first, or a printer could take it for this
      // assessment's.
      Object.assign(window, { _printLoaded: true, _printRenderReady: undefined })
      const loaded = await loadForPrint(assessmentId, isLocalApp)
      const questions = loaded.assessmentSections.flatMap(({ activities }) => activities)
      const types = new Set(questions.map(({ activityType }) => findQuestionType(activityType?.id)))
      // Awaited before the assessment is set, so that no question is drawn until the builders of
      // all its types have loaded.
      await Promise.all([...types].map(({ loadBuilder }) => loadBuilder()))
      // Must come before whenDrawn, which counts the questions on the page: they are drawn only
      // once this is set.
      setAssessment(loaded)
      await whenDrawn(questions.length, page.signal)
      // An abort also ends the waiting, with the page perhaps half drawn, so readiness mustn't be
      // reported then.
      if (page.signal.aborted) return
      setState('ready')
      Object.assign(window, { _printRenderReady: true })
    }
    prepare().catch((reason) => {
      ErrorLog.warn('AssessmentPrintPage -> prepare', reason)
      setState('failed')
      // In a frame the embedding page hears of the failure, and AssessmentPrintFrame shows the
      // error there. A page that stands alone is its own parent and sends nothing.
      if (parent !== window) parent.postMessage(PRINT_FAILED, location.origin)
    })
    return () => page.abort()
  }, [assessmentId, isLocalApp])

  if (state === 'failed') {
    return (
      <main className="empty-state vertical-center">
        <h1>{lang.core.errors.printFailed}</h1>
      </main>
    )
  }
  if (!assessment) return null
  return (
    <main className={clsx('ab-content assessment-print-section', state === 'ready' && 'assessment-printer')}>
      <h1>{assessment.title}</h1>
      {assessment.assessmentSections.map((section) => (
        <PrintedSection key={section.id} section={section} printOption={printOption} />
      ))}
    </main>
  )
}

function PrintedSection({ section, printOption }: { section: AssessmentSection; printOption?: string }) {
  const texts = lang.assessmentPrint
  // Passages by id, so that one shared by several questions is printed once. Questions with the
  // passages A, B and A give A and B, numbered 1 and 2 at the section's end. A question without a
  // passage adds nothing.
  const passages = new Map(section.activities.flatMap(({ passage }) => (passage?.id ? [[passage.id, passage]] : [])))
  return (
    <section className="list">
      <h2 className="list-item section-header">{section.title}</h2>
      {section.activities.map((questionData, index) => {
        const Question = createAssessmentQuestion(questionData.activityType?.id)
        return (
          <div key={questionData.id} className="list-item">
            <Question
              mode={QUESTION_VIEW_MODE.TEACHER_READ_ONLY}
              question={{ questionData, questionNumber: index + 1 }}
              {...toReadOnlyFlags(printOption)}
            />
            {questionData.passage?.title && (
              <p>
                {texts.passageInstruction} <b>{questionData.passage.title}</b>
              </p>
            )}
          </div>
        )
      })}
      <div className="list-item section-footer">
        {passages.size > 0 && <h3>{texts.passageSectionTitle}</h3>}
        {[...passages.values()].map(({ id, title, passageText }, index) => (
          <div key={id}>
            <p className="passage-title-print">{labelledText(`${texts.passageTitle} ${index + 1}`, title ?? '')}</p>
            <SanitizedHtml isBlock text={passageText} />
          </div>
        ))}
      </div>
    </section>
  )
}

/** Settles when all questions stand, with their pictures, fonts and formulas. */
async function whenDrawn(questionCount: number, signal: AbortSignal): Promise<void> {
  // Pauses before the first look too, which gives React time to draw what was just set. An abort
  // ends the loop at the next look, and the caller has to check the signal itself.
  const until = async (isDone: () => boolean) => {
    do await new Promise((resolve) => setTimeout(resolve, LOOKING_PAUSE))
    while (!signal.aborted && !isDone())
  }
  // An assessment without questions passes after the first pause, as 0 containers are enough.
  await until(() => document.querySelectorAll('.ov-assessment-question-container').length >= questionCount)
  await whenTypeset()
  // A lazy picture far down the page might not load until it is scrolled to, and the wait below
  // would then never end.
  for (const picture of document.images) picture.loading = 'eager'
  // A picture that failed to load also counts as complete, so a broken one doesn't hold up the
  // print.
  await until(() => [...document.images].every(({ complete }) => complete))
}
