// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { ShownWork } from '#foundation/utils/ShownWork.ts'
import { root as texts } from '#strings/root.ts'
import { idOfLong } from './idOfLong.ts'
import { SanitizedHtml } from './SanitizedHtml.tsx'

Object.assign(lang, texts)
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

test('a text at which the last page stood still waits wherever it is shown, and its row has its first words', async () => {
  // Each text has 200 words of six characters with their space, 1200 in all; the counts below rest
  // on this.
  const [heavy, other] = ['heavy ', 'other '].map((word) => word.repeat(200))
  vi.setSystemTime(0)
  // Work that was begun long ago and never ended stands for a page that stood still at this text.
  // Only the heavy one is marked.
  new ShownWork().begin(idOfLong(heavy)!, () => false)
  vi.useRealTimers()
  const holder = document.body.appendChild(document.createElement('main'))
  const root = createRoot(holder)
  const row = (text?: string) => (
    <button type="button">
      <SanitizedHtml textFriendly text={text} />
    </button>
  )
  await act(async () =>
    root.render([
      <SanitizedHtml key="text" isBlock text={heavy} />,
      <p key="rows">
        {row(heavy)}
        {row(other)}
      </p>,
    ]),
  )
  const words = (text: string | null) => text!.match(/heavy|other/g)?.length
  const rows = () => Array.from(holder.querySelectorAll('p button'), ({ textContent }) => words(textContent))
  // The waiting block shows none of its words. The heavy row shows 33, which is 198 characters,
  // while the other row is whole.
  expect([words(holder.firstElementChild!.textContent), rows()]).toEqual([undefined, [33, 200]])
  // A row may itself be a button, and HTML allows no button inside another.
  expect(holder.querySelector('button button')).toBeNull()
  await act(async () => holder.querySelector('button')!.click())
  // One press on the block brings back both places: 200 words there and 200 in the row.
  expect(holder.textContent!.match(/heavy/g)).toHaveLength(400)
  await act(async () => root.unmount())
})
