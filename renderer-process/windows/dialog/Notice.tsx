import type { NoticeQuestion } from '#host/dialogQuestions.ts'

/** Tells what has happened; a press puts it away before its time. */
export function Notice({ question, onDidPress }: { question: NoticeQuestion; onDidPress: () => void }) {
  return (
    <div role="status" className="dialog__notice" onPointerUp={onDidPress}>
      <strong>{question.title}</strong>
      <p className="dialog__message">{question.message}</p>
    </div>
  )
}
