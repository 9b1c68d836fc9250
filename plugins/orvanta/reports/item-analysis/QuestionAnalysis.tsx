/*
 * Shows how one question was answered: its instructions, a row with count, percentage and bar for
 * each answer, and two figures below. `QuestionAnalysis` loads the details and decides which parts
 * apply, `Answers` draws the rows with the help of `wordAnswer`, and `Figures` draws the
 * difficulty and discrimination. The listed item supplies the type and whether there is a correct
 * answer, the loaded details supply the rest.
 */
import clsx from 'clsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { labelledOptions } from '#question-types/rules/trueFalseSets.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { formatFigure, formatPercent } from '../model/formatFigure.ts'
import { ReportContentView } from '../page/ReportContentView.tsx'
import {
  ItemAnalysisReportService,
  type ListedItem,
  type PlainAnswer,
  type QuestionDetails,
} from '../services/ItemAnalysisReportService.ts'

interface QuestionAnalysisProps {
  assessmentToken: string
  item: ListedItem
  /**
   * Counts from 1, for the title only; the details are loaded by the item's id.
   */
  number: number
}

export function QuestionAnalysis({ assessmentToken, item, number }: QuestionAnalysisProps) {
  const texts = lang.report.itemAnalysis
  const title = stringFormat(texts.question, number)
  // The item's id is the key, as this component stays mounted when another question is chosen.
  const loaded = useLoaded(item.id, () => ItemAnalysisReportService.getQuestionDetails(assessmentToken, item.id))
  // Answers whose counts are all 0 give way to the text for no takers, and the figures go with
  // them. With at least one taker the rows are shown, but a question that has no correct answer
  // gets a remark in place of the figures.
  return (
    <section className="ov-card ov-report-card ov-question-analysis" aria-label={title}>
      <h2>{title}</h2>
      <ReportContentView loaded={loaded}>
        {(details) => (
          <>
            <SanitizedHtml isBlock text={details.instructions} />
            {details.answers.some(({ rawNumber }) => rawNumber > 0) ? (
              <>
                <Answers item={item} answers={details.answers} />
                {item.hasCorrectAnswer ? <Figures {...details} /> : <p className="ov-muted ov-small">{texts.noKey}</p>}
              </>
            ) : (
              <p className="ov-muted">{texts.noTakers}</p>
            )}
          </>
        )}
      </ReportContentView>
    </section>
  )
}

function Answers({ item, answers }: { item: ListedItem; answers: readonly PlainAnswer[] }) {
  const texts = lang.report.itemAnalysis
  // An answer with a formula is shown as HTML, ahead of any other wording. The bar takes the plain
  // number because CSS needs a decimal point, whereas the printed percentage follows the page's
  // language: 12.5 may read 12,5 there and is still a width of 12.5%.
  return (
    <ul className="ov-question-analysis__answers" aria-label={texts.answers}>
      {answers.map(({ answer, withFormula, rawNumber, percentage, correct }, place) => {
        // Only an empty answer in the last place stands for those who gave none. An empty one
        // further up is an option without words: of "A", "" and "", the second goes to
        // `wordAnswer` and the third is the missing one.
        const isMissing = !answer && place === answers.length - 1
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two options may have the same text
          <li key={place} className={clsx(correct && 'mod-correct', isMissing && 'mod-missing')}>
            <span className="ov-question-analysis__answer">
              {withFormula ? (
                <SanitizedHtml text={withFormula} />
              ) : (
                <bdi>{isMissing ? texts.noAnswer : wordAnswer(item, answer)}</bdi>
              )}
              {correct && (
                <span className="ov-tag success">
                  <span className="p-icon-check" aria-hidden="true" />
                  {texts.correct}
                </span>
              )}
            </span>
            <span className="ov-num ov-muted">{rawNumber}</span>
            <b className="ov-num">{formatPercent(percentage)}</b>
            <span className="ov-bar">
              <i style={{ width: `${percentage}%` }} />
            </span>
          </li>
        )
      })}
    </ul>
  )
}

/**
 * A figure of null gets a dash, and the remark on too few takers replaces its help. A figure of 0
 * is a result and is printed.
 */
function Figures({ difficulty, discriminationValue }: QuestionDetails) {
  const texts = lang.report.itemAnalysis
  // `as const` keeps each row a tuple, so that `value` is typed as a number or null and not mixed
  // up with the texts.
  const figures = [
    [texts.difficulty, difficulty, texts.difficultyHelp],
    [texts.discrimination, discriminationValue, texts.discriminationHelp],
  ] as const
  return (
    <dl className="ov-question-analysis__figures">
      {figures.map(([name, value, help]) => (
        <div key={name}>
          <dt>{name}</dt>
          <dd className="ov-question-analysis__figure ov-num">{value === null ? '–' : formatFigure(value)}</dd>
          <dd className="ov-muted ov-small">{value === null ? texts.tooFewTakers : help}</dd>
        </div>
      ))}
    </dl>
  )
}

/** Some answers are stored in the same form in every language, or have no words. */
function wordAnswer({ typeLabel }: ListedItem, answer: string): string {
  if (typeLabel === 'CREATIVE') return lang.report.itemAnalysis.creativeAnswer
  if (typeLabel === 'NUMBER') return formatNumber(answer)
  if (typeLabel !== 'TRUE_FALSE') return answer || lang.core.utils.media
  return labelledOptions({ id: '', activityOptions: [{ id: '', optionText: answer }] })[0]?.optionText ?? answer
}
