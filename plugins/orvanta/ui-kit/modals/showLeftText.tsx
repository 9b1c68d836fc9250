import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '../media/SanitizedHtml.tsx'
import { ask } from './ask.tsx'

/** Shows rich text that has no place any more, so that its writer can copy it; `message` says why it has none. */
export function showLeftText(text: string, message: string): void {
  const { title, hint } = lang.core.leftText
  const body = (
    <>
      <p>{message}</p>
      <p>{hint}</p>
      <div className="ov-left-text ov-card">
        <SanitizedHtml isBlock text={text} />
      </div>
    </>
  )
  const answers = [{ id: 'close', text: lang.elementModal.closeLabel, buttonType: 1 as const }]
  ask({ title, body, answers, staysUntilAnswered: true })
}
