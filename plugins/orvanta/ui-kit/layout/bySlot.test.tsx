/*
 * Checks that bySlot sorts children into lists by role, and that it takes a lone child as well as
 * a list.
 */
import { createElement } from 'react'
import { expect, test } from 'vitest'
import { bySlot } from './bySlot.ts'

const part = (layoutRole: string | undefined, id: string) => createElement('p', { layoutRole, id } as object)

test('every child stands in the slot of its role, in order; strangers and empty ones in none', () => {
  const children = [
    part('side', 'a'),
    null,
    part('top', 'b'),
    part(undefined, 'c'),
    part('other', 'd'),
    part('side', 'e'),
  ]
  const slots = bySlot(children, { TOP: 'top', SIDE: 'side', END: 'end' } as const)
  const ids = Object.entries(slots).map(([role, parts]) => [
    role,
    ...parts.map(({ props }) => (props as { id: string }).id),
  ])
  // The slots follow the order of the roles, so b leads although a was given first. END has no
  // part but still gets an empty list.
  expect(ids).toEqual([['top', 'b'], ['side', 'a', 'e'], ['end']])
  expect(bySlot(part('top', 'x'), { TOP: 'top' }).top).toHaveLength(1)
})
