/*
 * Has a teacher edit the same question bank in two windows and checks that the words still
 * expected stand once in the stored questions. The first window makes three questions before the
 * second opens, so both start with something to edit. Steps write, save, switch, add, catch up or
 * delete, and their requests are left running. What counts in the end is the set of kept words: a
 * written word enters it, and leaves it when its question is deleted or when a window overwrites a
 * stored version that had it.
 */
import './pageRequests.ts'
import { ItemBankManager, isQuestion } from '#assessment/bank/page/ItemBankManager.ts'
import { ItemBankService } from '#assessment/bank/services/ItemBankService.ts'
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { listBankQuestions } from '#tenant-server/src/resources/itemBanks/records.ts'
import { type Kind, until } from './Play.ts'
import { addWord, countWords } from './words.ts'

const WORDS = /\bword\d+of\d\b/g

/** A teacher writes the questions of one item bank in two windows. Asked which version stays, they keep their own. */
export const itemBank: Kind = async (school, devices, random) => {
  await Promise.all(devices.map((device) => device.signIn('teacher')))
  const { id } = await devices[0]!.run(() => ItemBankService.saveActivityBank('Trees'))
  const open = async (place: number) => {
    const manager = new ItemBankManager({ entityId: id })
    await devices[place]!.run(() => manager.open())
    return manager
  }
  const wordsIn = (text = ''): string[] => text.match(WORDS) ?? []
  const textOf = ({ editingItem }: ItemBankManager) => (isQuestion(editingItem) ? (editingItem.instructions ?? '') : '')
  const pages = [await open(0)]
  const deleting = new Set<number>()
  /** Of all words that were written, those that nobody has given up who knew of them. */
  const kept = new Set<string>()
  const giveUp = (text: string) => wordsIn(text).forEach((word) => void kept.delete(word))

  const edit = (place: number, change: (text: string) => string) => {
    const page = pages[place]!
    if (isQuestion(page.editingItem))
      page.edit((question: Question) => ({ ...question, instructions: change(question.instructions ?? '') }))
  }
  let count = 0
  const write = (place: number) => {
    const word = `word${count++}of${place}`
    edit(place, (text) => addWord(text, word, random()))
    // With no question being edited the word has landed nowhere, so it is read back before it is
    // expected.
    if (textOf(pages[place]!).includes(word)) kept.add(word)
  }
  for (let made = 0; made < 3; made++) {
    await devices[0]!.run(() => pages[0]!.addQuestion(QUESTION_TYPES.LONG_TEXT.id))
    write(0)
    await devices[0]!.run(() => pages[0]!.save())
  }
  pages.push(await open(1))
  devices.forEach((device, place) => {
    // Replacing drops the stored words that this window lacks. If word3of0 and word4of1 are stored
    // and the window shows word3of0 alone, word4of1 is given up and word3of0 stays expected.
    device.askToReplace = () => {
      const { editingItem } = pages[place]!
      const stored = listBankQuestions(school.db, id).find((question) => question.id === editingItem.id)
      const own = wordsIn(textOf(pages[place]!))
      giveUp(
        wordsIn(stored?.instructions)
          .filter((word) => !own.includes(word))
          .join(' '),
      )
      return true
    }
  })

  return {
    act(place) {
      const [device, page] = [devices[place]!, pages[place]!]
      const chance = random()
      // Undefined while the list is empty; a chance of 0.7 then falls through to adding a
      // question.
      const item = page.activityPage.data[Math.floor(random() * page.activityPage.data.length)]
      // What fails has told so.
      const run = (work: () => Promise<unknown>) => void device.run(() => work().catch(() => undefined))
      // Nobody writes on what they have just deleted.
      if (deleting.has(place)) return
      if (chance < 0.4) write(place)
      else if (chance < 0.6) run(() => page.savePendingChanges())
      else if (chance < 0.85 && item) run(() => page.fetchItem(item as Question))
      else if (chance < 0.9) run(() => page.addQuestion(QUESTION_TYPES.LONG_TEXT.id))
      else if (chance < 0.95) run(() => page.catchUp())
      else if (isQuestion(page.editingItem)) {
        // Given up before the request starts. The mark is lifted even if deleting fails, so the
        // window can go on.
        giveUp(textOf(page))
        deleting.add(place)
        run(() => page.deleteQuestion().finally(() => deleting.delete(place)))
      }
    },
    async settle() {
      for (const [place, page] of pages.entries()) {
        await devices[place]!.run(() => page.savePendingChanges().catch(() => undefined))
        await until(() => !page.isModified, 'an item bank is saved')
      }
      const stored = listBankQuestions(school.db, id).map(({ instructions = '' }) => instructions)
      // The questions are joined into one text, so a word that ended up in two of them counts as
      // two.
      return countWords(stored.join('\n'), [...kept])
    },
  }
}
