// @vitest-environment happy-dom
import type { Window as TestWindow } from 'happy-dom'
import { act, StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { BaseComponent } from './BaseComponent.tsx'

// React expects this flag wherever act is used, and warns about updates without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const page = window as unknown as TestWindow
const resize = (width: number) => act(async () => page.happyDOM.setViewport({ width, height: 700 }))

test('the page keeps one size class, on the body and in every mounted responsive component', async () => {
  const didUnmount = vi.fn()
  const resolutions: (number | undefined)[] = []
  class Panel extends BaseComponent {
    override componentWillUnmount() {
      didUnmount()
    }
    override render() {
      resolutions.push(this.state.resolution)
      return this.state.resolution
    }
  }
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  // Mounting at 649 lets the first round of the loop, which changes nothing, check the size class
  // that the constructor took over.
  await resize(649)
  await act(async () =>
    root.render(
      <StrictMode>
        <Panel responsive />
        <Panel />
      </StrictMode>,
    ),
  )

  // The widths lie on both sides of each limit: 649 is the last small one, 650 and 959 are the
  // ends of medium, 960 is the first large one.
  for (const [width, resolution, bodyClass, shown] of [
    [649, 0, 'small', '0'],
    [650, 1, 'medium', '1'],
    [959, 1, 'medium', '1'],
    [960, 2, 'large', '2'],
  ] as const) {
    await resize(width)
    expect(BaseComponent.pageResolution).toBe(resolution)
    expect(document.body.className).toBe(bodyClass)
    // The panel that isn't responsive has no resolution in its state and draws nothing, so one
    // digit is left.
    expect(holder.innerHTML).toBe(shown)
  }

  // Strict mode takes each component down and mounts it again at the start, which has already
  // called this.
  didUnmount.mockClear()
  await act(async () => root.unmount())
  expect(didUnmount).toHaveBeenCalledTimes(2)
  resolutions.length = 0
  await resize(300)
  expect(resolutions).toEqual([])
})

test('hands on all properties but the named ones', () => {
  // Made without React, which would fill in the default properties, so that just these two are
  // there.
  const component = new BaseComponent<{ id: string; label: string }>({ id: 'a', label: 'Name' })
  expect(component.passthrough(['label'])).toEqual({ id: 'a' })
  expect(component.passthrough([])).toEqual(component.props)
})
