/*
 * Runs the page of a dialog window. It fetches the question from the dialog service before
 * anything is rendered, then shows a message, a notice or the file dialog according to the
 * question's type. Answers go to the service, while cancelling, closing and Escape only close the
 * window.
 */
import { createRoot } from 'react-dom/client'
import type { DialogService } from '#host/dialogQuestions.ts'
import { atHeight } from '#host/windowRules.ts'
import '#ui-kit/styles/index.css'
import './dialog.css'
import '../../utils/watchKeysAndPresses.ts'
import '../../utils/pageLanguage.ts'
import { host } from '../../host.ts'
import { FileDialog } from './FileDialog.tsx'
import { MessageDialog } from './MessageDialog.tsx'
import { Notice } from './Notice.tsx'

const service = host.service<DialogService>('dialog')
const question = await service.question()
const ownWindow = host.windows.get(host.windowId)!

const close = () => ownWindow.close()
/**
 * Read once, since the width stays as the window was opened with; only y and the height follow the
 * contents.
 */
const { width } = ownWindow.getBounds()

/** The window takes the height of its contents, whenever that changes, and is seen only then. */
function followWithWindow(dialog: HTMLElement | null): void {
  if (!dialog) return
  const follow = () => {
    const place = ownWindow.getBounds()
    // Rounded up, so that contents of 240.3 pixels get 241 and lose nothing at the lower edge.
    const fitting = Math.ceil(dialog.getBoundingClientRect().height)
    const { bounds } = host.windows.screen.displayOf(place)
    const { y, height } = atHeight(place, fitting, bounds, question.type === 'notice')
    ownWindow.setBounds({ y, width, height })
    ownWindow.setShape([{ rect: { x: 0, y: 0, width, height: fitting }, radius: 18 }])
  }
  // The first call comes before show, so that the window doesn't appear at its old height and then
  // jump. The observer repeats it when the contents grow or shrink, for example when a refusal
  // appears.
  follow()
  new ResizeObserver(follow).observe(dialog)
  ownWindow.show()
  // A notice, or a question marked isUnasked, is shown without asking for the focus, so that it
  // doesn't draw the keys away from where the user is typing.
  if (question.type !== 'notice' && !('isUnasked' in question && question.isUnasked)) ownWindow.focus()
}

addEventListener('keydown', (event) => {
  if (event.key === 'Escape') close()
})
// An Enter that is held down for a moment answers only what stood there when it was pressed.
addEventListener('keydown', (event) => event.repeat && event.key === 'Enter' && event.preventDefault(), true)

createRoot(document.getElementById('app')!).render(
  <div ref={followWithWindow} className="dialog" style={{ width }} onPointerDown={handlePointerDidPress}>
    {question.type === 'message' ? (
      <MessageDialog question={question} onDidAnswer={service.answer} onDidClose={close} />
    ) : question.type === 'notice' ? (
      <Notice question={question} onDidPress={close} />
    ) : (
      <FileDialog question={question} service={service} onDidCancel={close} />
    )}
  </div>,
)

function handlePointerDidPress(event: React.PointerEvent): void {
  const target = event.target as Element
  // The header moves the window, except at its buttons, where a press has to remain a click.
  if (target.closest('.ov-modal-header') && !target.closest('button')) host.startDrag()
}
