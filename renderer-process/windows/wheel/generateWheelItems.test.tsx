// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { generateWheelItems, type WheelItemRecord } from './generateWheelItems.tsx'

/**
 * Each call replaces the whole body, so only the latest ring is in the document. A missing badge
 * element gives undefined, which keeps it apart from a badge that shows 0.
 */
function sectors(items: WheelItemRecord[], halfWheel?: boolean) {
  document.body.innerHTML = renderToStaticMarkup(<ul>{generateWheelItems(items, halfWheel)}</ul>)
  return [...document.querySelectorAll<HTMLElement>('li')].map((sector) => ({
    classes: sector.className,
    transform: sector.style.transform,
    isHidden: sector.style.display === 'none',
    icon: sector.querySelector<HTMLElement>('.wheel-icon')!.style.transform,
    badge: sector.querySelector('.icon-count')?.textContent,
  }))
}

test('nine sectors share the circle and keep their icons upright', () => {
  const ring = sectors(Array.from({ length: 9 }, () => ({ name: 'Menu List' })))
  // Nine items make a step of 360 / 9 = 40 degrees and a skew of 90 - 40 = 50. The space in the
  // name splits it into two classes.
  expect(ring[0]).toMatchObject({ classes: 'menu list', transform: 'rotate(0deg) skew(50deg)' })
  // The last index gives 8 * 40 = 320. The icon undoes the sector's transforms in reverse order,
  // first the skew and then the turn.
  expect(ring[8]).toMatchObject({ transform: 'rotate(320deg) skew(50deg)', icon: 'skew(-50deg) rotate(-320deg)' })
})

test('a half ring is turned round, its icons are not, and sectors without a name are hidden', () => {
  const names = ['Stop', 'Timer', 'Record', '', '', '']
  const ring = sectors(
    names.map((name) => ({ name })),
    true,
  )
  expect(ring.map(({ isHidden }) => isHidden)).toEqual([false, false, false, true, true, true])
  // Hidden sectors still count towards the step, 360 / 6 = 60. The half turn is added to the
  // icon's: 180 - 60 = 120.
  expect(ring[1]).toMatchObject({ transform: 'rotate(60deg) skew(30deg)', icon: 'skew(-30deg) rotate(120deg)' })
})

test('a badge shows numbers, also 0, and nothing else', () => {
  const ring = sectors([{ name: 'Class', count: 0 }, { name: 'Send', count: false }, { name: 'Poll' }])
  expect(ring.map(({ badge }) => badge)).toEqual(['0', undefined, undefined])
})
