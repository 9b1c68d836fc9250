/*
 * Lays out a polling card: connections, bubbles and the poll's placeholder lie inside the
 * viewport, while menu, help button and panels stand outside it. It holds no state of its own, but
 * observes the menu and the note in CanvasState and is drawn again when they change. The note
 * being written is merged into the bubbles first, so that the connections, the menu and the panels
 * work from the same list as the bubbles on the canvas.
 */
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '../IconButton.tsx'
import { Bubble, DISPLAY_MODES } from './bubbles/Bubble.tsx'
import { BubbleMenu } from './bubbles/BubbleMenu.tsx'
import { BubbleConnectionsLayer } from './canvas/BubbleConnectionsLayer.tsx'
import { BubbleViewport } from './canvas/BubbleViewport.tsx'
import type { CanvasState } from './canvas/CanvasState.ts'
import type { CanvasContent } from './model/buildComponents.ts'
import { CanvasPanels } from './panels/CanvasPanels.tsx'

interface ManagerProps extends Pick<CanvasContent, 'bubbles' | 'connections'> {
  canvas: CanvasState
  isPreviewMode: boolean
  disableSecondaryPolls: boolean
  showNames: boolean
  pollPlaceholder: ReactNode
}

/** The canvas of a polling card with all that stands on and over it. */
export const PollingCardManager = observer(function PollingCardManager(props: ManagerProps) {
  const { canvas, connections, isPreviewMode, disableSecondaryPolls, showNames } = props
  const { menu, note } = canvas
  const bubbles = withNote(props.bubbles, note)
  // The menu knows its bubble only by id. Once that bubble has gone from the list, nothing is
  // found and no menu is drawn.
  const withMenu = bubbles.find(({ id }) => id === menu?.id)
  // This holds for every bubble but the note being written. Read-only bubbles have no pin, so no
  // connection can be started from them.
  const restingMode = isPreviewMode ? DISPLAY_MODES.READ_ONLY : DISPLAY_MODES.COMPACT
  return (
    <div className="polling-card-manager">
      <BubbleViewport canvas={canvas}>
        <BubbleConnectionsLayer {...{ canvas, bubbles, connections }} />
        {bubbles.map((bubble) => (
          <Bubble
            key={bubble.id}
            {...{ bubble, canvas, showNames }}
            displayMode={bubble === note ? DISPLAY_MODES.EDIT : restingMode}
            menuVisible={bubble === withMenu}
          />
        ))}
        {props.pollPlaceholder}
      </BubbleViewport>
      {menu && withMenu && <BubbleMenu {...{ canvas, menu, isPreviewMode, disableSecondaryPolls }} bubble={withMenu} />}
      {!isPreviewMode && (
        <IconButton
          look="polling-card-help button-secondary mod-round p-icon-question"
          label={lang.presenter.pollCanvas.help}
          onClick={() => canvas.openPanel('help')}
        />
      )}
      <CanvasPanels {...{ canvas, bubbles, showNames, isPreviewMode }} />
    </div>
  )
})

/** The note that is being written stands in for its stored form, if it has one. */
function withNote(bubbles: ManagerProps['bubbles'], note: CanvasState['note']): ManagerProps['bubbles'] {
  if (!note) return bubbles
  // The note itself goes into the list, not a copy, because the edit mode above is given by
  // comparing identity.
  const shown = bubbles.map((bubble) => (bubble.id === note.id ? note : bubble))
  // A note that isn't stored yet matches no id and goes to the end: with bubbles a and b, note b
  // gives a, note, and note c gives a, b, note.
  return shown.includes(note) ? shown : [...shown, note]
}
