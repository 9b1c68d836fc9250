/*
 * Words the position of a notebook entry by counting the sections, or the notes that share its
 * section.
 */
import { lang } from '#foundation/locale/lang.ts'

/** A section of a notebook, or a note in one. */
export interface NotebookEntry {
  id?: string
  type?: string
  name?: string
  segment?: { id?: string }
  components?: { blob?: { content?: string } }[]
}

/** Where an entry stands in its notebook, in words. */
export function notebookCaption(entries: readonly NotebookEntry[], entry: NotebookEntry): string {
  const { noteLbl, ofLbl, sectionLbl } = lang.core.lessonPreview
  const sections = entries.filter(({ type }) => type === 'NOTE_SECTION')
  if (entry.type === 'NOTE_SECTION') {
    const name = entry.name || lang.core.carousel.defaultFirstSegmentName
    // Found by identity, so `entry` must be an object from `entries`; a copy would be numbered 0.
    return `${sectionLbl} ${sections.indexOf(entry) + 1} ${ofLbl} ${sections.length}: ${name} `
  }
  // A note whose section isn't found gives -1, raised to 0, and is captioned under section 1.
  const place = Math.max(
    0,
    sections.findIndex(({ id }) => id === entry.segment?.id),
  )
  const notes = entries.filter(({ type, segment }) => type === 'NOTE' && segment?.id === entry.segment?.id)
  return `${sectionLbl} ${place + 1} : ${entry.name || `${noteLbl} ${notes.indexOf(entry) + 1} ${ofLbl} ${notes.length}`}`
}
