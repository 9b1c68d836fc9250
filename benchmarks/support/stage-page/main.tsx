/*
 * Reads two counts from the page's address and fills the `stage` element with a React card stage
 * of generated components, or with a plain canvas when both are zero. On the stage, an edit goes
 * through the controller, whose change notice queues another `draw`, and that reads the card and
 * the selection from the controller again. What a driver of the page may want to read hangs on
 * `window`: the list of latencies and the card as last drawn.
 */
import '#ui-kit/styles/index.css'
import { createRoot } from 'react-dom/client'
import { lang } from '#foundation/locale/lang.ts'
import { LocalLessonEditingController } from '#lesson/commands/LocalLessonEditingController.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { CardStage } from '#lesson/stage/card/CardStage.tsx'
import { Brush } from '#lesson/stage/ink/Brush.ts'
import { root as texts } from '#strings/root.ts'

/** The builder's stage with `?strokes=` of ink or `?shapes=` on its card; with neither, a bare canvas to write on. */

const query = new URLSearchParams(location.search)
/**
 * An absent parameter gives `Number(null)`, which is 0 and counts as not asked for. If both are
 * given, `strokes` decides the number and the kind of components.
 */
const [strokes, shapes] = [Number(query.get('strokes')), Number(query.get('shapes'))]
const holder = document.getElementById('stage')!
const latencies: number[] = []
Object.assign(window, { latencies })
Object.assign(lang, texts)

// A message posted from a frame's callback comes once that frame is painted.
const noteLatency = ({ buttons, timeStamp }: PointerEvent) => {
  // Moves without a pressed button draw nothing, so they would only dilute the latencies.
  if (!buttons) return
  const { port1, port2 } = new MessageChannel()
  // An event's `timeStamp` and `performance.now()` count from the same origin, so the difference
  // is the milliseconds since the input.
  port1.onmessage = () => latencies.push(performance.now() - timeStamp)
  requestAnimationFrame(() => port2.postMessage(null))
}
if (!shapes) addEventListener('pointermove', noteLatency)

if (strokes || shapes)
  showStage(Array.from({ length: strokes || shapes }, (_, index) => (strokes ? scribble : shape)(index)))
else showBareCanvas()

function showStage(components: NewComponent[]): void {
  const root = createRoot(holder)
  const lesson = openLesson({ id: 'lesson', cards: [{ type: 'SEGMENT' }, { id: 'card', type: 'TEACHER', components }] })
  // The microtask lets the synchronous code that reported the change run to its end before `draw`
  // reads the controller.
  const controller = new LocalLessonEditingController({ lesson, onChange: () => queueMicrotask(draw) })
  controller.cardSelect({ cardId: 'card', replaceSelection: true })
  draw()

  function draw(): void {
    const card = controller.getCurrentCard()
    Object.assign(window, { card })
    root.render(
      <CardStage
        cards={[card]}
        selectedCard={card}
        selectedComponents={controller.getCurrentComponents()}
        annotateEnable={strokes > 0}
        onCardEvent={controller.handleCardEvent}
        onComponentEvent={controller.handleComponentEvent}
      />,
    )
  }
}

function showBareCanvas(): void {
  const canvas = Object.assign(document.createElement('canvas'), { width: 1376, height: 1032 })
  canvas.style.margin = 'auto'
  const context = holder.appendChild(canvas).getContext('2d')!
  canvas.addEventListener('pointermove', ({ buttons, offsetX, offsetY, movementX, movementY }) => {
    if (!buttons) return
    context.beginPath()
    // Each move draws only its own piece: at x 100 after a movement of 4, the line goes from 96 to
    // 100.
    context.moveTo(offsetX - movementX, offsetY - movementY)
    context.lineTo(offsetX, offsetY)
    context.stroke()
  })
}

/** A written letter's worth of ink. */
function scribble(index: number): NewComponent {
  // Forty strokes to a row: stroke 41 is the second in the second row, at left 29 and top 38.
  const [left, top] = [10 + (index % 40) * 19, 15 + Math.floor(index / 40) * 23]
  const brush = new Brush({ mode: 'PEN', fill: '#1b57f2', width: 1, fine: 0, opacity: 1 }, { x: left, y: top })
  // Thirty half-pixel steps make a wave 15 wide and at most 16 high, which fits the grid of 19 by
  // 23. The index shifts the phase, so that neighbours differ.
  for (let step = 1; step <= 30; step++) brush.moveTo({ x: left + step / 2, y: top + 8 * Math.sin(step / 2 + index) })
  return { ...brush.finish(), id: `stroke${index}`, ordinal: index }
}

function shape(index: number): NewComponent {
  const box = { left: 10 + (index % 20) * 39, top: 10 + Math.floor(index / 20) * 39, width: 30, height: 30 }
  // Indexes 2, 5 and 8 become texts; of the others, the odd ones are stars and the even ones
  // rectangles.
  const isText = index % 3 === 2
  return {
    id: `shape${index}`,
    type: isText ? 'text' : 'shape',
    ordinal: index,
    styles: { ...box, fill: '#f2a93b', stroke: '#222', strokeWidth: 1 },
    blob: isText ? { content: `<p>${index}</p>` } : { url: index % 2 ? 'star' : 'rect' },
  }
}
