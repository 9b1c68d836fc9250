/*
 * Drives sample components on gallery pages opened as a tablet, and checks how they answer
 * fingers: dragging, resting, tapping, hover looks and the size of what can be hit. A story picks
 * its page with the kit query and looks within that component's own section. Results come from the
 * calls that section has recorded, or from what the browser itself reports about styles, scrolling
 * and hit points.
 */
import type { Locator } from 'playwright-core'
import { callsOf, expect, sample, story } from '../support/galleryHarness.ts'
import { Fingers, fingerDrag, pointOf, tap } from '../support/touch.ts'

story('a grip picks its row up at once, and a list scrolls for one that is held just below it', async ({ open }) => {
  const page = await open('?kit=SortableTree', 'tablet', true)
  const section = sample(page, 'SortableTree')
  const row = (text: string) => section.getByRole('treeitem').filter({ hasText: text })
  // With the page's timers standing still, no hold can end.
  await page.clock.install()
  // The clock can only be moved forward, so the moment to stop at lies a minute ahead of now.
  await page.clock.pauseAt(Date.now() + 60_000)
  const fingers = await Fingers.on(page)
  const grip = await pointOf(row('third angle').locator('.move-handle'))
  await fingers.press(grip)
  await fingers.slide(grip, { ...grip, x: grip.x + 40 })
  // As no timer can fire, a picture that appears here comes from the 40 pixels of movement alone.
  await page.locator('.ov-touch-drag-picture').waitFor()
  await page.clock.resume()
  await fingers.cancel()
  expect(await callsOf(section)).toEqual([])

  const tree = section.getByRole('tree')
  // At 160 pixels the list is too short for its rows and has something to scroll. Its box is
  // measured after this, since the lower edge has just moved.
  await tree.evaluate((list) => Object.assign(list.style, { height: '160px', overflowY: 'auto' }))
  const { y, height } = (await tree.boundingBox())!
  await fingers.press(grip)
  await fingers.slide(grip, { x: grip.x, y: y + height + 20 })
  // What is left to scroll shrinks to nothing at the end: 400 high, 160 visible and 240 scrolled
  // leaves 0. A scroll position may be a fraction, hence less than 1 and not exactly 0.
  await expect
    .poll(() => tree.evaluate((list) => list.scrollHeight - list.clientHeight - list.scrollTop))
    .toBeLessThan(1)
  await fingers.lift()
  await expect.poll(() => callsOf(section)).toEqual([expect.stringMatching(/^onDrop\(1, 5\)/)])
})

story('fingers that rest on a button, or pull over it, press nothing; a tap does', async ({ open }) => {
  const page = await open('?kit=TreeNode', 'tablet', true)
  const section = sample(page, 'TreeNode')
  const at = await pointOf(section.getByRole('button', { name: 'More' }))
  const fingers = await Fingers.on(page)
  await fingers.press(at, { ...at, x: at.x - 8 }, { ...at, x: at.x + 8 })
  await fingers.lift()
  await fingerDrag(page, at, { ...at, x: at.x - 200 })
  await page.clock.install()
  await tap(page, at)
  await expect.poll(() => callsOf(section)).not.toEqual([])
  // A second later any delayed second call would have come in. The count of one also covers the
  // resting fingers and the pull before the tap.
  await page.clock.runFor(1000)
  expect(await callsOf(section)).toHaveLength(1)
})

story('a tap leaves no hover look, and a mouse has one', async ({ open }) => {
  const page = await open('?kit=Button', 'tablet', true)
  const button = sample(page, 'Button').getByRole('button').first()
  const look = () => button.evaluate((element) => getComputedStyle(element).backgroundColor)
  // The look has to be read before the first touch, as both later checks compare with it.
  const atRest = await look()
  await tap(page, button)
  // The browser itself holds it hovered.
  await expect.poll(() => button.evaluate((element) => element.matches(':hover'))).toBe(true)
  await expect.poll(look).toBe(atRest)
  await button.hover()
  await expect.poll(look).not.toBe(atRest)
})

story.for(['Combobox', 'Multiselect'])('the list of a %s waits for no screen keyboard', async (name, { open }) => {
  const page = await open(`?kit=${name}`, 'tablet', true)
  await tap(page, sample(page, name).getByRole('combobox').first())
  await page.keyboard.press('ArrowDown')
  const list = page.locator('.ov-choice-list[data-placement]')
  // Read once and without polling, so a list that is still fading or unfolding when it appears
  // fails.
  const look = await list.evaluate((element) => {
    const { opacity, clipPath } = getComputedStyle(element)
    return { opacity, clipPath }
  })
  expect(look).toEqual({ opacity: '1', clipPath: 'none' })
})

story.for([
  ['ColorPalette', '.color-sample > .button'],
  ['SortableTree', '.move-handle'],
  ['DrawerMenu', '.ov-menu--drawer__tab-panel-toggle'],
  ['CollabUsers', '.collab-users__overflow__button'],
] as const)('a finger hits the small things of a %s', async ([name, selector], { open }) => {
  const page = await open(`?kit=${name}`, 'tablet', true)
  expect(await measureHitWidth(sample(page, name).locator(selector).first())).toBeGreaterThanOrEqual(44)
})

/**
 * Probes 100 points, one pixel apart, along the middle of the element, from 30 pixels left of its
 * edge to 69 right of it, and counts those that land on it or its descendants. An element 24 wide
 * that also reacts 10 pixels to either side gives 44. Points outside the window hit nothing, so it
 * is scrolled to the centre first.
 */
function measureHitWidth(target: Locator): Promise<number> {
  return target.evaluate((element) => {
    element.scrollIntoView({ block: 'center' })
    const { left, top, height } = element.getBoundingClientRect()
    const across = Array.from({ length: 100 }, (_, step) =>
      document.elementFromPoint(left - 30 + step, top + height / 2),
    )
    return across.filter((hit) => element.contains(hit)).length
  })
}
