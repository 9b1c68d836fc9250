import { idOf } from './processData.ts'

interface SelectionRules {
  idProperty: string
  maxSelection: number
  minSelection: number
  canUnselect: boolean
}

/** The selection after a click on an item. The same list comes back when the rules allow no change. */
export function selectionAfterClick<Item extends object>(selection: Item[], item: Item, rules: SelectionRules): Item[] {
  const others = selection.filter((selected) => idOf(selected, rules.idProperty) !== idOf(item, rules.idProperty))
  if (others.length === selection.length) return [...selection, item].slice(-rules.maxSelection)
  const isAllowed = rules.canUnselect && (others.length === 0 || others.length >= rules.minSelection)
  return isAllowed ? others : selection
}
