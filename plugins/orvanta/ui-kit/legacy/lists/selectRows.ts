interface Modifiers {
  shiftKey: boolean
  ctrlKey: boolean
  metaKey: boolean
}

/** The ids that are selected after a click on a row of a list that allows several; the newest stands last. */
export function selectRows(selected: string[], id: string, rows: string[], keys: Modifiers): string[] {
  const last = selected.at(-1)
  const others = selected.filter((other) => other !== id)
  if (keys.shiftKey && last !== undefined) {
    const [from = 0, to = 0] = [rows.indexOf(last), rows.indexOf(id)].sort((a, b) => a - b)
    return [...rows.slice(from, to + 1).filter((row) => row !== id), id]
  }
  if (!keys.ctrlKey && !keys.metaKey) return [id]
  return others.length && others.length < selected.length ? others : [...others, id]
}
