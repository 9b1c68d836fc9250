import { createRoot } from 'react-dom/client'
import type { DialogService } from '#host/dialogQuestions.ts'
import '#ui-kit/styles/index.css'
import './dialog.css'
import '../../utils/pageLanguage.ts'
import { host } from '../../host.ts'
import { FileDialog } from './FileDialog.tsx'
import { MessageDialog } from './MessageDialog.tsx'

const service = host.service<DialogService>('dialog')
const question = await service.question()
const ownWindow = host.windows.get(host.windowId)!

/** The window takes the height of its contents and is seen only then. */
function fitWindow(dialog: HTMLElement | null): void {
  if (!dialog) return
  const { x, y, width, height } = ownWindow.getBounds()
  const fitting = Math.ceil(dialog.getBoundingClientRect().height)
  ownWindow.setBounds({ x, y: Math.max(0, y + (height - fitting) / 2), width, height: fitting })
  ownWindow.setShape([{ rect: { x: 0, y: 0, width, height: fitting }, radius: 18 }])
  ownWindow.show()
  ownWindow.focus()
}

addEventListener('keydown', (event) => {
  if (event.key === 'Escape') ownWindow.close()
})

createRoot(document.getElementById('app')!).render(
  <div ref={fitWindow} className="dialog" onPointerDown={handlePointerDidPress}>
    {question.type === 'message' ? (
      <MessageDialog question={question} onDidAnswer={service.answer} />
    ) : (
      <FileDialog question={question} service={service} onDidCancel={() => ownWindow.close()} />
    )}
  </div>,
)

function handlePointerDidPress(event: React.PointerEvent): void {
  if ((event.target as Element).closest('.ov-modal-header')) host.startDrag()
}
