import { isSameName } from '#classes/ui-notebook/model/isSameName.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { joinParagraphs } from '../saves/joinChanges.ts'
import { type SentNote, saveNote, sentText } from './changeNotes.ts'
import { listNotes, type Note } from './records.ts'

/**
 * Stores what a student has written in a lesson. Nobody may be there to answer a question any more, so that what the page
 * has got since the student loaded it is joined with the new text. A name that is there already means that page.
 */
export function writeInLesson(actor: Actor, notebook: Entry, sent: SentNote, loaded?: string) {
  const pages = listNotes(actor.db, notebook).filter(({ sectionId }) => sectionId)
  const own = pages.find(({ id }) => id === sent.id)
  const known = own ?? pages.find(({ name }) => isSameName(name, sent.name))
  const text = sentText(sent) ?? ''
  const joined = joinParagraphs({ loaded: own ? loaded : '', sent: text, stored: textOf(known) })
  const components = [{ blob: { content: joined } }]
  const name = own ? sent.name : (known?.name ?? sent.name)
  const kept = { id: known?.id, name, type: 'NOTE', lastUpdatedOn: undefined, components } as const
  // What was joined is clean already.
  const page = saveNote(actor, notebook, { ...sent, ...kept }, (joined) => joined)
  return { page, isJoined: joined !== cleanRichText(text) }
}

const textOf = (page?: Note) => page?.components[0]?.blob.content ?? ''
