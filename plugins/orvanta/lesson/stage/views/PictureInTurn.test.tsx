// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { PictureInTurn } from './PictureInTurn.tsx'

test("a card's large pictures are drawn before those of the list beside it, and what has gone takes nobody's turn", () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers()
  vi.spyOn(HTMLImageElement.prototype, 'complete', 'get').mockReturnValue(false)
  const hidden = new Set<string>()
  // Stands in for the animation that hides a waiting picture: starting it records the alt text,
  // and cancelling it takes the text out again.
  Element.prototype.animate = function (this: HTMLImageElement) {
    hidden.add(this.alt)
    return { cancel: () => hidden.delete(this.alt) } as unknown as Animation
  }
  const root = createRoot(document.body)
  onTestFinished(() => {
    act(() => root.unmount())
    vi.useRealTimers()
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
  })
  const show = (names: string[]) =>
    act(() =>
      root.render(
        names.map((name) => <PictureInTurn key={name} alt={name} src="/a" isInList={name.startsWith('list')} />),
      ),
    )
  const ordinary = Array.from({ length: 10 }, (_, index) => `ordinary ${index}`)
  show(['list 1', 'list 2', ...ordinary, 'gone', 'large 1', 'large 2'])
  expect([...hidden]).toEqual(['list 1', 'list 2', 'gone', 'large 1', 'large 2'])
  // Own properties go before the mocked getter on the prototype, so from here on each picture
  // counts as loaded and large.
  for (const picture of document.querySelectorAll('img')) {
    const size = { naturalWidth: { value: 7000 }, naturalHeight: { value: 7000 } }
    Object.defineProperties(picture, { complete: { value: true }, ...size })
  }
  show(['list 1', 'list 2', ...ordinary, 'large 1', 'large 2'])
  // Each frame must uncover exactly the named picture. A wrong order yields false, and two
  // pictures in one frame a number that is too low. The first 3 also shows that "gone" is no
  // longer among the hidden.
  const drawn = ['large 1', 'large 2', 'list 1', 'list 2'].map((name) => {
    vi.advanceTimersToNextFrame()
    return !hidden.has(name) && hidden.size
  })
  expect(drawn).toEqual([3, 2, 1, 0])
})
