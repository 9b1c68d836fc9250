import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { root as texts } from '#strings/root.ts'

// Tools take their texts when they are defined, so a test imports this file before them.
Object.assign(lang, texts)
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

/** Draws an element for the length of a test. The answer draws another in its place. */
export async function render(element: ReactNode): Promise<(next: ReactNode) => Promise<void>> {
  const holder = document.body.appendChild(document.createElement('div'))
  const root = createRoot(holder)
  onTestFinished(async () => {
    await act(async () => root.unmount())
    holder.remove()
    // On a slow machine they would still stand in the next test.
    clearNotices()
  })
  const draw = (next: ReactNode) => act(async () => root.render(next))
  await draw(element)
  return draw
}

/** The button of that name which a user could see. */
export function findButton(name: string): HTMLButtonElement | undefined {
  return [...document.querySelectorAll('button')].find(
    (button) => !button.closest('[hidden]') && (button.getAttribute('aria-label') ?? button.textContent) === name,
  )
}

export async function press(...names: string[]): Promise<void> {
  for (const name of names) {
    const button = findButton(name)
    if (!button) throw new Error(`There is no button "${name}"`)
    await act(async () => button.click())
  }
}
