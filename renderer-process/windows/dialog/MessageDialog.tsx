import type { MessageQuestion } from '#host/dialogQuestions.ts'

export interface MessageDialogProps {
  question: MessageQuestion
  onDidAnswer: (button: number) => void
}

/** The buttons stand as their caller ordered them; the last one is the act that the dialog is about. */
export function MessageDialog({ question, onDidAnswer }: MessageDialogProps) {
  const { title, message, buttons } = question
  const last = buttons.length - 1
  return (
    <div role="alertdialog" aria-labelledby="title" aria-describedby="message">
      <header className="ov-modal-header">
        <h2 id="title">{title}</h2>
      </header>
      <p id="message" className="ov-modal-body dialog__message">
        {message}
      </p>
      <footer className="ov-modal-actions">
        {buttons.map((button, index) => (
          <button
            key={button}
            type="button"
            className={`button ${index === last ? 'button-primary' : 'button-secondary'}`}
            // biome-ignore lint/a11y/noAutofocus: the dialog has the whole window, and its keys must work at once
            autoFocus={index === last}
            onClick={() => onDidAnswer(index)}
          >
            {button}
          </button>
        ))}
      </footer>
    </div>
  )
}
