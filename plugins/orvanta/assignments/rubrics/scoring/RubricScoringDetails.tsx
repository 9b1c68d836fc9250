/*
 * Draws a rubric as a table in which one rating is chosen for each criterion by radio button, with
 * comments on single criteria and on the whole. The grading comes in as a prop; choices and typed
 * text go out through callbacks and show once the owner passes a new grading. The only state held
 * here is whether the comment column is hidden. RubricScoringDetails finds the levels and hands
 * them to a GradedRow for each criterion that rowsOf gives, and both draw them with Level.
 */
import { countText } from '#assessment/builder/tree/countText.ts'
import { formatNumber } from '#foundation/locale/formatNumber.ts'
import '../rubrics.css'
import clsx from 'clsx'
import { useId, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { hasContent, plainText } from '#question-types/rules/plainText.ts'
import { LONGEST_NOTES } from '#tenant-server/contract/assignments.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import {
  emptyGrading,
  type Rubric,
  type RubricCriterion,
  type RubricGrading,
  type RubricRating,
} from '../model/Rubric.ts'
import { gradeOf, rowsOf } from '../model/rubricPoints.ts'

/**
 * The radios are enabled by onRatingSelect alone, so the owner of a sheet that is only for reading
 * leaves it out. The total is not worked out here either, but must be passed along with each new
 * grading.
 */
export interface RubricScoringDetailsProps {
  rubric?: Rubric
  rubricGrading?: RubricGrading
  /** -1 shows no total. */
  totalPoints?: number | null
  /** It can only be read. */
  studentView?: boolean
  /** Without it no rating can be chosen. */
  onRatingSelect?: (criterion: RubricCriterion, ratingId: string) => void
  onCriteriaCommentsChange?: (criterion: RubricCriterion, text: string) => void
  onRubricCommentsChange?: (text: string) => void
  onClose?: () => void
}

/** A rubric as a grading sheet. It changes nothing itself: its owner gives it the new grading. */
export function RubricScoringDetails(props: RubricScoringDetailsProps) {
  // A total of null keeps the label but shows no number, which differs from both 0 and the default
  // of -1. The empty grading spares the reads below a check; the rows get the prop as it came,
  // which gradeOf accepts even when undefined.
  const { rubric = {}, rubricGrading: grading = emptyGrading(), totalPoints = -1, studentView, onClose } = props
  const texts = lang.assignment.scoring.rubric
  const [hidesComments, setHidesComments] = useState(false)
  // Students have no button for the column: it shows as soon as one criterion has a comment. For
  // everyone else the button alone decides.
  const commentsHidden = studentView ? !grading.criteriaGradeDTOs.some((one) => one.criteriaComments) : hidesComments
  // In advanced mode the ratings have points of their own, so there are no shared levels and the
  // header row stays without cells. Otherwise a row's ratings are matched to these levels by
  // column, which needs both lists in the same order.
  const levels = rubric.advanced ? [] : (rubric.criteriaList?.find(({ header }) => header)?.ratingList ?? [])
  return (
    <section className="panel-container rubric-details" aria-label={rubric.name}>
      <div className="panel-header">
        <h2 className="panel-header-title" dir="auto">
          {rubric.name}
        </h2>
        {!studentView && (
          <Button
            buttonType={3}
            text={commentsHidden ? texts.showComments : texts.hideComments}
            action={() => setHidesComments(!hidesComments)}
          />
        )}
        {onClose && <IconButton icon="p-icon-times" label={lang.elementModal.closeLabel} onClick={onClose} />}
      </div>
      <div className="panel-body">
        <div className="scoring-details" hidden={studentView}>
          <p>{props.onRatingSelect && texts.rubricRatingSelectionHelpMsg}</p>
          {totalPoints !== -1 && (
            <p className="total-score" aria-live="polite">
              {texts.totalScore} <b className="score ov-num">{totalPoints !== null && formatNumber(totalPoints)}</b>
            </p>
          )}
        </div>
        <div className="rubrics-wrapper">
          <div className={clsx('rubric-wrapper-inner', commentsHidden && 'comments-hidden')}>
            <table className="rubric-table mod-grading">
              <thead>
                <tr>
                  <th className="criteria">{texts.criteriaHeader}</th>
                  <th className="performance-cell">
                    <span>{texts.performanceHeader}</span>
                    <table className="performance-table" role="presentation">
                      <tbody>
                        <tr>
                          {levels.map((level) => (
                            <td key={level.id} className="performance">
                              <Level level={level} />
                            </td>
                          ))}
                        </tr>
                      </tbody>
                    </table>
                  </th>
                  <th className={clsx('criteria-comments-col', commentsHidden && 'hidden')}>
                    {texts.criteriaCommentsHeader}
                  </th>
                </tr>
              </thead>
              <tbody>
                {rowsOf(rubric).map((criterion) => (
                  <GradedRow key={criterion.id} {...props} {...{ criterion, levels, commentsHidden }} />
                ))}
              </tbody>
            </table>
          </div>
        </div>
        <div className="rubric-comments" hidden={studentView && !grading.rubricComments}>
          {studentView ? (
            <>
              <h3>{texts.rubricCommentsLabel}</h3>
              <p dir="auto">{grading.rubricComments}</p>
            </>
          ) : (
            <TextField
              isMultiline
              label={texts.rubricCommentsLabel}
              maxLength={LONGEST_NOTES}
              value={grading.rubricComments ?? ''}
              onChange={(text) => props.onRubricCommentsChange?.(text)}
            />
          )}
        </div>
      </div>
    </section>
  )
}

export default RubricScoringDetails

/**
 * The levels and commentsHidden are worked out once for the whole sheet, so that its header and
 * its rows agree on the columns.
 */
interface GradedRowProps extends RubricScoringDetailsProps {
  criterion: RubricCriterion
  levels: RubricRating[]
  commentsHidden: boolean
}

function GradedRow({
  criterion,
  levels,
  commentsHidden,
  rubricGrading,
  studentView,
  onRatingSelect,
  ...props
}: GradedRowProps) {
  // Radios with the same name exclude each other. An id for each row keeps a choice in one
  // criterion from clearing the choice in another, also when two sheets are on one page.
  const group = useId()
  // Undefined while the criterion has no grade. The comment field stays disabled until then,
  // because a comment is held in the criterion's grade and would have no place without one.
  const grade = gradeOf(rubricGrading, criterion)
  // Prefers the text meant for the present reader and falls back on the other, so a student sees
  // the teacher's text where there is none for students. When neither has content the result is
  // undefined, and the criteria cell draws a space instead.
  const textOf = ({ teacherText, studentText }: RubricRating) =>
    (studentView ? [studentText, teacherText] : [teacherText, studentText]).find(hasContent)
  // The texts may hold markup, which has no meaning inside an aria-label, so the radio group and
  // the comment field are named by the plain text.
  const name = plainText(textOf(criterion))
  const commentLabel = stringFormat(lang.assignment.scoring.rubric.criteriaCommentLabel, name)
  return (
    <tr className="teacher-row">
      <td className="criteria">
        <SanitizedHtml isBlock text={textOf(criterion) ?? '&nbsp;'} />
      </td>
      <td className="performance-cell">
        <div role="radiogroup" aria-label={name}>
          <table className="performance-table" role="presentation">
            <tbody>
              <tr>
                {criterion.ratingList?.map((rating, column) => {
                  // Without a grade this compares with undefined, so no rating that has an id is
                  // checked. The radio follows the grading and not the click: if the owner ignores
                  // onRatingSelect, the old choice stays.
                  const isChosen = rating.id === grade?.rubricCriteriaRatingSelected.id
                  return (
                    <td key={rating.id} className={clsx('performance-cell', isChosen && 'state-active')}>
                      <label className="ov-rubric-rating">
                        <input
                          type="radio"
                          className="ov-covering-input"
                          name={group}
                          checked={isChosen}
                          disabled={!onRatingSelect}
                          onChange={() => onRatingSelect?.(criterion, rating.id!)}
                        />
                        <span className={clsx('ov-rubric-rating__level', levels[column] && 'mod-repeated')}>
                          <Level level={levels[column] ?? { value: rating.value }} />
                        </span>
                        <SanitizedHtml isBlock text={textOf(rating)} />
                        {isChosen && <span className="p-icon-check-circle" aria-hidden />}
                      </label>
                    </td>
                  )
                })}
              </tr>
            </tbody>
          </table>
        </div>
      </td>
      <td className={clsx('criteria-comments-col', commentsHidden && 'hidden')}>
        {studentView ? (
          grade?.criteriaComments
        ) : (
          <textarea
            className="form-control"
            dir="auto"
            rows={1}
            aria-label={commentLabel}
            placeholder={lang.assignment.scoring.rubric.criteriaCommentsHeader}
            maxLength={LONGEST_NOTES}
            disabled={!grade}
            value={grade?.criteriaComments ?? ''}
            onChange={({ target }) => props.onCriteriaCommentsChange?.(criterion, target.value)}
          />
        )}
      </td>
    </tr>
  )
}

/** A level without a name says its points also when they are 0. */
function Level({ level: { teacherText, value = 0 } }: { level: RubricRating }) {
  // A level named "Good" with 0 points shows just its name. Advanced rows pass a level that has
  // only a value, so a cell worth 0 there still shows its points.
  return (
    <>
      <SanitizedHtml textFriendly text={teacherText} />
      {(value !== 0 || !hasContent(teacherText)) && (
        <small className="ov-num">{countText(value, lang.assessmentBuilder.counts.points)}</small>
      )}
    </>
  )
}
