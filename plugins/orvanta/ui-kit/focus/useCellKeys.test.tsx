// @vitest-environment jsdom
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { useCellKeys } from './useCellKeys.ts'

function Scores({ students }: { students: string[] }) {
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
          <tr key={student}>{[student, `${student}1`, `${student}2`].map(cell)}</tr>
        ))}
      </tbody>
    </table>
  )
}

test('a table of buttons is one stop for Tab, and its keys lead from cell to cell', () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (...students: string[]) => flushSync(() => root.render(<Scores students={students} />))
  const stops = () => [...document.querySelectorAll('[tabindex="0"]')].map(({ textContent }) => textContent)
  const press = (key: string, ctrlKey = false) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey, bubbles: true }))
    return document.activeElement!.textContent
  }
  show('Amara', 'Ben')
  expect(stops()).toEqual(['Q1'])
  document.querySelector<HTMLElement>('[tabindex="0"]')!.focus()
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
  press('ArrowUp')
  show('Ben', 'Amara')
  expect(document.activeElement!.textContent).toBe('Amara2')
  show('Ben')
  expect(stops()).toEqual(['Q1'])
  flushSync(() => root.unmount())
})
