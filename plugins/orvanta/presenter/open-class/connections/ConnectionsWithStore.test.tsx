// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { Board, HANDSET_RESPONSE } from '#foundation/board/Board.ts'
import { BoardEventBus } from '#foundation/events/buses.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import { ConnectionsWithStore } from './ConnectionsWithStore.tsx'

// The components read their captions from the shared `lang` object while they render, so it is
// filled before the first render. The test takes its button names from the same `root`.
Object.assign(lang, root)
// Without this flag React warns that the environment does not support `act`.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

test('a poll that starts while handsets are named has them: it goes on after the view, and answers are no names', async () => {
  const page = createRoot(document.body.appendChild(document.createElement('div')))
  // Takes the first button whose text contains the name. If there is none the press does nothing,
  // and only the expectations at the end fail.
  const press = (name: string) =>
    act(async () => [...document.querySelectorAll('button')].find((one) => one.textContent?.includes(name))?.click())
  vi.spyOn(Board, 'isConnected').mockReturnValue(true)
  // `stopQuestion` is only watched and still runs, while `addUser` is replaced, so no name reaches
  // the real store.
  const [stop, addUser] = [vi.spyOn(Board, 'stopQuestion'), vi.spyOn(ClassSessionStore, 'addUser').mockReturnValue()]
  await act(async () => page.render(<ConnectionsWithStore store={ClassSessionStore} />))
  const { title, cta } = root.elementOpenClass.connectionsPanelHeader.accordion
  await press(title)
  await press(cta)
  BoardEventBus.trigger(HANDSET_RESPONSE, { uid: '7', data: 'Kim' })
  Board.askTextQuestion('question')
  // The listener is still bound here, since the view is still naming. Only its question to the
  // board keeps this answer from becoming a second name.
  BoardEventBus.trigger(HANDSET_RESPONSE, { uid: '7', data: 'a whale' })
  await act(async () => page.unmount())
  expect(addUser.mock.calls).toMatchObject([[{ userName: 'Kim' }]])
  expect(stop).not.toHaveBeenCalled()
})
