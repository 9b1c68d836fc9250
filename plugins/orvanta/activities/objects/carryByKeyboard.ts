import type { Stage } from '../kit/Stage.ts'
import type { DropContainer } from './DropContainer.ts'

interface Carrying {
  onDrop(target: DropContainer): void
  onPutBack(): void
}

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** While a tile is lifted, its possible places are buttons, and the focus goes round among them alone. */
export function carryByKeyboard(stage: Stage, targets: DropContainer[], { onDrop, onPutBack }: Carrying): void {
  const roots = targets.map((target) => target.getRootSprite())

  function end(outcome: () => void): void {
    stage.input.onInterrupt = undefined
    for (const root of roots) root.stopListening()
    outcome()
  }

  function handleKey(index: number, { key, shiftKey }: KeyboardEvent): boolean {
    const step = key === 'Tab' ? (shiftKey ? -1 : 1) : STEPS[key]
    if (step) roots.at((index + step) % roots.length)?.focus()
    if (key === 'Escape') end(onPutBack)
    return step !== undefined || key === 'Escape'
  }

  targets.forEach((target, index) => {
    const onActivate = () => end(() => onDrop(target))
    roots[index]!.makeButton({ onActivate, onKey: (event) => handleKey(index, event) }, target.config.name)
  })
  stage.input.onInterrupt = () => end(onPutBack)
  roots[0]?.element.focus({ preventScroll: true })
}
