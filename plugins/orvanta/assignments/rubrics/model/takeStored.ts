/*
 * Brings a saved rubric back to a page that may have been edited while the save ran. keepKeys
 * gives the stored parts their temporary keys again, and layChanges puts later edits over the
 * stored rubric. Both pair sent and stored parts by place, so the stored grid must have the order
 * of the sent one. Changes are found by object identity, so an edit must replace the objects it
 * touches, not alter them.
 */
import { type GroomedRubric, type Keyed, keyOf, type RubricRow } from './Rubric.ts'

/** The stored rubric, whose rows and cells are still known by their keys on the page that has sent it. */
export function keepKeys(stored: GroomedRubric, sent: GroomedRubric): GroomedRubric {
  const keep = <Cell extends Keyed>(cells: readonly Cell[], before: readonly Keyed[] = []) =>
    cells.map((cell, place) => ({ tmpId: before[place]?.tmpId, ...cell }))
  const table = stored.table.map(({ criteria, performance }, place) => ({
    criteria: { tmpId: sent.table[place]?.criteria.tmpId, ...criteria },
    performance: keep(performance, sent.table[place]?.performance),
  }))
  return { ...stored, header: keep(stored.header, sent.header), table }
}

/** The stored rubric with all that was changed in it while it was on its way. */
export function layChanges(now: GroomedRubric, sent: GroomedRubric, stored: GroomedRubric): GroomedRubric {
  if (now === sent) return stored
  const takeCells = <Cell extends Keyed>(cells: readonly Cell[], before: readonly Cell[], kept: readonly Cell[]) =>
    cells.map((cell) => {
      const place = before.findIndex((one) => keyOf(one) === keyOf(cell))
      // An untouched cell becomes the stored one; an edited cell keeps its edits but takes the
      // stored id. For a cell added since, place is -1, so it finds no counterpart and keeps its
      // own id.
      return cell === before[place] ? kept[place]! : { ...kept[place], ...cell, id: kept[place]?.id ?? cell.id }
    })
  const takeRow = (row: RubricRow): RubricRow => {
    const place = sent.table.findIndex(({ criteria }) => keyOf(criteria) === keyOf(row.criteria))
    const [before, kept] = [sent.table[place], stored.table[place]]
    // A row added since the sending has no stored counterpart yet.
    if (!before || !kept) return row
    const [criteria] = takeCells([row.criteria], [before.criteria], [kept.criteria])
    return { criteria: criteria!, performance: takeCells(row.performance, before.performance, kept.performance) }
  }
  // A changed header or table passes this test too, but the merged ones are spread later and
  // replace it.
  const isChanged = ([name, value]: [string, unknown]) => value !== sent[name as keyof GroomedRubric]
  return {
    ...stored,
    ...Object.fromEntries(Object.entries(now).filter(isChanged)),
    header: takeCells(now.header, sent.header, stored.header),
    table: now.table.map(takeRow),
  }
}
