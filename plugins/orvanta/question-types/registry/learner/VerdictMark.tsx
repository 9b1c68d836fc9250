import './verdict.css'
import { lang } from '#foundation/locale/lang.ts'

/** Right or wrong, as a shape and a word. Any other status draws nothing. */
export function VerdictMark({ status }: { status?: string }) {
  if (status !== 'CORRECT' && status !== 'INCORRECT') return null
  return (
    <span
      className={`ov-verdict-mark ${status === 'CORRECT' ? 'p-icon-check-circle' : 'p-icon-times-circle'}`}
      role="img"
      aria-label={lang.assessmentQuestion[status === 'CORRECT' ? 'correct' : 'incorrect']}
    />
  )
}
