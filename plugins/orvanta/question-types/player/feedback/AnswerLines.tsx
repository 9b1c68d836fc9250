/*
 * Draws the lines of an answer or of a key as a list: an optional label and picture, the rich
 * text, folded when it is long, and a mark for the status. Lines come ready-made from the caller,
 * and their ids serve as the list's keys.
 */
import './feedback.css'
import { AttachedPicture } from '#assessment/views/AttachedPicture.tsx'
import { Folded } from '#ui-kit/elements/Folded.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { VerdictMark } from '../../registry/learner/VerdictMark.tsx'
import type { AnswerLine } from './toLines.ts'

/** Most essays are shorter: only what would fill several screens is folded. */
const LINES_OF_LONG_ANSWER = 30

export function AnswerLines({ lines }: { lines: readonly AnswerLine[] }) {
  // Without lines no empty list is left on the page.
  if (lines.length === 0) return null
  return (
    <ul className="ov-answer-lines">
      {lines.map(({ id, label, text, picture, status }) => (
        <li key={id}>
          {label && <b>{label}</b>}
          <div>
            {picture && <AttachedPicture url={picture} />}
            <Folded content={text} lines={LINES_OF_LONG_ANSWER}>
              <SanitizedHtml isBlock text={text} />
            </Folded>
          </div>
          <VerdictMark status={status} />
        </li>
      ))}
    </ul>
  )
}
