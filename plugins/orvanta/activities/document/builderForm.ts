/*
 * Turns the played form, a table by columns, into the edited form, a table by rows, and back.
 * Theme and background move into the blob for editing and out of it again. Fields beyond text and
 * picture travel in `extendedContent`, matched to items by position, so both directions must count
 * items alike.
 */
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import type {
  ActivityColumn,
  DatasetCell,
  LearningActivityBuilderForm,
  LearningActivityDocument,
} from './LearningActivity.ts'

export function convertToBuilder(document: LearningActivityDocument): LearningActivityBuilderForm {
  if (!document.content) return document
  const { content = [], theme, backgroundResourceId, blob = {}, ...form } = deepcopy(document)
  // The last item stands for the column's highest row, so items must be sorted by `ordinal`.
  // Columns that end at rows 1 and 4 give 5 rows; no items give none.
  const rowCount = Math.max(0, ...content.map(({ items }) => (items.at(-1)?.ordinal ?? -1) + 1))
  const rows = Array.from({ length: rowCount }, () => content.map((): DatasetCell => ({ text: null, image: null })))
  content.forEach((column, place) => {
    const extended = blob.extendedContent?.find(({ ordinal }) => ordinal === column.ordinal)
    // `ordinal` is the row, `position` the count within the column. If row 0 has no item, that of
    // row 1 has position 0.
    column.items.forEach(({ ordinal, text, image }, position) => {
      const row = rows[ordinal]
      // Games play these two, whatever is stored beside them. So they are also what is checked.
      if (row) row[place] = { ...extended?.items[position], text, image }
    })
  })
  // The extra fields now live in their cells. A copy left here would come back in other rows once those are gone.
  const { extendedContent: _, ...settings } = blob
  return { ...form, blob: { ...settings, content: rows, theme, customBackground: backgroundResourceId } }
}

export function convertFromBuilder(form: LearningActivityBuilderForm): LearningActivityDocument {
  const { blob: formBlob = {}, ...document } = deepcopy(form)
  const { content: rows = [], theme = null, customBackground = null, ...blob } = formBlob
  const length = Math.max(0, ...rows.map((row) => row.length))
  const content = Array.from({ length }, (_, ordinal): ActivityColumn => ({ ordinal, items: [] }))
  const extended = content.map(({ ordinal }) => ({ ordinal, items: [] as Record<string, unknown>[] }))
  rows.forEach((row, ordinal) => {
    row.forEach((cell, column) => {
      // A cell without keys leaves a gap; `{ text: null }` still becomes an item.
      if (Object.keys(cell ?? {}).length === 0) return
      const { text, image, ordinal: _, ...extra } = cell
      content[column]!.items.push({ text, image, ordinal })
      // Pushed even when empty, or later entries would slip to other items.
      extended[column]!.items.push(extra)
    })
  })
  const hasExtraFields = extended.some(({ items }) => items.some((extra) => Object.keys(extra).length > 0))
  if (hasExtraFields) blob.extendedContent = extended
  return { ...document, blob, content, theme, backgroundResourceId: customBackground }
}
