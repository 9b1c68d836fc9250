/*
 * Turns the canvas's panel state into the one panel to render: help, drawing, picture chooser or
 * preview. The lingering copy decides which panel is shown, while active follows the state itself
 * and turns false as soon as the panel is closed, so that it can fade out. Drawings and
 * attachments go back into the note through fillNote.
 */
import { observer } from 'mobx-react-lite'
import { Suspense } from 'react'
import type { Attachment } from '#drive/choosers/ResourceModal.tsx'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { CanvasState } from '../canvas/CanvasState.ts'
import { useLingering } from '../canvas/useLingering.ts'
import type { BubbleRecord } from '../model/BubbleRecord.ts'
import { BubblePreviewPanel } from './BubblePreviewPanel.tsx'
import { BubbleScribblePanel } from './BubbleScribblePanel.tsx'
import { PollingHelpPanel } from './PollingHelpPanel.tsx'

/**
 * Imported apart from this module. The Suspense around it shows nothing until it has arrived.
 */
const ResourceAttachmentPanel = lazyPart(() => import('#drive/choosers/ResourceAttachmentPanel.tsx'))

const PICTURES = { objectTypes: ['GIF', 'ANIMATEDGIF', 'JPEG', 'JPG', 'PNG'] }

interface PanelsProps {
  canvas: CanvasState
  bubbles: readonly BubbleRecord[]
  showNames: boolean
  isPreviewMode: boolean
}

/** The one panel that is open over a polling card's canvas, or is just closing. */
export const CanvasPanels = observer(function CanvasPanels({ canvas, bubbles, showNames, isPreviewMode }: PanelsProps) {
  const panel = useLingering(canvas.panel)
  const overlay = { active: canvas.panel !== undefined, onClose: canvas.closePanel }
  // A student may send another drawing while the first one is shown.
  const bubble = bubbles.find(({ id }) => id === panel?.bubble?.id) ?? panel?.bubble
  // Exactly one attachment is taken; none or several change nothing. One with an objectId becomes
  // the note's image whatever its type is, and without an objectId only a link counts.
  const handleSubmitResourcePanel = ([item, ...more]: Attachment[]) => {
    if (!item || more.length > 0) return
    if (item.objectId) canvas.fillNote({ image: item.objectId })
    else if (item.type === 'link') canvas.fillNote({ type: 'link', title: item.title, url: item.url })
  }
  // Help has no need of a bubble, so it comes before the check that asks for one.
  if (panel?.name === 'help') return <PollingHelpPanel {...overlay} />
  if (!panel || !bubble) return null
  // The drawing panel holds on to its first card, so the key gives another bubble a new panel.
  // Without it the earlier drawing would go on under the new bubble.
  if (panel.name === 'scribble')
    return (
      <BubbleScribblePanel key={bubble.id} {...overlay} bubble={bubble} onDone={(card) => canvas.fillNote({ card })} />
    )
  if (panel.name === 'attachment') {
    return (
      <Suspense>
        <ResourceAttachmentPanel
          hideWebUrlTab
          showPanel={overlay.active}
          filter={PICTURES}
          onPanelCancel={canvas.closePanel}
          onPanelSubmit={handleSubmitResourcePanel}
        />
      </Suspense>
    )
  }
  return (
    <BubblePreviewPanel
      {...{ ...overlay, bubble, showNames }}
      viewportBounds={canvas.view.size}
      onAddToLesson={isPreviewMode ? undefined : () => canvas.onPreviewPanelAddToLesson(bubble)}
    />
  )
})
