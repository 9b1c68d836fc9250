import { z } from 'zod'
import { isValidScore, takesMarks } from '#assignments/assignments/services/effectiveScore.ts'
import { rowsOf, rubricScore } from '#assignments/rubrics/model/rubricPoints.ts'
import { ASSIGNMENT_REFUSALS, LONGEST_NOTES } from '../../../contract/assignments.ts'
import { id, loadedOn } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import type { Store } from '../../store/Store.ts'
import { richText } from './assignments.ts'
import type { Grading } from './records.ts'
import type { OpenResponse } from './rights.ts'
import { gradingToWire } from './toWire.ts'

const comment = z.string().max(LONGEST_NOTES).optional()
const GRADE = z.object({
  criteriaComments: comment,
  rubricCriteria: z.object({ id }),
  rubricCriteriaRatingSelected: z.object({ id }),
})

export const SCORE_UPDATE = {
  studentAssignmentId: id.optional(),
  groupAssignmentId: id.optional(),
  // A teacher may send back the student's whole text, with corrections in it.
  notes: richText.optional(),
  totalScore: z.union([z.number(), z.literal('')]).nullish(),
  scoreOverride: z.boolean().optional(),
  overrideReason: comment,
  keepsScore: z.boolean().optional(),
  lastUpdatedOn: loadedOn,
  rubricGradeDTO: z.object({ criteriaGradeDTOs: z.array(GRADE).max(200), rubricComments: comment }).optional(),
}

type Update = Read<typeof SCORE_UPDATE>

/** Feedback can be given at any time; score and grading once the work is turned in or its assignment is closed. */
export function scoreResponse(db: Store, open: OpenResponse, sent: Update): void {
  const { tracker, response } = open
  const isOver = takesMarks(tracker, response)
  const givesScore = typeof sent.totalScore === 'number' || !!sent.rubricGradeDTO?.criteriaGradeDTOs.length
  if (givesScore && !isOver) throw refusal(409, ASSIGNMENT_REFUSALS.notTurnedIn)
  db.together(() => {
    if (sent.notes !== undefined)
      db.run('UPDATE assignment_response SET notes = ? WHERE id = ?', cleanRichText(sent.notes), response.id)
    if (!isOver || (sent.totalScore === undefined && !sent.rubricGradeDTO)) return
    // A score from before the work was given back stays beside ratings that give no other.
    const isScored = typeof sent.totalScore === 'number' || tracker.rubricMaxScore === tracker.maxScore
    if (tracker.maxScore && sent.totalScore !== undefined && (isScored || !response.isEarlier))
      storeScore(db, open, sent)
    if (sent.rubricGradeDTO && !response.groupResponseId) storeGrading(db, open, sent.rubricGradeDTO)
    if (isScored) settleEarlierScores(db, response, sent.keepsScore)
  })
}

/**
 * What a group's members had of their own before the work was given back counts again with the group's score that is kept.
 * A new one of the group takes its place.
 */
function settleEarlierScores(db: Store, { id }: OpenResponse['response'], keepsScore = false): void {
  const forget = `UPDATE assignment_response SET typed_score = NULL, score_override = 0, override_reason = ''
    WHERE group_response_id = ? AND earlier_score = 1`
  if (!keepsScore) db.run(forget, id)
  db.run('UPDATE assignment_response SET earlier_score = 0 WHERE id = ? OR group_response_id = ?', id, id)
}

function storeScore(db: Store, { tracker, response }: OpenResponse, sent: Update): void {
  // Where a rubric or a group gives the score, one that is sent counts only as an override.
  const isDerived = response.groupResponseId !== null || (tracker.rubricMaxScore ?? 0) > 0
  const score = typeof sent.totalScore === 'number' && (sent.scoreOverride || !isDerived) ? sent.totalScore : null
  if (score !== null && !isValidScore(score, tracker.maxScore ?? 0))
    throw refusal(400, ASSIGNMENT_REFUSALS.score).at('totalScore')
  const isOverride = isDerived && score !== null
  db.run(
    'UPDATE assignment_response SET typed_score = ?, score_override = ?, override_reason = ? WHERE id = ?',
    ...[score, Number(isOverride), sent.scoreOverride ? (sent.overrideReason ?? '') : '', response.id],
  )
}

function storeGrading(db: Store, { tracker, response }: OpenResponse, sent: NonNullable<Update['rubricGradeDTO']>) {
  const { rubric } = tracker
  const grades = sent.criteriaGradeDTOs.map((grade) => ({
    criterionId: grade.rubricCriteria.id,
    ratingId: grade.rubricCriteriaRatingSelected.id,
    comment: grade.criteriaComments ?? '',
  }))
  const rows = rubric ? rowsOf(rubric) : []
  const fitting = rows.filter((row) =>
    grades.some(
      ({ criterionId, ratingId }) => criterionId === row.id && row.ratingList?.some((one) => one.id === ratingId),
    ),
  )
  if (fitting.length < grades.length) throw refusal(409, ASSIGNMENT_REFUSALS.rubricChanged)
  if (!rubric) return
  const grading: Grading = { grades, comments: sent.rubricComments ?? '' }
  const sql = 'INSERT OR REPLACE INTO assignment_grading VALUES (?, ?, ?)'
  db.run(sql, response.id, JSON.stringify(grades), grading.comments)
  const score = rubricScore(rubric, gradingToWire(rubric, grading))
  db.run('UPDATE assignment_response SET rubric_score = ? WHERE id = ?', score, response.id)
}
