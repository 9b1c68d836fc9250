// @vitest-environment jsdom
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { DataList } from './DataList.tsx'
import { SelectableListItem } from './SelectableListItem.tsx'

/**
 * Puts a field inside the row, so that keys can also be pressed on something other than the row
 * itself.
 */
class Row extends SelectableListItem {
  override renderContent() {
    return <input id={`${this.props.text} field`} />
  }
}

test.each([
  ['Ben', 'ArrowDown', 'Chloe'],
  ['Ben', 'ArrowUp', 'Amara'],
  ['Amara', 'ArrowUp', 'Amara'],
  ['Amara', 'End', 'Chloe'],
  ['Chloe', 'Home', 'Amara'],
  ['Ben field', 'ArrowDown', 'Ben field'],
  ['Ben field', 'Home', 'Ben field'],
])('from %s, %s leads to %s', (from, key, goal) => {
  const root = createRoot(document.body)
  const press = vi.fn()
  // Renders at once, so that the rows are in the page before they are looked up.
  flushSync(() =>
    root.render(
      <ul>
        <li>Name</li>
        {['Amara', 'Ben', 'Chloe'].map((name) => (
          <Row key={name} text={name} wrapperCls={name} onItemDidClick={press} />
        ))}
      </ul>,
    ),
  )
  // "Ben" becomes the selector ".Ben", and "Ben field" becomes ".Ben input"; the names are found
  // because each row has its name as its class.
  const find = (name: string) =>
    document.querySelector<HTMLElement>(name.replace(/(\w+) field/, '.$1 input').replace(/^\w/, '.$&'))!
  find(from).focus()
  // dispatchEvent returns false once preventDefault has been called. A key that moves focus must
  // therefore be used up, and one that leads nowhere, such as ArrowUp on the first row, must stay
  // free for the browser.
  const isFree = find(from).dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  expect([document.activeElement, isFree]).toEqual([find(goal), from === goal])
  expect(press).not.toHaveBeenCalled()
  flushSync(() => root.unmount())
})

test('Tab comes to the selected row of a list alone, and goes on from the one that the arrows have come to', () => {
  const root = createRoot(document.body)
  const students = ['Amara', 'Ben', 'Chloe'].map((text) => ({ id: text, text }))
  flushSync(() => root.render(<DataList data={students} selection={[students[1]!]} />))
  const rows = [...document.querySelectorAll('li')]
  // Rows with a tabIndex of 0 are those that Tab can reach.
  const stops = () => rows.filter((row) => row.tabIndex === 0).map((row) => row.textContent)
  expect(stops()).toEqual(['Ben'])
  flushSync(() => rows[2]!.focus())
  expect(stops()).toEqual(['Chloe'])
  flushSync(() => root.unmount())
})
