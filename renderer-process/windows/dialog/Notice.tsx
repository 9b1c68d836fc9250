import type { NoticeQuestion } from '#host/dialogQuestions.ts'

/** Tells what has happened; a press puts it away before its time. */
export function Notice({ question, onDidPress }: { question: NoticeQuestion; onDidPress: () => void }) {
  return (
    <div role="status" className="dialog__notice" onPointerUp={onDidPress}>
      <img alt="" src="../../../assets/ovp-wheel-logo.png" />
      <strong>{question.title}</strong>
      {/* Paths break between their folders. */}
      <p className="dialog__message">{question.message.replaceAll(/[\\/]/g, '$&\u200b')}</p>
    </div>
  )
}
