/*
 * Keeps a lesson's cards as one flat list, in which a segment is followed by its cards, and tells
 * observers what has changed. `init` sorts and numbers the stored cards, or makes a starting pair.
 * The editing methods work out the place first and, as a rule, hand the edit as a callback to
 * `change`, which runs it in a batch, renumbers the list, corrects the segment references and
 * triggers the named event. Student cards stand outside that list, in the `tracks` of a teacher
 * card, so the numbering passes them by.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { LegacyCardModel } from './LegacyCardModel.ts'
import { givenFields, LegacyModel } from './LegacyModel.ts'
import type { NewCard, NewLesson } from './Lesson.ts'

export const LEGACY_LESSON_EVENT = namesOf(
  'SEGMENT_ADDED',
  'SEGMENT_REMOVED',
  'SEGMENT_MOVED',
  'CARD_ADDED',
  'CARD_MOVED',
  'TRACK_ADDED',
  'TRACK_MOVED',
  'TRACK_TO_CARD',
  'CARD_TO_TRACK',
)

const DEFAULT_BACKGROUND = 'images/defaultbg.jpg'

type Model = LegacyCardModel
/** A card of the lesson, or its index. */
type Place = Model | number

/** A lesson as the older screens observe it. A change answers with its card, or with nothing when it can't be made. */
export class LegacyLessonModel extends LegacyModel {
  declare id?: string
  declare name: string
  declare cards: Model[]
  /** The stored ordinals weren't the cards' places. */
  declare __ordinalDirty?: boolean
  /**
   * Present only while `flagged` runs its work, so that a listener can tell a move from other
   * changes. A quiet move leaves it out.
   */
  declare __moving?: boolean
  declare __converting?: boolean
  /** Observers don't save while it is set. */
  declare doNotSave?: boolean

  override init(fields: object): void {
    const { cards: stored, ...given } = givenFields(fields) as NewLesson
    // Sorts a copy, so the caller's array keeps its order. A card without an ordinal sorts as 0.
    const records = stored?.length ? [...stored].sort((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0)) : defaultCards()
    const cards = records.map((card, ordinal) => new LegacyCardModel({ ...card, ordinal }))
    // `givenFields` has dropped null values, so a stored null can't displace the default name or
    // styles.
    super.init({ name: lang.lesson?.defaultName, styles: {}, ...given, cards })
    // Looks at the stored ordinals, not at the new ones: 0, 1, 3 become 0, 1, 2 in the models and
    // set the flag.
    if (this.id && stored?.length && records.some(({ ordinal }, index) => ordinal !== index)) this.__ordinalDirty = true

    const [first] = cards
    const isBlank = first?.styles.backgroundImage === '' && first.styles.backgroundColor === ''
    if (isBlank && !first.segment) first.setBackgroundImage(DEFAULT_BACKGROUND)
  }

  override toJSON(): NewLesson {
    return super.toJSON()
  }

  addSegment(after: Place, backgroundImage = DEFAULT_BACKGROUND, noBackground = false): Model | undefined {
    const index = this.indexOf(after)
    if (index < 0) return undefined
    const name = lang.lesson?.defaultSegmentName
    const segment = new LegacyCardModel({ transientId: generateHouseId(false), name, isTeacherCard: false })
    if (!noBackground) segment.setBackgroundImage(backgroundImage)
    // A new segment never parts the first segment from the card behind it: after index 0 or 1 it
    // goes to 2, after index 4 to 5.
    return this.change('SEGMENT_ADDED', segment, () => this.cards.splice(Math.max(index, 1) + 1, 0, segment))
  }

  /** The first segment stays, without its background. */
  removeSegment(segment: Model): Model | undefined {
    const index = this.indexOf(segment)
    if (index < 0 || !segment.isSegment()) return undefined
    // The cards of the removed segment stay in the lesson; `change` gives them to the segment
    // before.
    if (index > 0) return this.change('SEGMENT_REMOVED', segment, () => this.takeOut(segment))
    segment.clearBackground()
    return segment
  }

  addCard(given: Model | NewCard = {}, after?: Place): Model {
    const card = toModel(given)
    // Without `after` the card goes to the end. A place that isn't found counts as 0, which puts
    // the card right behind the first segment.
    const index = after === undefined ? this.cards.length - 1 : Math.max(this.indexOf(after), 0)
    if (card.get('__silent')) card.set('__silentOnAdded', true)
    const { doNotSave } = this
    // Only an explicit false lifts the ban on saving, and only while observers hear of this card.
    if (card.get('__dirty') === false) this.doNotSave = false
    this.change('CARD_ADDED', card, () => this.insertTeacherCard(card, index + 1))
    this.doNotSave = doNotSave
    return card
  }

  addStudentCard(teacherCard: Model, track = 1, given: Model | NewCard = {}): Model | undefined {
    if (teacherCard.tracks.length > 0) return undefined
    const card = toModel(given)
    return this.change('TRACK_ADDED', card, () => putOnTrack(teacherCard, card, track > 0 ? track : 1), { teacherCard })
  }

  moveCard(card: Model, after: Place, isQuiet = false): Model | undefined {
    return card.isSegment() ? undefined : this.move('CARD_MOVED', card, after, isQuiet)
  }

  moveSegment(segment: Model, after: Place, isQuiet = false): Model | undefined {
    return segment.isSegment() ? this.move('SEGMENT_MOVED', segment, after, isQuiet) : undefined
  }

  moveStudentCard(teacherCard: Model, to: Place, track = 1): Model | undefined {
    const [card, target] = [teacherCard.tracks[track - 1], this.cards[this.indexOf(to)]]
    if (!card || !target || teacherCard.isSegment() || target.isSegment()) return undefined
    return this.change('TRACK_MOVED', card, () => {
      // Taken out before it is put in: if both teacher cards are the same one, the other order
      // would remove the card for good.
      teacherCard.tracks.splice(track - 1, 1)
      putOnTrack(target, card, track)
    })
  }

  /** The index 0 stands for the lesson's end. */
  convertStudentCard(teacherCard: Model, after: Place, track = 1): Model | undefined {
    const [card, index] = [teacherCard.tracks[track - 1], this.indexOf(after)]
    if (!card || index < 0 || teacherCard.isSegment()) return undefined
    return this.flagged('__converting', () =>
      this.change('TRACK_TO_CARD', card, () => {
        teacherCard.tracks.splice(track - 1, 1)
        // Only the number 0 means the end: in a lesson of five cards it gives index 5, while the
        // first card itself, given as a model, gives 1.
        this.insertTeacherCard(card, after === 0 ? this.cards.length : index + 1)
        card.set('teacherCard', null)
      }),
    )
  }

  convertTeacherCard(card: Model, targetIndex: number, track = 1): Model | undefined {
    // The index counts the list with `card` still in it, so the target is looked up before
    // anything is taken out.
    const target = this.cards[targetIndex]
    if (!target || target === card || target.isSegment() || this.indexOf(card) < 1) return undefined
    // The copy goes on the track and is the answer; the model that was passed in leaves the
    // lesson.
    const copy = new LegacyCardModel(card)
    return this.flagged('__converting', () =>
      this.change('CARD_TO_TRACK', copy, () => {
        putOnTrack(target, copy, track)
        this.takeOut(card)
      }),
    )
  }

  private move(event: 'CARD_MOVED' | 'SEGMENT_MOVED', card: Model, after: Place, isQuiet: boolean): Model | undefined {
    const target = this.cards[this.indexOf(after)]
    if (!target || this.indexOf(card) < 0) return undefined
    const cards = this.cards.filter((one) => one !== card)
    const toFront = event === 'SEGMENT_MOVED' && target === this.cards[0]
    // Counted in the list without the card: in A a1 a2 B, moving a2 after A gives index 1 and so A
    // a2 a1 B. A segment dropped on the first card goes before it, and a card dropped on itself
    // stays.
    const index = target === card ? this.indexOf(card) : toFront ? 0 : cards.indexOf(target) + 1
    cards.splice(index, 0, card)
    // The new order is tried on a copy, so a refused move leaves the lesson untouched.
    if (!cards[0]?.isSegment()) return undefined
    const work = () => this.change(event, card, () => this.cards.splice(0, cards.length, ...cards))
    return isQuiet ? work() : this.flagged('__moving', work)
  }

  /** Afterwards every card has its place as ordinal, and belongs to the segment before it. */
  private change(event: keyof typeof LEGACY_LESSON_EVENT, card: Model, work: () => unknown, details = {}): Model {
    this._wrapMultiAction(() => {
      work()
      let id: string | undefined
      // The edit must be done by now, as both values come from the final order: if B leaves A a1 B
      // b1, b1 gets ordinal 2 and segment A. A segment that isn't stored yet is known by its
      // transient id.
      this.cards.forEach((one, ordinal) => {
        one.set('ordinal', ordinal)
        if (one.isSegment()) id = one.id ?? one.transientId
        else if (one.segment?.id !== id) one.set('segment', { id })
      })
      this.trigger('change', { field: 'cards' })
      // Goes out at once, whereas the "change" before it is held back until the batch ends.
      this.trigger(event, { target: this, data: card, ...details })
    })
    return card
  }

  private flagged(flag: '__moving' | '__converting', work: () => Model): Model {
    this[flag] = true
    try {
      return work()
    } finally {
      delete this[flag]
    }
  }

  private insertTeacherCard(card: Model, index: number): void {
    delete card.teacherCard
    Object.assign(card, { type: 'TEACHER', isTeacherCard: true, trackSortSeq: 0 })
    this.cards.splice(index, 0, card)
  }

  /**
   * The card must be in the list: an index of -1 would make `splice` remove the last card.
   */
  private takeOut(card: Model): void {
    this.cards.splice(this.indexOf(card), 1)
  }

  private indexOf(place: Place): number {
    if (typeof place !== 'number') return this.cards.indexOf(place)
    return this.cards[place] ? place : -1
  }
}

/**
 * The shared transient id ties the card to its segment before either has a stored id. The segment
 * must come first.
 */
function defaultCards(): NewCard[] {
  const transientId = generateHouseId(false)
  return [{ transientId, name: lang.core?.carousel.defaultFirstSegmentName }, { segment: { id: transientId } }]
}

function toModel(card: Model | NewCard): Model {
  return card instanceof LegacyCardModel ? card : new LegacyCardModel(card)
}

/**
 * Tracks count from 1 and the array from 0, so track 1 is index 0. The card takes the place of one
 * that stands there.
 */
function putOnTrack(teacher: Model, card: Model, trackSortSeq: number): void {
  Object.assign(card, { type: 'STUDENT', isTeacherCard: false, ordinal: 0, segment: null, trackSortSeq })
  card.set('teacherCard', { id: teacher.id ?? teacher.transientId })
  teacher.tracks.splice(trackSortSeq - 1, 1, card)
}
