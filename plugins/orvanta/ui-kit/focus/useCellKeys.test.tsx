// @vitest-environment jsdom
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { useCellKeys } from './useCellKeys.ts'

/**
 * The heading row has two buttons after a plain cell, and each student's row has three. In the
 * undrawn student's row one empty cell with a colSpan of 2 stands for both numbered cells, so the
 * row still counts as three places.
 */
function Scores({ students, undrawn }: { students: string[]; undrawn?: string }) {
  const keys = useCellKeys<HTMLTableElement>('cell')
  const cell = (name: string) => (
    <td key={name}>
      <button type="button" className="cell" tabIndex={-1}>
        {name}
      </button>
    </td>
  )
  return (
    <table {...keys}>
      <tbody>
        <tr>
          <td>Name</td>
          {['Q1', 'Q2'].map(cell)}
        </tr>
        {students.map((student) => (
          <tr key={student}>
            {cell(student)}
            {student === undrawn ? <td colSpan={2} /> : [1, 2].map((number) => cell(`${student}${number}`))}
          </tr>
        ))}
      </tbody>
    </table>
  )
}

/**
 * Both tests draw into this one root, so their queries over the whole document find a single
 * table.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')))

/**
 * Sends the key from whatever has the focus and returns the text of what has it afterwards. The
 * event must bubble to reach the handler on the table.
 */
function press(key: string, ctrlKey = false) {
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true }))
  return document.activeElement!.textContent
}

test('a table of buttons is one stop for Tab, and its keys lead from cell to cell', () => {
  const show = (...students: string[]) => flushSync(() => root.render(<Scores students={students} />))
  const stops = () => [...document.querySelectorAll('[tabindex="0"]')].map(({ textContent }) => textContent)
  show('Amara', 'Ben')
  // Nothing has had the focus yet, so the hook's effect has made the first button the stop.
  expect(stops()).toEqual(['Q1'])
  document.querySelector<HTMLElement>('[tabindex="0"]')!.focus()
  // Columns count from the row's end: Q1 is the first of two, so ArrowDown looks for at(0 - 2) and
  // finds Amara1. ArrowLeft from Ben finds nothing, and the focus stays.
  expect(['ArrowDown', 'ArrowDown', 'ArrowRight', 'Home', 'ArrowLeft', 'End'].map((key) => press(key))).toEqual([
    'Amara1',
    'Ben1',
    'Ben2',
    'Ben',
    'Ben',
    'Ben2',
  ])
  expect([press('ArrowUp'), press('ArrowUp'), press('End', true)]).toEqual(['Amara2', 'Q2', 'Ben2'])
  expect(stops()).toEqual(['Ben2'])
  // The focus is on Amara2 when the rows change places. They are keyed by student, so the same
  // button goes along with its row.
  press('ArrowUp')
  show('Ben', 'Amara')
  expect(document.activeElement!.textContent).toBe('Amara2')
  // This takes away the button that was the stop, and the effect has to choose the first one
  // again.
  show('Ben')
  expect(stops()).toEqual(['Q1'])
})

test('a key never leads to another column because cells aren’t drawn yet', () => {
  const show = (undrawn?: string) =>
    flushSync(() => root.render(<Scores students={['Amara', 'Ben']} undrawn={undrawn} />))
  show('Ben')
  const cells = [...document.querySelectorAll<HTMLElement>('button')]
  cells.find(({ textContent }) => textContent === 'Amara2')!.focus()
  // The goal is the empty cell, which can't take the focus. Were it left out, Ben's row would have
  // one place, and at(2 - 3) would lead to the name.
  expect(press('ArrowDown')).toBe('Amara2')
  show()
  expect(press('ArrowDown')).toBe('Ben2')
})
