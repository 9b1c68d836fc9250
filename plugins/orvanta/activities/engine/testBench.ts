/*
 * Opens a real engine in the test's document and works it from outside, as a player would. Rows
 * are converted from the builder's form, the engine is built, and the caller gets it once it
 * reports that it is complete. From then on buttons are found by name and events are sent to their
 * elements. Timed steps happen only when the fake clock is moved, which `press` and `drag` do
 * themselves, while `point` and `typeKey` leave it to the test.
 */
import { onTestFinished, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { root } from '#strings/root.ts'
import { convertFromBuilder } from '../document/builderForm.ts'
import type { BuilderBlob, DatasetCell } from '../document/LearningActivity.ts'
import { DisplayObject, type Point } from '../kit/DisplayObject.ts'
import { LINE_HEIGHT, type TextLook } from '../kit/measureText.ts'
import type { Surroundings } from '../kit/Surroundings.ts'
import { ActivityEngine, type EngineProps } from './ActivityEngine.ts'

export interface BenchOptions extends Partial<EngineProps> {
  type?: string
  /** A text stands for a cell with that text. */
  rows?: (string | DatasetCell)[][]
  blob?: BuilderBlob
  surroundings?: Partial<Surroundings>
}

/** For tests: a game at its start prompt, on a page without layout and with a clock that `wait` moves. */
export async function openGame({ type = 'TEST_GAME', rows = [], blob, surroundings, ...props }: BenchOptions = {}) {
  // Prompts read their texts while they are built, so the strings must be in place before the
  // engine is.
  Object.assign(lang, root)
  vi.useFakeTimers()
  const content = rows.map((row) => row.map((cell) => (typeof cell === 'string' ? { text: cell } : cell)))
  const data = convertFromBuilder({ type, blob: { ...blob, content } })
  let engine!: ActivityEngine
  // The engine's two callbacks settle the promise, so a failed start makes the test throw here.
  // They stand after the spread of the props, and a test can't replace them.
  await new Promise<unknown>((onCreateComplete, onFailure) => {
    engine = new ActivityEngine({
      props: { data, width: 800, height: 600, takesFocus: true, ...props, onCreateComplete, onFailure },
      playerContainer: document.body,
      surroundings: { random: seededRandom(1), measureText, loadPicture, ...surroundings },
    })
    // The events of `point` belong to no active pointer, and a browser would throw on capturing
    // one of those.
    engine.stage.element.setPointerCapture = () => {}
    // Registered before the engine reports back, so it is also destroyed when its start fails.
    onTestFinished(() => engine.destroy())
  })
  return engine
}

/** The same, with Play pressed. */
export async function playGame(options?: BenchOptions): Promise<ActivityEngine> {
  const engine = await openGame(options)
  await press('Play')
  return engine
}

/** Long enough, unless told otherwise, for what a press sets off. */
export async function wait(milliseconds = 800): Promise<void> {
  // The async form also lets promises settle between the timers, which a chain of loading and
  // animation needs.
  await vi.advanceTimersByTimeAsync(milliseconds)
}

export const nameOf = (element: Element | null): string =>
  element?.getAttribute('aria-label') ?? element?.textContent ?? ''

/** Those that can be used now, in the keyboard's order. */
export function listButtons(): HTMLElement[] {
  // The mere presence of the attribute counts, so a button with aria-disabled="false" would be
  // left out too.
  const enabled = document.querySelectorAll<HTMLElement>('[role=button]:not([aria-disabled])')
  return [...enabled].filter((button) => DisplayObject.around(button)?.isReachable)
}

/**
 * The name must match in full. Of several buttons with the same name, the first one is taken.
 */
export function findButton(name: string): HTMLElement {
  const button = listButtons().find((one) => nameOf(one) === name)
  if (!button) throw new Error(`There is no "${name}" among: ${listButtons().map(nameOf).join(', ')}`)
  return button
}

/** The texts that aren't hidden, of the scene unless another layer is given. */
export function listTexts({ stage }: ActivityEngine, layer = stage.world): string[] {
  const texts = [...layer.element.querySelectorAll('.ov-game-text')]
  // A text counts as hidden as soon as anything in its lineage is.
  return texts.filter((text) => DisplayObject.around(text)?.lineage.every(({ visible }) => visible)).map(nameOf)
}

export function point(type: 'down' | 'move' | 'up' | 'cancel', element: Element, at?: Point, pointerId = 1): void {
  // Without a place, the event goes to where the element's object lies in the world. World
  // coordinates serve as those of the page without conversion.
  const { x: clientX, y: clientY } = at ?? DisplayObject.around(element)!.toWorld()
  element.dispatchEvent(new PointerEvent(`pointer${type}`, { bubbles: true, pointerId, clientX, clientY }))
}

export async function press(name: string, patience?: number): Promise<void> {
  const button = findButton(name)
  point('down', button)
  point('up', button)
  await wait(patience)
}

/**
 * All three events start from the button, even where the pointer has moved away from it; they
 * bubble, so listeners further up hear them.
 */
export async function drag(name: string, to: Point): Promise<void> {
  const button = findButton(name)
  point('down', button)
  point('move', button, to)
  point('up', button, to)
  await wait()
}

export function typeKey(key: string, modifiers?: KeyboardEventInit): void {
  document.activeElement?.dispatchEvent(
    new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...modifiers }),
  )
}

/** Every letter is half as wide as the font is high. */
export function measureText({ text, size, wrapWidth = Number.POSITIVE_INFINITY, keepsWords }: TextLook) {
  // With size 20 and a wrap width of 100, a line holds 10 letters. "ice cream tea" fills it with 3
  // + 1 + 5 = 9, and "tea" would make 13, so there are lines of 9 and 3 and the width is 90.
  const perLine = Math.max(1, Math.floor(wrapWidth / (size / 2)))
  const lines = [0]
  for (const { length } of text.split(' ')) {
    const last = lines.pop()!
    if (last > 0 && last + 1 + length <= perLine) lines.push(last + 1 + length)
    else lines.push(...(last > 0 ? [last] : []), length)
    // Breaks a word that is too long: with 10 to a line, 25 becomes 10 and 15, then 10, 10 and 5.
    // The splice takes the last length out before the push adds the two parts. With `keepsWords`
    // the line stays too long.
    while (!keepsWords && lines.at(-1)! > perLine) lines.push(perLine, lines.splice(-1)[0]! - perLine)
  }
  return { width: (Math.max(...lines) * size) / 2, height: lines.length * size * LINE_HEIGHT }
}

/** An address such as "300x100" gives the size; "missing" can't be had. */
async function loadPicture(src: string): Promise<HTMLImageElement | undefined> {
  // The whole match turns into NaN and is skipped. An address without a size gives 100 by 100.
  const [, naturalWidth = 100, naturalHeight = 100] = /(\d+)x(\d+)/.exec(src)?.map(Number) ?? []
  return src === 'missing' ? undefined : ({ src, naturalWidth, naturalHeight } as HTMLImageElement)
}
