/*
 * Turns a lesson and one edit message into the next lesson. A shallow copy is made, the message's
 * type picks a rule from a table, and that rule replaces fields on the copy, either directly or
 * through the card and component operations. The fields are then compared by identity with the old
 * ones, so a rule has to put a new value where something changed and leave the old one where
 * nothing did. Types without a rule have no effect. Rules return nothing, so whether a message can
 * be applied is a separate question, which findRefusal answers.
 */
import { applyChanges, type Changes, listChanges } from '../applyChanges.ts'
import { copyCard } from '../cloneCard.ts'
import { findCardById, findCardOfComponent, getAllCards } from '../findCardById.ts'
import type { Lesson } from '../Lesson.ts'
import { withSoundBackground } from '../malformed.ts'
import { setAspectRatio } from '../operations/applyAspectRatio.ts'
import { changeCard, groupById, withField } from '../operations/changeCard.ts'
import {
  addComponent,
  addComponents,
  applyBlobChanges,
  applyBlobChangesToComponent,
  applyStyleChanges,
  applyStyleChangesToComponent,
  getGroupComponent,
  removeComponentFromCard,
  removeComponents,
  sortComponents,
} from '../operations/changeComponents.ts'
import {
  addCard,
  moveStudentCard,
  removeCard,
  sortCards,
  swapStudentCard,
  swapTeacherCard,
} from '../operations/placeCards.ts'
import { openCard, openComponent } from '../storedForm.ts'
import type { EditData, EditType, LessonMessage } from './LessonMessage.ts'
import { isLessonProperty } from './lessonProperties.ts'
import { readRemovedIds } from './namedByMessage.ts'

/**
 * The lesson after a message: the one rule of every page and of the server. Only what lies on the way to the change
 * is copied, and a message that changes nothing gives the same lesson.
 */
export function applyLessonMessage(lesson: Lesson, message: LessonMessage): Lesson {
  if (!isEditType(message.type)) return lesson
  const next = { ...lesson }
  const rule = RULES[message.type] as Rule<EditType>
  rule(next, message.data, message)
  // The keys of both are walked because a rule may delete a field as well as add one: a deleted
  // theme is still a key of the old lesson, and undefined differs from its old value. A rule that
  // changed an array in place would go unnoticed here, and its change would also reach the old
  // lesson.
  const isSame = Object.keys({ ...lesson, ...next }).every((field) => next[field] === lesson[field])
  return isSame ? lesson : next
}

export function isEditType(type: unknown): type is EditType {
  // Only own keys count, so an inherited name such as 'toString' is not taken for a type with a
  // rule.
  return typeof type === 'string' && Object.hasOwn(RULES, type)
}

/** A card's place, kind and parts have messages of their own. */
export const CARD_STRUCTURE: ReadonlySet<string> = new Set(
  'id type ordinal segment tracks teacherCard isTeacherCard components styles lastModified'.split(' '),
)

/** Changes the lesson's own fields, and nothing that they hold. */
type Rule<Type extends EditType> = (lesson: Lesson, data: EditData[Type], message: LessonMessage) => void

const RULES: { [Type in EditType]: Rule<Type> } = {
  lessonCardsSort: (lesson, { order }) => sortCards(lesson, order),
  lessonThemeUpdate(
    lesson,
    { themeId, theme, cardChanges = [], componentStyleChanges = [], componentBlobChanges = [] },
  ) {
    // Without a themeId the field goes altogether. Otherwise the id is written last and wins over
    // one inside the theme.
    setField(lesson, 'theme', themeId && { ...theme, id: themeId })
    // Several entries for one card are joined into one list, so its background is settled once,
    // from the end result.
    for (const [id, own] of groupById(cardChanges)) {
      const styles = own.flatMap((entry) => listChanges(entry.styles))
      restyleCard(lesson, id, styles)
    }
    // Has to be read before the style changes below, which may give a text its template styles
    // back. A text found here keeps both its styles and its content.
    const written = findWrittenSince(lesson, componentStyleChanges)
    const isUnwritten = ({ id }: { id: string }) => !written.has(id)
    applyStyleChanges(lesson, componentStyleChanges.filter(isUnwritten))
    applyBlobChanges(lesson, componentBlobChanges.filter(isUnwritten))
  },
  lessonMetaUpdate(lesson, { properties }) {
    // A null value removes the field; diffLessons sends that for a field which the wanted lesson
    // lacks.
    for (const [field, value] of Object.entries(properties)) if (isLessonProperty(field)) setField(lesson, field, value)
  },
  lessonShareUpdate: (lesson, { openCollaboration }) => setField(lesson, 'openCollaboration', openCollaboration),
  lessonAspectRatioUpdate: (lesson, { styles }) => setAspectRatio(lesson, styles.cardAspectRatio),
  lessonCoverCardUpdate(lesson, { id }) {
    // A new object with the same id would count as a change, so the old one is left alone.
    if (lesson.coverCard?.id !== id) setField(lesson, 'coverCard', id ? { id } : undefined)
  },

  cardCreate: (lesson, { card, afterId }) => addCard(lesson, openCard(card), afterId),
  cardClone(lesson, { id, cloneId }, { clonedCard }) {
    const original = findCardById(lesson, id)
    // A card sent along with the message is preferred, and then the original need not exist any
    // more. Otherwise the copy is made here, which takes both the original and a cloneId; lacking
    // either, nothing is added.
    const copy = clonedCard ? openCard(clonedCard) : original && cloneId && copyCard(original, cloneId)
    if (copy) addCard(lesson, copy, id)
  },
  cardRemove: (lesson, { id }) => removeCard(lesson, id),
  cardUpdate(lesson, { id, properties }) {
    // The part before the first dot decides: 'styles.backgroundImage' gives 'styles' and is
    // dropped, while 'notes' passes.
    const changes = listChanges(properties).filter(({ property }) => !CARD_STRUCTURE.has(property.split('.')[0]!))
    changeCard(lesson, id, (card) => applyChanges(card, changes))
  },
  cardComponentsSort: (lesson, { id, order }) => sortComponents(lesson, id, order),
  cardStylesUpdate: (lesson, { id, styles }) => restyleCard(lesson, id, styles),
  cardNoteUpdate: (lesson, { id, notes }) => changeCard(lesson, id, (card) => withField(card, 'notes', notes)),
  cardClearAnnotations: (lesson, { cardId, components }) => removeComponents(lesson, components, cardId),
  cardAddAnnotations: (lesson, { cardId, components, index }) =>
    addComponents(lesson, cardId, components.map(openComponent), index),
  studentCardMove: (lesson, { cardId, to }) => moveStudentCard(lesson, cardId, to),
  swapTeacherToStudent: (lesson, { cardId, to }) => swapTeacherCard(lesson, cardId, to),
  swapStudentToTeacher: (lesson, { cardId, to }) => swapStudentCard(lesson, cardId, to),

  componentCreate: (lesson, { cardId, component, index }) =>
    addComponent(lesson, cardId, openComponent(component), index),
  // If no card is named, the new components go to the card that holds componentId; if that isn't
  // found either, nothing is added.
  componentBatchCreate(lesson, { componentId, cardId = findCardOfComponent(lesson, componentId)?.id, components }) {
    if (cardId) addComponents(lesson, cardId, components.map(openComponent))
  },
  componentRemove: (lesson, { id }) => removeComponentFromCard(id, lesson),
  componentBatchRemove: (lesson, data) => removeComponents(lesson, readRemovedIds(data)),
  componentStylesUpdate: (lesson, { id, styles }) => applyStyleChangesToComponent(id, styles, lesson),
  componentBatchStylesUpdate: (lesson, { componentStyles }) => applyStyleChanges(lesson, componentStyles),
  componentUpdate: (lesson, { id, blob }) => applyBlobChangesToComponent(id, blob, lesson),
  componentBatchUpdate: (lesson, { components }) => applyBlobChanges(lesson, components),
  componentGroupCreate(lesson, { cardId, id, components, styles, component }) {
    addComponent(lesson, cardId, component ? openComponent(component) : getGroupComponent(id, components, styles))
  },
  componentGroupRemove: (lesson, { id }) => removeComponentFromCard(id, lesson),
}

/** The texts that were still a theme's hints when somebody chose another theme. They are no hints again by that. */
function findWrittenSince(lesson: Lesson, changes: readonly { id: string; styles: Changes }[]): ReadonlySet<string> {
  const isOfHint = ({ property }: { property: string }) => property.startsWith('template.')
  const hints = new Set(changes.filter(({ styles }) => listChanges(styles).some(isOfHint)).map(({ id }) => id))
  if (hints.size === 0) return hints
  const components = getAllCards(lesson).flatMap((card) => card.components)
  // An id that is on no card isn't listed, so its changes are still passed on.
  return new Set(components.filter(({ id, styles }) => hints.has(id) && !styles.template).map(({ id }) => id))
}

function restyleCard(lesson: Lesson, id: string, styles: Changes): void {
  changeCard(lesson, id, (card) => {
    const restyled = withField(card, 'styles', withSoundBackground(applyChanges(card.styles, styles)))
    const picture = restyled.styles.backgroundImage
    // With the same picture as before, the note of a local one stays valid and is kept.
    if (picture === card.styles.backgroundImage) return restyled
    // The desktop shell's note of a local picture would go on hiding the new background.
    return withField(restyled, '_bgLocalPath', String(picture).startsWith('file://') ? picture : undefined)
  })
}

function setField(lesson: Lesson, field: string, value: unknown): void {
  // Only undefined and null delete; false, 0 and an empty string are stored. The lesson given here
  // has to be the copy, since it is changed in place.
  if (value === undefined || value === null) delete lesson[field]
  else lesson[field] = value
}
