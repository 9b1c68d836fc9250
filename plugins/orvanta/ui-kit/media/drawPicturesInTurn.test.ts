// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { drawPicturesInTurn } from './drawPicturesInTurn.ts'

// The steps build on each other: the first ten pictures use up all places, so each later one
// starts hidden until a frame, printing or its load event shows it.
test('a text shows ten pictures while they come, and of hundreds the large ones are drawn a few with each frame, or all on paper', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const hidden = new Set<Element>()
  // Stands in for the hiding animation: a picture is in the set from animate until cancel.
  Element.prototype.animate = function (this: Element) {
    hidden.add(this)
    return { cancel: () => hidden.delete(this) } as unknown as Animation
  }
  const text = document.body
  const add = (count: number) => {
    text.insertAdjacentHTML('beforeend', '<img>'.repeat(count))
    const pictures = [...text.querySelectorAll('img')].slice(-count)
    // Configurable, so that end can later turn the same property to true.
    for (const picture of pictures) Object.defineProperty(picture, 'complete', { value: false, configurable: true })
    drawPicturesInTurn(text)
    return pictures
  }
  const end = (pictures: HTMLImageElement[], side: number) => {
    const size = { naturalWidth: { value: side }, naturalHeight: { value: side } }
    for (const picture of pictures) Object.defineProperties(picture, { complete: { value: true }, ...size })
  }
  add(10)
  expect(hidden.size).toBe(0)
  const pictures = add(300)
  expect(hidden.size).toBe(300)
  end(pictures.slice(0, 50), 30)
  // A side of 0 is a picture that failed. The 50 small ones make 50 × 900 = 45,000 pixels, so all
  // 100 fit into one frame.
  end(pictures.slice(50, 100), 0)
  vi.advanceTimersToNextFrame()
  expect(hidden.size).toBe(200)
  // One has 31,360,000 pixels. The second passes the limit of 40,000,000, so two are shown with
  // each frame and 200 become 196 after two.
  end(pictures.slice(100, 200), 5600)
  vi.advanceTimersToNextFrame()
  vi.advanceTimersToNextFrame()
  expect(hidden.size).toBe(196)
  window.dispatchEvent(new Event('beforeprint'))
  expect(hidden.size).toBe(0)
  add(1)
  // Long enough for the 600 frames of asking to run out; after that only the load event starts the
  // work again.
  vi.advanceTimersByTime(60_000)
  expect([hidden.size, vi.getTimerCount()], 'a page rests while nothing comes').toEqual([1, 0])
  end([...hidden] as HTMLImageElement[], 30)
  for (const picture of hidden) picture.dispatchEvent(new Event('load'))
  vi.advanceTimersToNextFrame()
  expect(hidden.size).toBe(0)
})
