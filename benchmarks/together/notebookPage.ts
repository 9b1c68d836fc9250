/*
 * Lets one student edit the same notebook page on several devices and checks that her words stand
 * once in the page as the server returns it. A device's page holds its current text beside the
 * clean note, the state last loaded or saved. Saves of one device run in a chain, while different
 * devices save independently and can meet at the server. Reading and storing go through services
 * that find their device by the run around them, so a request made outside of one is rejected.
 */
import './pageRequests.ts'
import { hasUnsavedText, type LessonNote, storeNote } from '#classes/ui-notebook/editor/LessonNote.ts'
import { NotebookService } from '#classes/ui-notebook/model/NotebookService.ts'
import { type Note, NoteModel } from '#classes/ui-notebook/model/NoteModel.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { type Kind, until } from './Play.ts'
import { addWord, countWords } from './words.ts'

/** A student writes on one page of a notebook on the laptop and on the phone. */
export const notebookPage: Kind = async (_, devices, random) => {
  await Promise.all(devices.map((device) => device.signIn('student1')))
  const blank = { sectionId: null, cleanNote: {}, notebookName: generateHouseId(), pageName: 'Oak' }
  const { noteBookId } = await devices[0]!.run(() => storeNote({ ...blank, noteContent: '<p>Leaves</p>' }, 1))
  const readPage = async () => {
    const { notes } = await NotebookService.fetchNotebookDetail(noteBookId)
    return NoteModel.fromSchema(notes.find(({ name }) => name === blank.pageName)!)
  }
  const open = (cleanNote: Note): LessonNote => ({
    ...{ ...blank, cleanNote, noteContent: cleanNote.noteContent ?? '' },
    activeNotebook: { id: noteBookId, name: blank.notebookName },
  })
  const pages = await Promise.all(devices.map((device) => device.run(async () => open(await readPage()))))
  const saving = devices.map(() => Promise.resolve())
  const written: string[] = []

  /** As the notes of a lesson do it: one save after the other. */
  const save = (place: number) => {
    saving[place] = saving[place]!.then(async () => {
      const page = pages[place]!
      // Taken before the request and put back as the clean text after it: a word added meanwhile
      // is not mistaken for saved.
      const { noteContent } = page
      if (!hasUnsavedText(page)) return
      const saved = await devices[place]!.run(() => storeNote(page, 1))
      page.cleanNote = { ...NoteModel.fromSchema(saved), noteContent }
    })
    return saving[place]
  }

  return {
    act(place) {
      const page = pages[place]!
      const chance = random()
      if (chance < 0.3) void save(place)
      else if (chance < 0.4 && !hasUnsavedText(page)) {
        void devices[place]!.run(async () => {
          const stored = await readPage().catch(() => undefined)
          // She may have written, or another reload may have finished, while this one was on its
          // way; her page then stays as it is.
          if (stored && pages[place] === page && !hasUnsavedText(page)) pages[place] = open(stored)
        })
      } else {
        // A chance between 0.3 and 0.4 also ends up here if the page has unsaved text.
        const word = `word${written.length}of${place}`
        written.push(word)
        page.noteContent = addWord(page.noteContent, word, random())
      }
    },
    async settle() {
      for (const place of devices.keys()) {
        await save(place)
        await until(() => !hasUnsavedText(pages[place]!), 'a page of a notebook is saved')
      }
      const stored = await devices[0]!.run(readPage)
      return countWords(stored.noteContent ?? '', written)
    },
  }
}
