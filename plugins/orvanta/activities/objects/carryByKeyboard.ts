/*
 * Runs one carry of a tile by keyboard: the targets become buttons, keys move the focus among
 * them, and a drop or a putting back ends it. Both go through `end()` first, which undoes the
 * set-up and returns the focus to the tile.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { DisplayObject } from '../kit/DisplayObject.ts'

interface Place {
  config: { name?: string }
  getRootSprite(): DisplayObject
}

interface Carrying<Target> {
  onDrop(target: Target): void
  onPutBack?(): void
}

const STEPS: Record<string, number> = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }

/** While a tile is lifted, its possible places are buttons, and the focus goes round among them alone. */
export function carryByKeyboard<Target extends Place>(
  tile: DisplayObject,
  name: string,
  targets: Target[],
  { onDrop, onPutBack }: Carrying<Target>,
): void {
  const { stage } = tile
  const texts = lang.activity.player.tiles
  const roots = targets.map((target) => target.getRootSprite())

  function end(): void {
    stage.input.onInterrupt = undefined
    for (const target of targets) {
      target.getRootSprite().stopListening()
      target.getRootSprite().describe('group', target.config.name)
    }
    tile.setAttribute('aria-pressed')
    tile.focus()
  }

  function putBack(): void {
    end()
    stage.announce(stringFormat(texts.putBack, name))
    onPutBack?.()
  }

  function handleKey(index: number, { key, shiftKey }: KeyboardEvent): boolean {
    const step = key === 'Tab' ? (shiftKey ? -1 : 1) : STEPS[key]
    // Goes round at both ends. With 7 places, a step back from the first gives -1, which `at`
    // reads as the last; a step on from the last gives 7 % 7 = 0.
    if (step) roots.at((index + step) % roots.length)?.focus()
    if (key === 'Escape') putBack()
    return step !== undefined || key === 'Escape'
  }

  // Must run before the new handler is set: it may be another carry's `putBack`, whose `end()`
  // clears `onInterrupt`.
  stage.input.onInterrupt?.()
  stage.input.onInterrupt = putBack
  tile.setAttribute('aria-pressed', 'true')
  stage.announce(stringFormat(texts.lifted, name))
  targets.forEach((target, index) => {
    const onActivate = () => {
      end()
      onDrop(target)
    }
    roots[index]!.makeButton({ onActivate, onKey: (event) => handleKey(index, event) }, target.config.name)
  })
  roots[0]?.element.focus({ preventScroll: true })
}
