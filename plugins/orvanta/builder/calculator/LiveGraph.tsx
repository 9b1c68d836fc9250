/*
 * Lets the view of the graph be changed by gestures and buttons. Both write to one draft, which is
 * drawn in place of the stored view while it has a value and goes to `onViewDidChange` when it is
 * committed.
 */
import { memo, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Graph, type GraphProps } from './Graph.tsx'
import { type GraphView, HOME_VIEW, limitView } from './graphView.ts'
import { IconButton } from './IconButton.tsx'
import { type Draft, useDraft } from './useDraft.ts'
import { useGraphGestures } from './useGraphGestures.ts'

/** A graph that can be panned and zoomed. It tells of its view when a gesture is over. */
export function LiveGraph({ onViewDidChange, ...graph }: GraphProps & { onViewDidChange(view: GraphView): void }) {
  const surface = useRef<HTMLDivElement>(null)
  const draft = useDraft(onViewDidChange)
  useGraphGestures(surface, graph, graph.view, draft)
  return (
    <>
      <div ref={surface} className="ov-calculator__surface">
        <Graph {...graph} view={draft.value ?? graph.view} />
      </div>
      <ZoomButtons draft={draft} stored={graph.view} />
    </>
  )
}

const ZoomButtons = memo(function ZoomButtons({ draft, stored }: { draft: Draft<GraphView>; stored: GraphView }) {
  const { zoomIn, zoomOut, reset } = lang.tools.view
  function show(view: GraphView): void {
    draft.set(view)
    draft.commit()
  }
  function zoom(factor: number): void {
    // Starts from the view on screen, so a press goes on from a draft that isn't stored yet.
    const view = draft.value ?? stored
    // Zooming by 2 turns a span of 20 into 10 about the same middle; `limitView` stops it at 0.001
    // and ten million.
    show(limitView({ ...view, span: view.span / factor }))
  }
  return (
    <div className="ov-calculator__zoom" data-repeats>
      <IconButton icon="p-icon-plus" name={zoomIn} onClick={() => zoom(2)} />
      <IconButton icon="p-icon-minus" name={zoomOut} onClick={() => zoom(1 / 2)} />
      <IconButton icon="p-icon-home" name={reset} onClick={() => show(HOME_VIEW)} />
    </div>
  )
})
