/*
 * Shows a fixed warning in place of a question that can't be displayed.
 */
import { lang } from '#foundation/locale/lang.ts'

export default function UnsupportedBody() {
  return (
    <p className="alert alert-warning">
      <span className="p-icon-warning" aria-hidden="true" />
      {lang.assessmentQuestion.unsupported}
    </p>
  )
}
