/*
 * Sets two teachers to work on one lesson and compares three views of it at the end: what the book
 * expects, what is stored and what the pages show. Steps either change the lesson through a page's
 * editing controller or move that page's line, so edits and the traffic they cause advance
 * separately. An edit goes through one function, which reads the texts before and after it and
 * notes both in the book. Settling moves the lines until nothing is pending, then collects the
 * disagreements; an empty list means there are none.
 */
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { ProfiledUser } from '#foundation/users/UserContext.ts'
import type { Random } from '#foundation/utils/shuffleArray.ts'
import { LESSON_EVENT } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import { LessonEditingController } from '#lesson/editing/LessonEditingController.ts'
import { getAllCards } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { updateEntry } from '#tenant-server/src/resources/drive/core/updateEntry.ts'
import { readLesson } from '#tenant-server/src/resources/lessons/records.ts'
import { findLessonEntry } from '#tenant-server/src/resources/lessons/rights.ts'
import { Book, type Text } from './Book.ts'
import { LessonLine } from './LessonLine.ts'
import { actorOf, type Kind } from './Play.ts'
import { addWord } from './words.ts'

const TEACHERS = ['teacher', 'teacher2']
const MOST_MOVES = 10_000
/** Copies of copies would never end. */
const MOST_CARDS = 12

/**
 * A page is replaced as a whole when it is reopened, so a box still being written in is forgotten
 * with it.
 */
interface Page {
  line: LessonLine
  manager: LessonEditingController
  /** A text box that is being written in, and the text that its writer had before them. */
  writing?: { id: string; seen: string }
}

/** Two teachers write texts and notes in one lesson, add, copy and remove boxes and cards, and take steps back. */
export const sharedLesson: Kind = async (school, devices, random) => {
  await Promise.all(devices.map((device, place) => device.signIn(TEACHERS[place]!)))
  const users = await Promise.all(devices.map((device) => device.post<ProfiledUser>('login/user', {})))
  const id = generateHouseId()
  const cards = [0, 1].map((ordinal) => ({
    ...{ id: generateHouseId(), type: 'TEACHER', isTeacherCard: true, ordinal, tracks: [], styles: {} },
    components: [textBox('Bus'), textBox('Tram')],
  }))
  await devices[0]!.post('lesson/saveLesson', { id, name: 'Ways to school', cards })
  updateEntry(actorOf(school, TEACHERS[0]!), findLessonEntry(school.db, id)!, { openCollaboration: true })

  const open = async (place: number): Promise<Page> => {
    const signature = generateHouseId(false)
    const line = new LessonLine({
      device: devices[place]!,
      user: users[place]!,
      signature,
      findBus: () => school.server.bus,
    })
    // Started but not awaited yet: the loop moves the line until it is quiet, and the lesson is
    // taken after that.
    const loading = line.run(() => line.load(id))
    while (!line.isQuiet) await line.move(random)
    const { lesson } = await loading
    const params = { lesson, disableCollaborativeEditing: true, ...line.transport }
    return { line, manager: line.run(() => new LessonEditingController(params)) }
  }
  const pages = await Promise.all([open(0), open(1)])
  const book = new Book()
  let count = 0

  async function raise(place: number, type: string, data: EditData): Promise<void> {
    const page = pages[place]!
    const { line, manager, writing } = page
    const { handleCardEvent, handleComponentEvent, handleLessonEvent } = manager
    // The part before the colon picks the handler; a type with neither card nor component in front
    // goes to the lesson's handler.
    const handle = { card: handleCardEvent, component: handleComponentEvent }[type.split(':')[0]!] ?? handleLessonEvent
    const before = textsIn(manager.lesson)
    // Some cards can't be removed.
    const made = await line.run(() => handle({ type, data }).catch(() => undefined))
    const after = textsIn(manager.lesson)
    // What others remove is written to its end; an act of one's own ends it.
    const isThere = (texts: Text[]) => texts.some(({ id }) => id === writing?.id)
    // Without a box being written in, both lookups fail and nothing changes. Undo and redo end the
    // writing in any case, even if the box is still there.
    if (type === CARD_EVENT.HISTORY_CHANGE || (isThere(before) && !isThere(after))) page.writing = undefined
    // Redo is noted like an ordinary edit; a step back has a note of its own. For a copy, the new
    // ids are paired with those they came from, and the pairing is empty if the copy failed.
    if (type === CARD_EVENT.HISTORY_CHANGE && !data.isRedo) book.noteUndo(place, before, after)
    else if (type === CARD_EVENT.DUPLICATE)
      book.note(place, before, after, findOriginals(data.card as Card, made as Card))
    else book.note(place, before, after)
  }

  function write(place: number, chance: number): Promise<void> | undefined {
    count += 1
    const word = `word${count}of${place}`
    const page = pages[place]!
    const { lesson } = page.manager
    const card = pick(getAllCards(lesson), random)!
    const box = pick(card.components, random)
    const { writing } = page
    // Writing takes two steps: one remembers a box and its text, a later one sends the change
    // against that remembered text, whatever the lesson holds by then. If the text seen was one
    // paragraph, Bus, a random value of 0.3 puts the word behind Bus, and 0.7 puts it into a
    // paragraph below.
    if (writing) {
      page.writing = undefined
      const { id, seen } = writing
      const changes = { blob: [{ property: 'content', old: seen, value: addWord(seen, word, random()) }] }
      return raise(place, COMPONENT_EVENT.UPDATE, { component: { id }, changes })
    }
    if (chance < 0.6) {
      if (box) page.writing = { id: box.id, seen: String(box.blob.content) }
      return undefined
    }
    if (chance < 0.8) {
      const notes = addWord(card.notes ?? '', word, random())
      return raise(place, LESSON_EVENT.CARD_NOTE_CHANGED, { cardId: card.id, notes })
    }
    if (chance < 0.9) return raise(place, COMPONENT_EVENT.CREATE, { cardId: card.id, component: textBox(word) })
    return raise(place, CARD_EVENT.ADD, { cardType: 'TEACHER', index: 1, card: { components: [textBox(word)] } })
  }

  function rearrange(place: number, chance: number): Promise<void> | undefined {
    const { cards } = pages[place]!.manager.lesson
    const card = pick(cards, random)!
    const component = pick(card.components, random)
    if (chance < 0.3) return component && raise(place, COMPONENT_EVENT.REMOVE, { component })
    if (chance < 0.45) return raise(place, CARD_EVENT.REMOVE, { card })
    // The limit counts the cards of the lesson itself, not those in their tracks.
    if (chance < 0.5) return cards.length < MOST_CARDS ? raise(place, CARD_EVENT.DUPLICATE, { card }) : undefined
    if (chance < 0.6) return moveStudentCard(place)
    if (chance < 0.8) return raise(place, CARD_EVENT.HISTORY_CHANGE, { isRedo: random() < 0.3 })
    return raise(place, CARD_EVENT.SELECTION_CHANGE, { card, replaceSelection: true })
  }

  /** Below another card, or out to a place of its own. */
  function moveStudentCard(place: number): Promise<void> | undefined {
    const { cards } = pages[place]!.manager.lesson
    const [card, target] = [pick(cards, random)!, pick(cards, random)!]
    const [track] = card.tracks ?? []
    const move = { from: card.id, to: target.id }
    // A card without tracks goes below the target itself; otherwise its first track is moved, and
    // from names the card that holds it.
    if (!track) return raise(place, CARD_EVENT.SWAP_TEACHER_TO_STUDENT, { card, ...move })
    const type = random() < 0.5 ? CARD_EVENT.MOVE_STUDENT_CARD : CARD_EVENT.SWAP_STUDENT_TO_TEACHER
    return raise(place, type, { card: track, ...move })
  }

  async function reopen(place: number): Promise<void> {
    const { line, manager } = pages[place]!
    const { isOnline, isDeaf } = devices[place]!
    // Skipped while the device is offline or deaf or saves are pending: the new page loads the
    // lesson afresh and takes nothing over from the old one.
    if (!isOnline || isDeaf || manager.pendingSaves > 0) return
    line.run(() => manager.destroy())
    line.break()
    pages[place] = await open(place)
  }

  return {
    isQuick: true,
    async act(place) {
      const chance = random()
      if (chance < 0.02) await reopen(place)
      else if (chance < 0.3) await write(place, random())
      else if (chance < 0.4) await rearrange(place, random())
      else await pages[place]!.line.move(random)
      await new Promise(setImmediate)
    },
    async settle() {
      // Both pages must be done in the same round, as a message from one can give the other work
      // again.
      for (let moves = 0; !pages.every(({ line, manager }) => line.isQuiet && manager.pendingSaves === 0); moves++) {
        if (moves > MOST_MOVES) throw new Error('A page never said that all is saved')
        for (const { line } of pages) await line.move(random)
        await new Promise(setImmediate)
      }
      const stored = textsIn(readLesson(school.db, id)!)
      const shown = pages.map(({ manager }) => textsIn(manager.lesson))
      for (const { line, manager } of pages) line.run(() => manager.destroy())
      // Compared as JSON, so a different order of cards or boxes counts as well as a different
      // text.
      const others = shown.map((texts) => JSON.stringify(texts)).filter((texts) => texts !== JSON.stringify(stored))
      return [
        ...book.compare(stored),
        ...others.map((texts) => `A page shows ${texts} in place of ${JSON.stringify(stored)}`),
      ]
    },
  }
}

const pick = <Item>(items: readonly Item[], random: Random) => items[Math.floor(random() * items.length)]

const textBox = (words: string) => ({
  ...{ id: generateHouseId(), type: 'text', blob: { content: `<p>${words}</p>` } },
  styles: { left: 60, top: 60, width: 300, height: 60 },
})

/**
 * A card's notes stand under the card's id, ahead of its boxes. Missing notes count as empty text,
 * so a card without notes and one with cleared notes look alike.
 */
const textsIn = (lesson: Lesson): Text[] =>
  getAllCards(lesson).flatMap(({ id, notes, components }) => [
    { id, text: notes ?? '' },
    ...components.map((component) => ({ id: component.id, text: String(component.blob.content) })),
  ])

/** The ids in a card that a copy was made of, by those in the copy. */
function findOriginals(card: Card, copy: Card | undefined): Map<string, string> {
  const idsIn = ({ id, components, tracks = [] }: Card): string[] => [
    id,
    ...components.map((component) => component.id),
    ...tracks.flatMap(idsIn),
  ]
  // Pairs by position, which needs the copy to keep the order of boxes and tracks: a card c1 with
  // box b1, copied as c2 with b2, maps c2 to c1 and b2 to b1.
  const ids = idsIn(card)
  return new Map(copy ? idsIn(copy).map((id, at) => [id, ids[at]!]) : [])
}
