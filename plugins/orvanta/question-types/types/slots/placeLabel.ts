import { swap } from '../../rules/options.ts'

/**
 * The label in each slot after one thing was put on another: a slot, given by its place, or a label of the pool.
 * Nothing if that changes nothing.
 */
export function placeLabel<Label extends object>(
  held: readonly (Label | undefined)[],
  from: number | Label,
  to: number | Label,
): (Label | undefined)[] | undefined {
  const put = (slot: number, label?: Label) =>
    held.map((each, at) => (at === slot ? label : each === label ? undefined : each))
  if (typeof from !== 'number') return typeof to === 'number' ? put(to, from) : undefined
  if (typeof to === 'number') return held[from] ? swap(held, from, to) : undefined
  return put(from, held[from] ? undefined : to)
}
