/*
 * Shows a graph calculator on a card, or a web page in its place when the component's blob has an
 * address. The stored properties go through `readGraphState` and each line's text through
 * `readLine`, and the resulting curves go to the graph with the view. On the way back typed lines
 * wait in a draft, and `store` sends the whole state as one update event. A stored change lasts
 * only once the lesson hands back a model with new properties.
 */
import './calculator.css'
import clsx from 'clsx'
import { useImperativeHandle, useMemo, useRef } from 'react'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { THUMB_MODES } from '#lesson/stage/card/modes.ts'
import { flushPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { Transform } from '#lesson/stage/geometry/Transform.ts'
import { pageAddress } from '#lesson/stage/views/addresses.ts'
import type { InstrumentProps } from '#lesson/stage/views/CardTool.tsx'
import { WebContentView } from '#lesson/stage/views/WebContentView.tsx'
import { Graph } from './Graph.tsx'
import { type GraphState, type Line, readGraphState } from './graphState.ts'
import { IconButton } from './IconButton.tsx'
import { LineEditor } from './LineEditor.tsx'
import { LineRow } from './LineRow.tsx'
import { LiveGraph } from './LiveGraph.tsx'
import { readLine } from './readLine.ts'
import { useDraft } from './useDraft.ts'

/**
 * Taken off the card's width, so a card 800 wide leaves the graph 500. The graph's sides are held
 * between 1 and 4000, so a card narrower than the panel gives no zero or negative width.
 */
const PANEL_WIDTH = 300

/** The graph calculator, or the page of one from the drive. Presses and keys in it are its own, never the stage's. */
export default function Calculator({ ref, ...view }: InstrumentProps) {
  const { model, cardId, editable, onComponentEvent } = view
  const { w, h, viewStyles } = Transform.fromFundaraStyles(model.styles)
  const address = pageAddress(model.blob.url, view.urlPrefix)
  useImperativeHandle(ref, () => ({ requestScreenshot: async () => flushPendingChanges() }), [])

  function remove(): void {
    // Sent first, a pending edit comes before the removal and not for a component that is already
    // gone.
    flushPendingChanges()
    onComponentEvent({ src: view, type: COMPONENT_EVENT.REMOVE, data: { cardId, component: model } })
  }

  return (
    <fieldset
      className={clsx('ov-calculator', editable && 'ov-live-content')}
      style={viewStyles}
      aria-label={lang.tools.calculator.name}
      tabIndex={editable ? -1 : undefined}
      onKeyDown={(event) => event.stopPropagation()}
    >
      {address ? (
        <WebContentView
          url={address}
          interactiveEnable={editable || view.interactiveEnable}
          isThumbnail={THUMB_MODES.has(view.mode)}
        />
      ) : (
        <Plotter
          {...view}
          width={Math.min(4000, Math.max(1, w - PANEL_WIDTH))}
          height={Math.min(4000, Math.max(1, h))}
        />
      )}
      {editable && (
        <IconButton
          icon="p-icon-trash-o"
          className="mod-close"
          name={lang.cardTools.calculator.remove}
          onClick={remove}
        />
      )}
    </fieldset>
  )
}

/** Its size is the graph's. */
function Plotter(props: Omit<InstrumentProps, 'ref'>) {
  const { model, cardId, editable, width, height, onComponentEvent } = props
  const { properties } = model.blob
  const stored = useMemo(() => readGraphState(properties), [properties])
  // Lines and view may both be handed over before the lesson comes back.
  const latest = useRef(stored)
  // Rendering puts back what the lesson holds, so `latest` runs ahead of it only between a `store`
  // and the next render.
  latest.current = stored

  function store(changes: Partial<GraphState>): void {
    const old = latest.current
    // Builds on the newest state: if lines are stored and then a view before the next render, the
    // second value keeps those lines. Reading the merged state again applies the limits, so an
    // empty list becomes one blank line.
    const value = readGraphState({ ...old, ...changes })
    // Both sides come out of `readGraphState` with their keys in the same order, so equal text
    // means equal state and no event is sent.
    if (JSON.stringify(value) === JSON.stringify(old)) return
    latest.current = value
    const data = { cardId, component: model, changes: { blob: [{ property: 'properties', old: properties, value }] } }
    onComponentEvent({ src: props, type: COMPONENT_EVENT.UPDATE, data })
  }

  const draft = useDraft((lines: Line[]) => store({ lines }))
  const { view, angleUnit } = stored
  // Removing the only line makes the draft an empty list; the stored lines then stand in, as the
  // editor needs at least one.
  const lines = draft.value?.length ? draft.value : stored.lines
  const readings = useMemo(() => lines.map(({ text }) => readLine(text, angleUnit)), [lines, angleUnit])
  // Hidden and curveless lines drop out, so positions no longer match `lines` and each curve takes
  // its colour along.
  const curves = lines.flatMap(({ color, hidden }, index) => {
    const curve = readings[index]?.curve
    return curve && !hidden ? [{ curve, color }] : []
  })
  const graph = { view, curves, width, height }
  return (
    <div className="ov-calculator__plotter">
      <div className="ov-calculator__panel" style={{ width: PANEL_WIDTH }}>
        {editable ? (
          <LineEditor
            {...{ lines, readings, draft, angleUnit }}
            onAngleUnitDidChange={(unit) => store({ angleUnit: unit })}
          />
        ) : (
          <ol className="ov-calculator__lines">
            {lines.map(
              (line, index) =>
                line.text && (
                  <LineRow key={line.color} line={line} number={index + 1} reading={readings[index] ?? {}} />
                ),
            )}
          </ol>
        )}
      </div>
      {editable ? <LiveGraph {...graph} onViewDidChange={(next) => store({ view: next })} /> : <Graph {...graph} />}
    </div>
  )
}
