// @vitest-environment jsdom
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { SelectableListItem } from './SelectableListItem.tsx'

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
  const find = (name: string) =>
    document.querySelector<HTMLElement>(name.replace(/(\w+) field/, '.$1 input').replace(/^\w/, '.$&'))!
  find(from).focus()
  const isFree = find(from).dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  expect([document.activeElement, isFree]).toEqual([find(goal), from === goal])
  expect(press).not.toHaveBeenCalled()
  flushSync(() => root.unmount())
})
