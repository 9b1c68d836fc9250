// @vitest-environment jsdom

import { act, createRef } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ComponentBlob } from '#lesson/model/Component.ts'
import { CARD_MODES } from '#lesson/stage/card/modes.ts'
import type { Photographable } from '#lesson/stage/card/ViewProps.ts'
import { component } from '../testing/records.ts'
import { findButton, press, render } from '../testing/render.ts'
import Calculator from './Calculator.tsx'

/**
 * Mounts the calculator as a builder card, 800 by 600 both in the component's styles and in the
 * view. The spy stands in for the lesson and hands no changed model back, so the stored blob stays
 * as given.
 */
async function show(blob: ComponentBlob, editable = true) {
  const [ref, onComponentEvent] = [createRef<Photographable>(), vi.fn()]
  const size = { width: 800, height: 600 }
  const model = component('graph', 'tool', { blob, styles: size })
  const view = {
    ...size,
    ref,
    model,
    editable,
    onComponentEvent,
    cardId: 'c',
    scaleFactor: 1,
    mode: CARD_MODES.BUILDER,
  }
  await render(<Calculator {...view} getInk={() => undefined} />)
  return { ref, onComponentEvent }
}

test('an entry is one edit, made at the latest when a picture is asked for, and its keys stay inside', async () => {
  const { ref, onComponentEvent } = await show({})
  const shortcut = vi.fn()
  document.addEventListener('keydown', shortcut)
  onTestFinished(() => document.removeEventListener('keydown', shortcut))
  await press('2', 'x')
  // Sent from a key of the keypad, the event bubbles to the fieldset's handler, which stops it
  // from going on to the document.
  findButton('x')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Delete', bubbles: true }))
  expect([onComponentEvent.mock.calls, shortcut.mock.calls]).toEqual([[], []])
  // Typing has only filled the draft; asking for a picture flushes it, and both keys arrive as the
  // single text '2x'.
  await act(async () => ref.current?.requestScreenshot?.())
  expect(onComponentEvent.mock.calls).toMatchObject([
    [{ data: { changes: { blob: [{ value: { lines: [{ text: '2x' }] } }] } } }],
  ])
})

test('a card that is only shown has its curves, but for the hidden ones, and no controls', async () => {
  // Of the three lines 'x' alone is drawn: '2+' is incomplete and has no curve, and '2x' is
  // hidden.
  await show({ properties: { lines: [{ text: 'x' }, { text: '2+' }, { text: '2x', hidden: true }] } }, false)
  expect(['.ov-graph__curve', 'button, input'].map((kind) => document.querySelectorAll(kind).length)).toEqual([1, 0])
})

test("a calculator from the drive is its page, in a frame that can't reach ours", async () => {
  await show({ url: '/fundara/resource/downloadResourceFile?resourceId=1' })
  expect(document.querySelector('iframe')?.getAttribute('sandbox')).toBe('allow-pointer-lock allow-scripts allow-forms')
  // Enter belongs to the keypad, which isn't rendered beside a page, while the remove button is
  // there for both.
  expect([findButton('Enter'), findButton('Remove the calculator')?.disabled]).toEqual([undefined, false])
})
