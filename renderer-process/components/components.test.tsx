// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MenuRows } from '../panels/menu/MenuRows.tsx'
import { Avatar } from './Avatar.tsx'
import { ButtonSplit } from './ButtonSplit.tsx'
import { EmptyState } from './EmptyState.tsx'
import { Dropdown } from './lists/Dropdown.tsx'
import { ListItem } from './lists/ListItem.tsx'
import { ICON_TYPES } from './lists/ListItemIcon.tsx'
import { Alert } from './overlays/Alert.tsx'
import { ConfirmationPanel } from './overlays/ConfirmationPanel.tsx'
import { Panel } from './panel/Panel.tsx'
import { PanelSection } from './panel/PanelSection.tsx'
import { ShellButton } from './ShellButton.tsx'

/**
 * Made anew for each test over a fresh main element, and unmounted afterwards so that effects are
 * cleaned up.
 */
let root: ReturnType<typeof createRoot>

beforeEach(() => {
  // Delays pass only when a test advances them.
  vi.useFakeTimers()
  // Without this flag React warns about updates made through act().
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  document.body.innerHTML = '<main></main>'
  root = createRoot(document.querySelector('main')!)
})
afterEach(() => act(() => root.unmount()))

/**
 * Showing the same component again updates the mounted one and keeps its state, unless its key
 * differs. Several tests below rest on that.
 */
const show = (element: React.ReactElement) => act(() => root.render(element))
const find = (selector: string) => document.querySelector<HTMLElement>(selector)
const press = (selector: string) => act(() => find(selector)!.click())
const classesOf = (selector: string) => find(selector)?.className

test('a panel puts two buttons before its title and the third after it', () => {
  const [back, folder] = [vi.fn(), vi.fn()]
  show(
    <Panel
      panelSize="large"
      isFullWidth
      wrapperCls="apps"
      buttons={[{ icon: 'angle-left', action: back }, undefined, { icon: 'folder-open', action: folder }]}
    />,
  )
  expect(classesOf('section')).toBe('panel-container apps mod-list mod-lg')
  // The undefined entry keeps its place, so the third button doesn't move up to the left.
  expect(document.querySelectorAll('.left > button')).toHaveLength(1)
  press('.right > .p-icon-folder-open')
  expect(folder).toHaveBeenCalledOnce()
  expect(back).not.toHaveBeenCalled()
  expect(find('.panel-alert-container')).toBeNull()
})

test('a panel tells what comes after an alert that was closed', () => {
  show(<Panel alertDismissible alertMessage="The classes were not loaded" />)
  press('.close')
  // The panel is the same instance as before, so this shows that closing counts for one message
  // and not for the panel.
  show(<Panel alertDismissible alertMessage="The session was not started" />)
  expect(find('.alert')!.textContent).toBe('The session was not started')
})

test('a section without a title has no heading', () => {
  show(<PanelSection>text</PanelSection>)
  expect(find('header')).toBeNull()
})

test('a busy button still answers', () => {
  const action = vi.fn()
  // isLoading sets classes and aria-busy but not the disabled attribute, so the click gets
  // through.
  show(<ShellButton isLoading action={action} />)
  press('button')
  expect(action).toHaveBeenCalledOnce()
})

test('both halves of a split button still answer when they look disabled', () => {
  const [main, split] = [vi.fn(), vi.fn()]
  show(<ButtonSplit disabled mainAction={main} splitAction={split} />)
  // Here "disabled" is only a class; the attribute would swallow the click.
  press('.button-action.disabled')
  press('.button-drpdwn.disabled')
  expect(main).toHaveBeenCalledOnce()
  expect(split).toHaveBeenCalledOnce()
})

test('a question puts "no" before "yes" and warns only on "yes"', () => {
  const [no, overlay] = [vi.fn(), vi.fn()]
  show(<ConfirmationPanel type="delete" message="Delete it?" onNo={no} onOverlayClick={overlay} />)
  const buttons = [...document.querySelectorAll('button')]
  // The order in the document is also the order in which Tab reaches the buttons.
  expect(buttons.map(({ className, textContent }) => [className, textContent])).toEqual([
    ['button button-secondary', 'Cancel'],
    ['button button-primary caution', 'Yes'],
  ])
  // A press beside the question has its own handler and doesn't count as "no".
  press('.ov-modal-overlay')
  expect(overlay).toHaveBeenCalledOnce()
  expect(no).not.toHaveBeenCalled()
})

test('a question takes the keyboard from what it covers, and gives it back', () => {
  // The button and the question are siblings, so the page can be covered while the question itself
  // stays usable.
  const page = (isAsking: boolean) => (
    <>
      <ShellButton text="Delete" />
      {isAsking && <ConfirmationPanel message="Delete it?" />}
    </>
  )
  show(page(false))
  const opener = find('button')!
  opener.focus()
  show(page(true))
  expect(opener.closest('[inert]')).not.toBeNull()
  // The focus lands on the choice that deletes nothing, so a hasty Enter does no harm.
  expect(document.activeElement!.textContent).toBe('Cancel')
  show(page(false))
  expect(opener.closest('[inert]')).toBeNull()
  // The inert mark must be gone before the focus returns, since an inert element can't take it.
  expect(document.activeElement).toBe(opener)
})

test('an alert goes by itself, or when it is closed, and doesn’t come back', () => {
  const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms))
  show(<Alert message="Saved" type="success" />)
  expect(classesOf('.alert')).toBe('alert alert-dismissible alert-success')
  // Two steps, because act() finishes React's work at its end: a timer that is set in answer to
  // the first step can run only in the second.
  pass(3000)
  pass(500)
  expect(find('.alert')).toBeNull()
  // No key, so this is the same alert with another message, and it stays gone.
  show(<Alert message="Saved again" type="success" />)
  expect(find('.alert')).toBeNull()

  // The key makes React mount a new alert; this one outlasts a whole minute and goes only when it
  // is closed.
  show(<Alert key="dismissible" message="Saved" isDismissible />)
  pass(60_000)
  press('.close')
  pass(500)
  expect(find('.alert')).toBeNull()
})

test('a row tells its data unless it is disabled; a badge may be 0', () => {
  const onListItemClick = vi.fn()
  const data = { id: 'a' }
  const row = { title: 'Class 7B', description: ['Maths', '24'], data, onListItemClick }
  show(<ListItem {...row} iconConfig={{ type: ICON_TYPES.BASIC, badgeContent: 0 }} />)
  // 0 is falsy, so a plain truth check would lose the badge.
  expect(find('.badge')!.textContent).toBe('0')
  expect(document.querySelectorAll('.shell-row__description')).toHaveLength(2)
  press('.shell-row__content')
  show(<ListItem {...row} disabled />)
  expect(find('.row-icon')).toBeNull()
  press('.shell-row__content')
  // One call in all: the press on the disabled row added none.
  expect(onListItemClick.mock.calls).toEqual([[data]])
})

test('a row of the menu is busy until what was pressed last on it has ended', async () => {
  // Each press leaves its resolver here, so the test decides which action ends first.
  const ends: Array<() => void> = []
  const action = () => new Promise<void>((resolve) => ends.push(resolve))
  show(<MenuRows items={[{ icon: 'sign-out', text: 'Sign out', action }]} />)
  const isBusy = () => find('.p-icon-spinner') !== null
  press('button')
  press('button')
  // The earlier action ends while the later one is still under way, so the row must stay busy. The
  // async act() also lets the promise's followers run.
  await act(async () => ends[0]!())
  expect(isBusy()).toBe(true)
  await act(async () => ends[1]!())
  expect(isBusy()).toBe(false)
})

test('a row with a checkbox hears of each press once', () => {
  const onListItemClick = vi.fn()
  show(<ListItem title="Class 7B" hasCheckbox onListItemClick={onListItemClick} />)
  press('.shell-row__content')
  expect(onListItemClick).toHaveBeenCalledTimes(1)
  // A click on the box bubbles up through the row and could be heard twice; a total of 2 after two
  // presses rules that out.
  press('input')
  expect(onListItemClick).toHaveBeenCalledTimes(2)
})

test.each([
  [false, 'translateX(-88px)'],
  [true, 'translateX(88px)'],
])('a row opens towards its start (right-to-left: %s) and closes when another one opens', (isRtl, transform) => {
  // happy-dom does no layout, so widths have to be given; this 88 is the distance in the expected
  // transforms.
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(88)
  document.body.classList.toggle('rtl', isRtl)
  const row = { title: 'Ada', mode: 'swipeout' as const, rightActions: [{ iconCls: 'p-icon-times', onClick: vi.fn() }] }
  const front = () => find('.shell-row__front')!.style.transform
  show(<ListItem {...row} />)
  press('.shell-row__content')
  expect(front()).toBe(transform)
  // Taking `open` over from the press changes nothing to see; only when it is withdrawn, as below,
  // does the row close.
  show(<ListItem {...row} open />)
  expect(front()).toBe(transform)
  show(<ListItem {...row} />)
  expect(front()).toBe('')
})

// The texts run together without gaps: "Im" are the initials and "Ida marin" the name. Without a
// last name the joined name keeps its space, hence the gap before the school, whose address is
// shown without "prod.".
test.each([
  [{ firstName: 'Ida', lastName: 'marin' }, 'ImIda marin'],
  [{ lastName: 'Marin', displayName: 'Ms Marin', userName: 'ida' }, 'MMs Marinida'],
  [{ firstName: 'Ida', tenant: 'https://prod.school.example' }, 'IIda https://school.example'],
])('a user card shows %j', (user, text) => {
  show(<Avatar user={user} />)
  expect(find('.user-card')!.textContent).toBe(text)
})

test('an empty state has only what it is given', () => {
  show(<EmptyState icon="p-icon-poll" headingText="Nothing" />)
  expect(find('.empty-state')!.textContent).toBe('Nothing')
  // Texts left out default to '', which renders neither a paragraph nor a link.
  expect(find('p, .shell-link')).toBeNull()
})

test('a list of choices tells the new value', () => {
  const onSelectChange = vi.fn()
  const options = [
    { value: 'a', text: 'A' },
    { value: 'b', text: 'B' },
  ]
  show(<Dropdown options={options} selectedItem={options[0]!} onSelectChange={onSelectChange} />)
  const select = find('select') as HTMLSelectElement
  select.value = 'b'
  // Setting the value from code fires no event, so one is sent by hand; it must bubble, because
  // React listens at its root.
  act(() => void select.dispatchEvent(new Event('change', { bubbles: true })))
  expect(onSelectChange).toHaveBeenCalledWith('b')
})
