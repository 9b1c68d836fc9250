import type { Component } from '../model/Component.ts'
import { outermost, withMembers } from './groupComponents.ts'

/** How a component was before it was played with, and how it became by that. */
type Played = { was?: Component; became?: Component } | undefined

/**
 * The piece in which somebody writes, with all its members, if it is a copy that came by playing. Of a stack that clones on
 * drag, the first piece pulled off is the lesson's own, and a copy lies in its place: that `stack` comes along.
 */
export function findWrittenPiece(
  components: readonly Component[],
  id: string,
  find: (id: string) => Played,
): { piece: Component[]; stack: Component[] } {
  const isCopy = (one: Component) => Boolean(find(one.id)?.became && !find(one.id)?.was)
  const piece = outermost(components).find((one) => withMembers(components, [one]).some((member) => member.id === id))
  const place = piece && find(piece.id)?.was?.blob.targetId
  const stack = components.filter((one) => place && one.blob.targetId === place && isCopy(one))
  const isPlayed = piece && (stack.length > 0 || isCopy(piece))
  return { piece: isPlayed ? withMembers(components, [piece]) : [], stack: withMembers(components, stack) }
}
