// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { ObservableRecord } from '../core/ObservableRecord.ts'
import { type Bindings, bind, type Properties } from './binders.tsx'

/**
 * Months count from zero, so 4 is May. Noon on the 3rd falls in May in every time zone, which the
 * "MONTH" case relies on.
 */
const PAST = Date.UTC(2020, 4, 3, 12)

// Each row holds a name, the record's fields, the bindings, the element's own properties and what
// binding adds to them or replaces.
test.each<[string, object, Bindings, Properties, object]>([
  ['text', { name: 'Ada' }, { text: 'name' }, {}, { children: 'Ada' }],
  [
    'html without scripts',
    { note: '<b>a</b><script>b</script>' },
    { html: 'note' },
    {},
    { className: 'ov-rich-text', dangerouslySetInnerHTML: { __html: '<b>a</b>' } },
  ],
  ['visible', { shown: false }, { visible: 'shown' }, { style: { top: 0 } }, { style: { top: 0, display: 'none' } }],
  ['invisible', { gone: true }, { invisible: 'gone' }, {}, { style: { display: 'none' } }],
  ['enabled', { free: true }, { enabled: 'free' }, {}, { disabled: false }],
  ['readonly as true', { locked: true }, { attr: { readonly: 'locked' } }, {}, { readOnly: true }],
  ['readonly as the text false', { locked: 'False' }, { attr: { readonly: 'locked' } }, {}, {}],
  ['disabled as 0', { locked: 0 }, { attr: { Disabled: 'locked' } }, {}, {}],
  [
    'two classes by one flag',
    { isOpen: 1 },
    { class: { open: 'isOpen', 'mod-big': 'isOpen', off: 'none' } },
    { className: 'row' },
    { className: 'row open mod-big' },
  ],
  [
    'one class or the other',
    { isOpen: false },
    { cssToggle: 'isOpen' },
    { 'data-enabled-class': 'on', 'data-disabled-class': 'off' },
    { className: 'off' },
  ],
  [
    'a passed date',
    { due: PAST },
    { dateFormat: 'due' },
    { 'data-date-format': 'MONTH' },
    { className: 'js-due-date-passed', children: 'May' },
  ],
  ['no date', {}, { dateFormat: 'due' }, {}, { className: 'js-due-date-passed', children: 'N/A' }],
  [
    'styles',
    { look: { 'margin-top': '12', width: '12px', backgroundImage: '"data:a"' } },
    { styles: 'look' },
    {},
    { style: { marginTop: 12, width: '12px', backgroundImage: 'url("data:a")' } },
  ],
])('binds %s', (_, fields, bindings, own, expected) => {
  // The element's own properties must survive unless the row overrides them: `data-date-format`
  // stays, while the class "row" becomes "row open mod-big".
  expect(bind(new ObservableRecord(fields), bindings, own)).toEqual({ ...own, ...expected })
})

test('an attribute keeps its last value when the bound one is emptied', () => {
  const model = new ObservableRecord({ hint: 'Press here' })
  // Both drawings must use the same record, because the last value is remembered per record,
  // attribute and path. The empty text is falsy and so does not replace "Press here". Flags such
  // as `readonly` are the exception and disappear with their value.
  const draw = () => bind(model, { attr: { title: 'hint' } })
  expect(draw()).toEqual({ title: 'Press here' })
  model.set('hint', '')
  expect(draw()).toEqual({ title: 'Press here' })
})

test('controls write into the record, and clicks reach the methods of those that hold it', async () => {
  const handleClick = vi.fn()
  // The method sits on the list only. The item has none, so a click has to climb from the item to
  // the record that holds it.
  const list = new ObservableRecord({ handleClick, item: { name: 'Ada', isDone: false } })
  // The nested plain object comes back as a record of its own, which is what lets it be bound
  // separately.
  const item = list.get<ObservableRecord>('item')
  // The page has to be in the document, or the inputs could not take the focus.
  const page = document.body.appendChild(document.createElement('div'))
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const root = createRoot(page)
  await act(async () =>
    root.render(
      <div className="form-row">
        <input type="checkbox" {...bind(item, { checked: 'isDone', click: 'handleClick', element: 'boxDOM' })} />
        <input {...bind(item, { hint: 'tip' })} />
        <i className="tip" />
      </div>,
    ),
  )
  const [box, field] = page.querySelectorAll('input')
  // One click sets off two bindings: `checked` writes the box's new state into the record, and
  // `click` calls the method.
  await act(async () => box?.click())
  expect([item.get('isDone'), item.get('boxDOM') === box]).toEqual([true, true])
  // The method receives the event and then the item that was clicked, not the list on which it was
  // found; this is how a list can tell its rows apart.
  expect(handleClick).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: 'click' }), item)
  // The hint is looked up by class within the nearest `.form-row`, so the icon beside the field
  // becomes active although nothing binds it.
  await act(async () => field?.focus())
  expect(page.querySelector('.tip.active')).not.toBeNull()
  await act(async () => field?.blur())
  expect(page.querySelector('.tip.active')).toBeNull()
  await act(async () => root.render(null))
  // On unmounting, React calls the ref with null, which the binding stores as undefined, so the
  // record does not hold on to a removed element.
  expect(item.get('boxDOM')).toBeUndefined()
})
