// @vitest-environment happy-dom
import { observer } from 'mobx-react-lite'
import { act } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { BuilderStore } from '../../page/BuilderStore.ts'
import { card, component } from '../../testing/records.ts'
import { press, render } from '../../testing/render.ts'
import { CardActionsPanel } from './CardActionsPanel.tsx'
import { useActionEditor } from './useActionEditor.ts'

test('what was chosen for an action outlives a press beside its panel, and goes with Cancel', async () => {
  const components = [component('star'), component('a')]
  // The hook keeps the panel open only while its card is the active one, so this relies on the
  // store showing card one and not the segment before it.
  const cards = [card('start', { type: 'SEGMENT' }), card('one', { components })]
  const store = new BuilderStore({ id: 'lesson', cards }, {}, { isLocalApp: true })
  onTestFinished(() => store.destroy())
  const { closePanel } = store
  // The store alone opens and closes the panel: without an editor from the hook nothing is drawn.
  const OpenPanel = observer(() => {
    const editor = useActionEditor(store)
    return editor && <CardActionsPanel editor={editor} isLocalApp onSave={closePanel} onCancel={closePanel} />
  })
  await render(<OpenPanel />)
  const data = { card: cards[1], component: components[0] }
  const open = () => act(() => store.handleComponentEvent({ type: COMPONENT_EVENT.ACTIONS_EDIT, data }))
  const findKind = () => document.querySelector('select')

  await open()
  findKind()!.value = 'CLONE_ON_DRAG'
  // Setting the value doesn't tell React of it; the event has to bubble up to where React listens.
  await act(async () => findKind()!.dispatchEvent(new Event('change', { bubbles: true })))
  // Closes without the panel's buttons. onCancel is this same function, so what drops the choice
  // on Cancel happens in the panel's own handling.
  await act(async () => closePanel())
  expect(findKind()).toBeNull()
  await open()
  expect(findKind()?.value).toBe('CLONE_ON_DRAG')
  await press('Cancel')
  await open()
  expect(findKind()?.value).toBe('NONE')
})
