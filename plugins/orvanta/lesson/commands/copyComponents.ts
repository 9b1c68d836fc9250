import { generateHouseId } from '#foundation/users/houseIds.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import type { Component, NewComponent } from '../model/Component.ts'
import { readPixels } from '../model/readPixels.ts'

/**
 * Copies under new ids, backmost first. What names another of them, as a group, a line and an action do, then names
 * its copy; the actions of what isn't copied name none.
 */
export function copyComponents(components: readonly NewComponent[]): Component[] {
  const originals = components.toSorted((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
  const ids = originals.map(() => generateHouseId())
  const renamed = new Map(
    originals.flatMap(({ id, blob }, index) => [id, blob?.transientId].map((name) => [name, ids[index]!] as const)),
  )
  renamed.delete(undefined)
  const targetIds = new Map(originals.map(({ blob }) => [blob?.targetId, generateHouseId()]))
  targetIds.delete(undefined)

  return originals.map(({ type, styles = {}, blob = {}, resource }, index) => {
    const { transientId, targetId, actions, createId, annotationCache, joinHead, joinTail, ...kept } = deepcopy(blob)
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
        ...(targetId && { targetId: targetIds.get(targetId) }),
        ...(actions && { actions: renameTargets(actions, targetIds) }),
        ...(kept.components && { components: kept.components.flatMap((member) => renamed.get(member) ?? []) }),
        ...(head && { joinHead: head }),
        ...(tail && { joinTail: tail }),
        ...(isJoinedTo && { transientId: id }),
      },
    }
  })
}

/** Actions hold target ids both as values and as the keys of their lists. */
function renameTargets<Value>(value: Value, names: ReadonlyMap<unknown, string>): Value {
  const rename = <Inner>(inner: Inner) => (names.get(inner) ?? inner) as Inner
  if (Array.isArray(value)) return value.map((inner) => renameTargets(inner, names)) as Value
  if (!isPlainObject(value)) return rename(value)
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [rename(key), renameTargets(inner, names)]),
  ) as Value
}

/** A copy at another place, in whole pixels. */
export function shiftCopy<Copy extends NewComponent>(copy: Copy, across: number, down: number): Copy {
  const [left, top] = [readPixels(copy.styles?.left) + across, readPixels(copy.styles?.top) + down]
  return { ...copy, styles: { ...copy.styles, left: Math.trunc(left), top: Math.trunc(top) } }
}
