/*
 * Draws the connections as SVG lines, the pending line while one is being pulled, and a delete
 * button on the marked line. Ends are looked up by bubble id at each render, so lines follow a
 * drag before anything is stored. A tap marks a line through the canvas state, which then brings
 * up the button.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { POLLING_CARD } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Point } from '#lesson/model/Component.ts'
import type { BubbleRecord, Connection } from '../model/BubbleRecord.ts'
import type { CanvasState } from './CanvasState.ts'
import { onCanvas } from './onCanvas.ts'
import { usePress } from './usePress.ts'

/**
 * The viewBox starts at negative coordinates, so places of bubbles go into the lines unchanged.
 * The button is HTML and needs onCanvas for its place.
 */
const { WIDTH, HEIGHT, WIDTH_D2, HEIGHT_D2 } = POLLING_CARD.CANVAS

interface LayerProps {
  canvas: CanvasState
  bubbles: readonly BubbleRecord[]
  connections: readonly Connection[]
}

/** The lines between bubbles, and the one that is being drawn. A tap on a line offers to delete it. */
export const BubbleConnectionsLayer = observer(function BubbleConnectionsLayer(props: LayerProps) {
  const { canvas, bubbles, connections } = props
  const { pin, liveCurrentDeleteConnection } = canvas
  // The dragged place goes first; the stored one would leave the line behind the finger.
  const placeOf = (id: string) => canvas.dragged.get(id) ?? bubbles.find((bubble) => bubble.id === id)
  const lines = connections.flatMap(({ id, start, end }) => {
    const [from, to] = [placeOf(start), placeOf(end)]
    // A connection with an end that is not among the bubbles is left out, as flatMap drops the
    // empty list.
    return from && to ? { id, from, to } : []
  })
  // Looked up among the drawn lines, so the button goes when its line does.
  const marked = lines.find(({ id }) => id === liveCurrentDeleteConnection)
  const pinned = pin && placeOf(pin.id)
  // Each connection is drawn twice, and just the second line carries the id, so that one takes the
  // tap. A press elsewhere in the layer finds no id and gets no handlers.
  const handlers = usePress((target) => {
    const id = target.getAttribute('data-connection-id')
    return id ? { onTap: () => canvas.onConnectionClicked(id) } : undefined
  })
  const { deleteConnection } = lang.presenter.pollCanvas
  return (
    <>
      <svg
        className="bubble-connections"
        viewBox={`${-WIDTH_D2} ${-HEIGHT_D2} ${WIDTH} ${HEIGHT}`}
        aria-hidden="true"
        {...handlers}
      >
        {lines.map(({ id, from, to }) => (
          <g key={id} className={clsx('bubble-connection', id === marked?.id && 'selected')}>
            <line {...between(from, to)} />
            <line {...between(from, to)} data-connection-id={id} />
          </g>
        ))}
        {pinned && (
          <g className="bubble-connection pending">
            <line {...between(pinned, pin.place)} />
            <circle cx={pin.place.x} cy={pin.place.y} r={12} />
          </g>
        )}
      </svg>
      {marked && (
        <button
          type="button"
          className="bubble-connection-delete button button-primary caution mod-icon mod-round p-icon-trash-o"
          style={onCanvas({ x: (marked.from.x + marked.to.x) / 2, y: (marked.from.y + marked.to.y) / 2 })}
          title={deleteConnection}
          aria-label={deleteConnection}
          onClick={() => canvas.onConnectionDelete(marked.id)}
        />
      )}
    </>
  )
})

const between = (from: Point, to: Point) => ({ x1: from.x, y1: from.y, x2: to.x, y2: to.y })
