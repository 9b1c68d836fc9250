import './feedback.css'
import { AttachedPicture } from '#assessment/views/AttachedPicture.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { VerdictMark } from '../../registry/learner/VerdictMark.tsx'
import type { AnswerLine } from './toLines.ts'

export function AnswerLines({ lines }: { lines: readonly AnswerLine[] }) {
  if (lines.length === 0) return null
  return (
    <ul className="ov-answer-lines">
      {lines.map(({ id, label, text, picture, status }) => (
        <li key={id}>
          {label && <b>{label}</b>}
          <div>
            {picture && <AttachedPicture url={picture} />}
            <SanitizedHtml isBlock text={text} />
          </div>
          <VerdictMark status={status} />
        </li>
      ))}
    </ul>
  )
}
