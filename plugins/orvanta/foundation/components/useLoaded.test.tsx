// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { useLoaded } from './useLoaded.ts'

function View({ load }: { load: () => Promise<string> }) {
  // The key never changes here, so after the first fetch only a click starts another.
  const { value = 'loading', hasFailed, reload } = useLoaded('', load)
  return (
    <button type="button" onClick={reload}>
      {hasFailed ? 'failed' : value}
    </button>
  )
}

test('what has come stays while it is read again, but a failure goes', async () => {
  const never = () => new Promise<string>(() => {})
  // One answer for each fetch: the first render takes the failure, three clicks the rest. Those
  // that never settle hold the state in between still.
  const answers = [() => Promise.reject(new Error('no answer')), never, () => Promise.resolve('here'), never]
  await render(<View load={() => answers.shift()!()} />)
  const button = document.querySelector('button')!
  const shown = [button.textContent]
  while (answers.length > 0) {
    await act(async () => button.click())
    shown.push(button.textContent)
  }
  // Reloading drops the failure and shows loading, whereas the value that came stays through the
  // last fetch.
  expect(shown).toEqual(['failed', 'loading', 'here', 'here'])
})
