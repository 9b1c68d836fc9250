import { type Random, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { countPlayedRows, isFilled } from '../document/checkRows.ts'
import type { ActivityBlob, ActivityColumn, ActivityItem } from '../document/LearningActivity.ts'

export interface SelectedItem extends ActivityItem {
  /** What its cell holds besides text and picture. */
  extra: Record<string, unknown>
}

/** The rows that one game plays, in their order: no empty ones, and by chance as many as the settings ask for. */
export function selectRows(
  content: ActivityColumn[],
  blob: ActivityBlob,
  random: Random,
): ActivityColumn<SelectedItem>[] {
  // A row without a first cell holds only what another game has left in columns that this one doesn't show.
  const candidates = (content[0]?.items ?? []).filter(isFilled).map(({ ordinal }) => ordinal)
  const played = new Set(shuffleArray(candidates, random).slice(0, countPlayedRows(blob, candidates.length)))
  return content.map(({ ordinal, items }) => {
    // They belong together by their position, which dropping rows changes.
    const extras = blob.extendedContent?.find((column) => column.ordinal === ordinal)?.items
    const whole = items.map((item, position) => ({ ...item, extra: extras?.[position] ?? {} }))
    return { ordinal, items: whole.filter((item) => played.has(item.ordinal)) }
  })
}
