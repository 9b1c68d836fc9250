import type { Component } from '../model/Component.ts'

export interface Layer {
  id: string
  ordinal: number
}

export type LayerMove = 'sendToBack' | 'sendBackwards' | 'bringForwards' | 'bringToFront'

/** The drawing order of all components of a card, backmost first. */
export function readLayers(components: readonly Component[]): Layer[] {
  return sorted(components.map(({ id, ordinal = 0 }) => ({ id, ordinal })))
}

/** The drawing order after the chosen components have moved; among themselves they keep their order. */
export function reorderComponents(
  layers: readonly Layer[],
  chosenIds: readonly string[],
  move: LayerMove,
  now = Date.now(),
): Layer[] {
  const isChosen = ({ id }: Layer) => chosenIds.includes(id)
  const [chosen, others] = [layers.filter(isChosen), layers.filter((layer) => !isChosen(layer))]
  if (move === 'sendToBack') return renumber([...chosen, ...others])
  if (move === 'bringToFront') return renumber([...others, ...chosen])

  const step = move === 'bringForwards' ? 1 : -1
  // The one that leads goes first, so that none of the chosen passes another.
  return (step > 0 ? chosen.toReversed() : chosen).reduce(
    (order, { id }) => {
      const index = order.findIndex((layer) => layer.id === id)
      const neighbour = order[index + step]
      if (!neighbour || isChosen(neighbour)) return order
      const beyond = order[index + 2 * step]?.ordinal || (step > 0 ? now : neighbour.ordinal - 10)
      const ordinal = Math.floor((neighbour.ordinal + beyond) / 2)
      const swapped = order.with(index, neighbour).with(index + step, { id, ordinal })
      const fits = swapped.every((layer, at) => at === 0 || swapped[at - 1]!.ordinal < layer.ordinal)
      return fits ? swapped : renumber(swapped)
    },
    [...layers],
  )
}

const sorted = (layers: Layer[]): Layer[] => layers.sort((a, b) => a.ordinal - b.ordinal)
const renumber = (layers: Layer[]): Layer[] => layers.map(({ id }, index) => ({ id, ordinal: index * 10 }))
