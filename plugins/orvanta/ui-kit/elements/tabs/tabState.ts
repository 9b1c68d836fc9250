/** Which tab is shown and which have been, in the order of their first showing: their contents stay. */
export interface TabState {
  selected: number
  opened: readonly number[]
}

export function showTab(opened: readonly number[], selected: number): TabState {
  return { selected, opened: opened.includes(selected) ? opened : [...opened, selected] }
}
