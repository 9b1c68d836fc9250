/*
 * Runs toggleMenu on a table of hub presses, without a store or a window. A row holds a label, the
 * fields that differ from firstState and the fields expected to change.
 */
import { expect, test } from 'vitest'
import { InfoPanel } from '../../panels/info/InfoPanel.tsx'
import { firstState, toggleMenu, type WheelState } from './wheelState.ts'

const panel = InfoPanel
const recorder = { recorder: true, collapsed: false }

test.each<[string, Partial<WheelState>, Partial<WheelState>]>([
  ['opens the ring from the hub', {}, { collapsed: false, windowCollapsed: true }],
  ['opens the ring from a panel', { panel }, { collapsed: false, panel: false }],
  ['closes the ring', { collapsed: false }, { collapsed: true, windowCollapsed: false }],
  ['swaps the rings during a recording', { ...recorder, recording: true }, { collapsed: false, halfWheel: true }],
  [
    'swaps them back',
    { ...recorder, recording: true, halfWheel: true },
    { collapsed: false, halfWheel: false, windowCollapsed: false },
  ],
  [
    'returns from a panel to the recorder',
    { ...recorder, collapsed: true, recording: true, panel },
    { panel: false, collapsed: false, halfWheel: true },
  ],
  [
    'ends the recorder when nothing is recorded',
    { ...recorder, halfWheel: true },
    { recorder: false, halfWheel: false },
  ],
])('a press on the hub %s', (_, state, changes) => {
  // Only the listed fields are compared. The first row passes although the result also holds panel
  // and moveFinished, so a new field in toggleMenu's answer goes unnoticed until a row names it.
  expect(toggleMenu({ ...firstState, ...state })).toMatchObject(changes)
})
