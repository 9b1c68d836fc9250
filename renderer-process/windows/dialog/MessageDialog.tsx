import type { MessageQuestion } from '#host/dialogQuestions.ts'

export interface MessageDialogProps {
  question: MessageQuestion
  onDidAnswer: (button: number) => void
  onDidClose: () => void
}

/** The buttons stand as their caller ordered them; the act that the dialog is about is the filled one. */
export function MessageDialog({ question, onDidAnswer, onDidClose }: MessageDialogProps) {
  const { title, message, buttons, act = buttons.length - 1, closeText } = question
  return (
    <div role="alertdialog" aria-labelledby="title" aria-describedby="message">
      <header className="ov-modal-header">
        <h2 id="title">{title}</h2>
        <button
          type="button"
          className="button button-tertiary mod-icon dialog__close"
          aria-label={closeText}
          onClick={onDidClose}
        >
          <span className="p-icon-times" aria-hidden="true" />
        </button>
      </header>
      <p id="message" className="ov-modal-body dialog__message">
        {message}
      </p>
      <footer className="ov-modal-actions">
        {buttons.map((button, index) => (
          <button
            key={button}
            type="button"
            className={`button ${index === act ? 'button-primary' : 'button-secondary'}`}
            // biome-ignore lint/a11y/noAutofocus: the dialog has the whole window, and its keys must work at once
            autoFocus={index === act}
            onClick={() => onDidAnswer(index)}
          >
            {button}
          </button>
        ))}
      </footer>
    </div>
  )
}
