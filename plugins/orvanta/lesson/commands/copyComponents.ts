import { generateHouseId } from '#foundation/users/houseIds.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type { Component, NewComponent } from '../model/Component.ts'
import { readPixels } from '../model/readPixels.ts'

/**
 * Copies under new ids, backmost first. A group or a line among them names the copies of its members and shapes;
 * no action names a copy.
 */
export function copyComponents(components: readonly NewComponent[]): Component[] {
  const originals = components.toSorted((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
  const ids = originals.map(() => generateHouseId())
  const renamed = new Map(
    originals.flatMap(({ id, blob }, index) => [id, blob?.transientId].map((name) => [name, ids[index]!] as const)),
  )
  renamed.delete(undefined)

  return originals.map(({ type, styles = {}, blob = {}, resource }, index) => {
    const { transientId, targetId, createId, annotationCache, joinHead, joinTail, ...kept } = deepcopy(blob)
    const id = ids[index]!
    const [head, tail] = [renamed.get(joinHead), renamed.get(joinTail)]
    const isJoinedTo = originals.some(({ blob }) =>
      [blob?.joinHead, blob?.joinTail].some((to) => renamed.get(to) === id),
    )
    return {
      id,
      type,
      styles: deepcopy(styles),
      ...(resource && { resource }),
      blob: {
        ...kept,
        ...(kept.components && { components: kept.components.flatMap((member) => renamed.get(member) ?? []) }),
        ...(head && { joinHead: head }),
        ...(tail && { joinTail: tail }),
        ...(isJoinedTo && { transientId: id }),
      },
    }
  })
}

/** A copy at another place, in whole pixels. */
export function shiftCopy<Copy extends NewComponent>(copy: Copy, across: number, down: number): Copy {
  const [left, top] = [readPixels(copy.styles?.left) + across, readPixels(copy.styles?.top) + down]
  return { ...copy, styles: { ...copy.styles, left: Math.trunc(left), top: Math.trunc(top) } }
}
