/*
 * Plays the same moves on a game with the mouse or with keys, behind one interface, so that a
 * story can be told once for both. The mouse first scrolls things into sight with the wheel and
 * then drags them, while the keyboard goes by Tab, arrows and Enter. Both find their targets by
 * accessible names.
 */
import type { Locator, Page } from 'playwright-core'
import { gameButton, gameOn } from './games.ts'
import { pointOf } from './touch.ts'

/** The ways in which a child acts on a game. */
export interface Hands {
  press(button: Locator): Promise<void>
  /** Takes a tile or label to a free place. */
  carry(tile: string, place: string): Promise<void>
  /** Moves a letter of a jumble to where another stands. */
  shift(letters: Locator, from: number, to: number): Promise<void>
  /** Goes from one cell of a word search to another. */
  trace(from: Cell, to: Cell): Promise<void>
}

export interface Cell {
  row: number
  column: number
}

/**
 * The end of the name is fixed, so column 1 isn't found in column 12.
 */
export const cellAt = (page: Page, { row, column }: Cell): Locator =>
  gameOn(page).getByRole('button', { name: new RegExp(`, row ${row}, column ${column}$`) })

/**
 * A place counts as free while no game text lies in it; of several with the same name the first is
 * taken.
 */
export const freePlace = (page: Page, name: string): Locator =>
  gameOn(page)
    .getByRole('group', { name, exact: true })
    .filter({ hasNot: page.locator('.ov-game-text') })
    .first()

export function mouseOn(page: Page): Hands {
  async function dragTo(from: Locator, to: Locator, isInto = false): Promise<void> {
    await wheelTo(from)
    await wheelTo(to, isInto)
    await from.hover()
    // Is measured only now, because hovering may have scrolled the list once more.
    const { x, y } = await pointOf(to)
    await page.mouse.down()
    // Several moves on the way, since a single jump may not be taken for a drag.
    await page.mouse.move(x, y, { steps: 3 })
    await page.mouse.up()
  }
  return {
    async press(button) {
      await wheelTo(button)
      await button.click()
    },
    carry: (tile, place) => dragTo(gameButton(page, tile).first(), freePlace(page, place), true),
    shift: (letters, from, to) => dragTo(letters.nth(from), letters.nth(to)),
    trace: (from, to) => dragTo(cellAt(page, from), cellAt(page, to)),
  }
}

/**
 * Turns the wheel over the list in which something lies, until that is seen. With `isGoal` it also leaves the list's edges as far as
 * the list goes, which would scroll on under a tile that is held there.
 */
async function wheelTo(target: Locator, isGoal = false): Promise<void> {
  const page = target.page()
  for (let before = 0; ; ) {
    const list = await target.evaluate(
      (element, edge) => {
        const middleOf = ({ x, y, width, height }: DOMRect) => ({ x: x + width / 2, y: y + height / 2 })
        const frame = element.closest('.mod-clips')?.getBoundingClientRect()
        if (!frame) return undefined
        const [own, middle] = [middleOf(element.getBoundingClientRect()), middleOf(frame)]
        const [right, down] = [own.x - middle.x, own.y - middle.y]
        if (Math.abs(right) > frame.width / 2 - 16) return { ...middle, distance: right }
        // In a list 400 px high, an element is scrolled to when its middle is more than 184 px
        // from the list's middle, or 104 px for a goal. The distance given would bring it to the
        // middle.
        return Math.abs(down) > frame.height * (0.5 - edge) - 16 ? { ...middle, distance: down } : undefined
      },
      isGoal ? 0.2 : 0,
    )
    // The same distance as before means that the list can't go any further, so the loop ends there
    // too.
    if (!list || list.distance === before) return
    before = list.distance
    const wheel = await page.evaluateHandle(() => {
      const state = { isHeard: false }
      // The listener has to be there before the wheel turns. `mouse.wheel` doesn't wait for the
      // scrolling, so the next measurement waits for the frame after the event.
      addEventListener('wheel', () => requestAnimationFrame(() => (state.isHeard = true)), { once: true })
      return state
    })
    await page.mouse.move(list.x, list.y)
    await page.mouse.wheel(0, list.distance)
    await page.waitForFunction(({ isHeard }) => isHeard, wheel, { polling: 20 })
  }
}

export function keyboardOn(page: Page): Hands {
  const { keyboard } = page
  async function press(button: Locator): Promise<void> {
    await tabTo(button)
    await keyboard.press('Enter')
  }
  // The sign chooses the key, and 0 presses nothing.
  async function repeat(steps: number, forth: string, back: string): Promise<void> {
    for (let step = 0; step < Math.abs(steps); step++) await keyboard.press(steps > 0 ? forth : back)
  }
  async function markCell({ row, column }: Cell): Promise<void> {
    // Counts from the cell that has the focus, so one must have it already. From row 2, column 5
    // to row 4, column 3 it takes two presses down and two to the left.
    const name = await page.locator(':focus').getAttribute('aria-label')
    const [, atRow = 0, atColumn = 0] = /row (\d+), column (\d+)/.exec(name ?? '')!.map(Number)
    await repeat(row - atRow, 'ArrowDown', 'ArrowUp')
    await repeat(column - atColumn, 'ArrowRight', 'ArrowLeft')
    await keyboard.press('Enter')
  }
  return {
    press,
    async carry(tile, place) {
      await press(gameButton(page, tile).first())
      // Passes over buttons with a pressed state, so a toggle of the same name isn't taken for the
      // place.
      await press(gameButton(page, place).and(page.locator(':not([aria-pressed])')).first())
    },
    async shift(letters, from, to) {
      await press(letters.nth(from))
      // The first Enter has picked up the letter, the arrows carry it, and the second Enter puts
      // it down.
      await repeat(to - from, 'ArrowRight', 'ArrowLeft')
      await keyboard.press('Enter')
    },
    async trace(from, to) {
      // One after the other, because the way to the second cell is counted from the first.
      for (const end of [from, to]) await markCell(end)
    },
  }
}

async function tabTo(target: Locator): Promise<void> {
  // Holds on to one element, as the locator might match another after the focus has moved.
  const element = (await target.elementHandle())!
  for (let stops = 0; stops < 60; stops++) {
    const position = await element.evaluate((own) => document.activeElement!.compareDocumentPosition(own))
    if (position === 0) return
    // Bit 2 says that the target precedes the focused element, so the way is back. With nothing
    // focused the body is active and contains the target, which gives 20, and Tab goes forward.
    const comesBefore = position & 2
    await target.page().keyboard.press(comesBefore ? 'Shift+Tab' : 'Tab')
  }
  throw new Error(`The keyboard never comes to ${target}.`)
}
