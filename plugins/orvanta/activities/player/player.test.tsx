// @vitest-environment happy-dom
import { createRef, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { LearningActivityDocument } from '../document/LearningActivity.ts'
import { PAGE_SURROUNDINGS } from '../kit/Surroundings.ts'
import { ActivityPlayer } from './ActivityPlayer.tsx'
import { LearningActivityThumbnail } from './LearningActivityThumbnail.tsx'

// The components read their words from the shared lang object, so it is filled before a test draws
// anything.
Object.assign(lang, root)

/**
 * Draws at once: without flushSync, React would only schedule the work, and a test couldn't read
 * the page on its next line. Unmounting empties the container, which matters because some tests
 * search the whole document.
 */
function render(view: ReactNode) {
  const container = document.body.appendChild(document.createElement('div'))
  const page = createRoot(container)
  const rerender = (next: ReactNode) => flushSync(() => page.render(next))
  onTestFinished(() => page.unmount())
  rerender(view)
  return { container, rerender }
}

// Rooms below 800 by 600 grow in proportion until both sides reach that minimum. 400 by 200 needs
// 2 for its width and 3 for its height, so it becomes 1200 by 600. 600 by 800 grows by 4/3, and
// its height of 1066.67 is cut to 1066. An empty room gets the minimum itself.
test.each([
  [1920, 1020, 1920, 1020],
  [640, 480, 800, 600],
  [400, 200, 1200, 600],
  [1920, 300, 3840, 600],
  [600, 800, 800, 1066],
  [0, 0, 800, 600],
])('%i by %i is played at %i by %i', (width, height, ...size) => {
  // The values are compared in the order of their keys, so the width has to come before the height
  // in the result.
  expect(Object.values(ActivityPlayer.sanitizeDimensions({ width, height }))).toEqual(size)
})

// The number says how often onInvalidData is called: once for an unfinished or deleted activity,
// and not for a game or theme that is unknown here.
test.each<[LearningActivityDocument, string, number]>([
  [{ type: 'FLASH_CARD', content: [] }, "isn't finished", 1],
  [{ type: 'FLASH_CARD', deleted: true }, 'has been deleted', 1],
  [{ type: 'CONVEYOR_BELT' }, "can't be played here", 0],
  [{ type: 'TEST_GAME', theme: 'PLAID' }, "can't be played here", 0],
])('%j says that it %s', async (data, words, calls) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const [player, onInvalidData] = [createRef<ActivityPlayer>(), vi.fn()]
  render(<ActivityPlayer ref={player} data={data} onInvalidData={onInvalidData} />)
  // The message comes some time after the first drawing, hence the wait. A screenshot asked for
  // without a game must still resolve, to an empty string.
  await vi.waitFor(() => expect(document.querySelector('h2')?.textContent).toContain(words))
  expect([onInvalidData.mock.calls.length, await player.current?.requestScreenshot()]).toEqual([calls, ''])
})

test('new properties wake a waiting game, but never restart or resize it', async () => {
  vi.spyOn(PAGE_SURROUNDINGS, 'loadPicture').mockResolvedValue(undefined)
  const { container, rerender } = render(<ActivityPlayer data={{ type: 'TEST_GAME' }} disableOnStart />)
  await vi.waitFor(() => expect(container.textContent).toContain('Text!!!!!'))
  // This very element is looked for again after the redraw: if it is still in the page, the game
  // wasn't built anew.
  const tile = container.querySelector('.ov-game-text')!
  const box = container.querySelector<HTMLElement>('.activity-player')!
  expect(box.hasAttribute('inert')).toBe(true)
  // Three things change: the type, the width and the missing disableOnStart. Only the last may
  // show, so the box loses inert but keeps its 800 pixels.
  rerender(<ActivityPlayer data={{ type: 'FLASH_CARD' }} width={1000} />)
  expect([box.hasAttribute('inert'), box.style.width, tile.isConnected]).toEqual([false, '800px', true])
})

// In order: the theme gives the background, the theme mode LIBRARY overrides a RED theme, an
// activity's own picture hides the title, and a given address is used even for a type that has no
// title.
test.each<[LearningActivityDocument, string, string]>([
  [{ type: 'FLASH_CARD', theme: 'RED' }, 'red.webp', 'Flash cards'],
  [{ type: 'VENN_DIAGRAM', blob: { themeMode: 'LIBRARY' }, theme: 'RED' }, 'blue.webp', 'Venn diagram'],
  [{ type: 'FLASH_CARD', thumbnailResource: { id: 'own' } }, 'resourceId=own', ''],
  [{ type: 'PLAID', backgroundUrl: 'given.png' }, 'given.png', ''],
])('the thumbnail of %j shows %s and "%s"', (data, background, title) => {
  const still = render(<LearningActivityThumbnail data={data} />).container.firstElementChild as HTMLElement
  expect([still.style.backgroundImage, still.textContent]).toEqual([expect.stringContaining(background), title])
})

test('a list shows an activity by a small picture that the school has drawn', () => {
  const data: LearningActivityDocument = { type: 'FLASH_CARD', thumbnailResource: { id: 'own' } }
  const still = render(<LearningActivityThumbnail data={data} isListed />).container.firstElementChild as HTMLElement
  expect(still.style.backgroundImage).toContain('resourceId=own&resourceFileType=THUMBNAIL')
})
