/*
 * Shows five curves in one of two ways, chosen by the address, so that the same mouse moves can be
 * timed on both. The bare way only swaps path data that was worked out while loading; the other
 * renders a stored calculator component on a card.
 */
import '#ui-kit/styles/index.css'
import { createRoot } from 'react-dom/client'
import { HOME_VIEW } from '#builder/calculator/graphView.ts'
import { readLine } from '#builder/calculator/readLine.ts'
import { PATH_UNITS, traceCurve } from '#builder/calculator/traceCurve.ts'
import { lang } from '#foundation/locale/lang.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { CardStage } from '#lesson/stage/card/CardStage.tsx'
import { root as texts } from '#strings/root.ts'

/** A calculator with five curves on the builder's stage; with `?bare`, only five paths that were made beforehand. */

const TERMS = ['y=x^2-4', '3sin(2x)', '1/x', 'tan(x/2)', 'exp(x/4)-sqrt(abs(x))']
const holder = document.getElementById('stage')!
Object.assign(lang, texts)

// Only exactly `?bare` matches; with a further parameter the calculator is drawn.
if (location.search === '?bare') {
  // Steps 0 to 59 set the view's `x` from 0 to 5.9, so each frame differs a little from the one
  // before.
  const frames = Array.from({ length: 60 }, (_, step) =>
    TERMS.map((term) => traceCurve(readLine(term).curve!, { ...HOME_VIEW, x: step / 10 }, { width: 500, height: 600 })),
  )
  // The view box and the stroke are scaled by `PATH_UNITS`, as the paths are traced for 500 by 600
  // in those units.
  holder.innerHTML = `<svg class="ov-graph" viewBox="0 0 ${500 * PATH_UNITS} ${600 * PATH_UNITS}" fill="none" stroke="blue" stroke-width="${3 * PATH_UNITS}">${'<path/>'.repeat(5)}</svg>`
  const paths = holder.querySelectorAll('path')
  let frame = 0
  addEventListener('mousemove', () => {
    // The first move draws frame 0, and the sixty-first starts over with it.
    for (const [index, path] of frames[frame++ % frames.length]!.entries()) paths[index]!.setAttribute('d', path)
  })
} else {
  const blob = { toolType: 'calculator', properties: { lines: TERMS.map((text) => ({ text })) } }
  const components = [{ id: 'graph', type: 'tool', blob, styles: { left: 0, top: 0, width: 800, height: 600 } }]
  const card = openCard({ id: 'card', type: 'TEACHER', segment: { id: 'part' }, components })
  createRoot(holder).render(<CardStage cards={[card]} selectedCard={card} />)
}
