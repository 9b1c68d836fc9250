import { z } from 'zod'
import { CARD_RATIO, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { findMalformed } from '#lesson/model/malformed.ts'
import type { EditType, PresenceType } from '#lesson/model/messages/LessonMessage.ts'

/** Pages use ids as keys of records. */
const id = z
  .string()
  .regex(/^[\w.:-]{1,100}$/)
  .refine((text) => !(text in Object.prototype))

/** On a card, and in what a message names: fifty full pages of a workbook. A part of it is for the strokes of erasers. */
export const MOST_COMPONENTS = 12_500
/** In a file that somebody opens, which somebody else may have made. Two hours of handwriting are ten thousand strokes. */
export const MOST_IN_FILE = 100_000
const ids = z.array(id).max(MOST_COMPONENTS)
const record = z.record(z.string(), z.unknown())
const isShort = (fields: object) => Object.keys(fields).length <= 500
const changes = z.union([z.array(z.looseObject({ property: z.string().max(500) })), record])
const reference = z.looseObject({ id: id.optional() }).nullish()
const order = z.array(z.looseObject({ id, ordinal: z.number().optional() }))
const restyled = z.looseObject({ id, styles: changes })
const rewritten = z.looseObject({ id, blob: changes })

/** What is undeclared passes, at any depth. In a message everything needs its id, or each page would make up its own. */
function describeCards(
  ownId: z.ZodType<string | undefined>,
  isSound: (blob: Record<string, unknown>) => boolean = () => true,
) {
  const component = z.looseObject({
    id: ownId,
    type: z.string().max(100),
    ordinal: z.number().optional(),
    styles: record.optional(),
    blob: z
      .looseObject({ components: z.array(z.string()).optional() })
      .refine(isSound)
      .optional(),
  })
  const studentCard = z.looseObject({
    id: ownId,
    type: z.enum(CARD_TYPE).optional(),
    ordinal: z.number().optional(),
    segment: reference,
    teacherCard: reference,
    styles: record.optional(),
    components: z.array(component).max(MOST_COMPONENTS).optional(),
    tracks: z.array(z.never()).optional(),
  })
  return { component, card: studentCard.extend({ tracks: z.array(studentCard).max(1).optional() }) }
}

const { card, component } = describeCards(id, (blob) => findMalformed(blob).length === 0)

/** What is malformed in a lesson that is saved is left out when it is opened. */
export const SAVED_CARD = describeCards(id.optional()).card

export const SAVED_PROPERTIES = z.looseObject({ id }).refine(isShort)

export const SAVED_LESSON = z.looseObject({
  id: id.optional(),
  cards: z.array(SAVED_CARD).max(2000).optional(),
  styles: z.looseObject({ cardAspectRatio: z.string().max(20).optional() }).optional(),
  theme: z.looseObject({ id }).optional(),
  coverCard: z.looseObject({ id: id.optional() }).optional(),
  temporary: z.boolean().optional(),
  driveDirectory: z.union([id, z.looseObject({ id })]).optional(),
})

const selected = z.boolean()
const move = { cardId: id, to: id }

const DATA: Record<EditType | PresenceType | 'lessonJoin', z.ZodRawShape> = {
  lessonJoin: {},
  lessonThemeSelect: { selected },
  lessonMetaSelect: { selected },
  lessonCardSetupSelect: { selected },
  cardNoteSelect: { id, selected },
  cardBackgroundSelect: { id, selected },
  cardSelect: {
    id,
    sync: selected.optional(),
    replaceSelection: selected.optional(),
    selected: selected.optional(),
    isFollowing: selected.optional(),
  },
  componentSelect: { cardId: id.optional(), components: ids, selected },

  lessonCardsSort: { order },
  lessonThemeUpdate: {
    themeId: id.optional(),
    cardChanges: z.array(restyled).optional(),
    componentStyleChanges: z.array(restyled).optional(),
    componentBlobChanges: z.array(rewritten).optional(),
  },
  lessonMetaUpdate: { properties: record.refine(isShort) },
  lessonShareUpdate: { openCollaboration: z.boolean() },
  lessonAspectRatioUpdate: { styles: z.looseObject({ cardAspectRatio: z.enum(CARD_RATIO) }) },
  lessonCoverCardUpdate: { id: id.optional() },
  cardCreate: { card, afterId: id.optional() },
  cardClone: { id, cloneId: id.optional() },
  cardRemove: { id },
  cardUpdate: { id, properties: changes },
  cardComponentsSort: { id, order },
  cardStylesUpdate: restyled.shape,
  cardNoteUpdate: { id, notes: z.string() },
  cardClearAnnotations: { cardId: id, components: ids },
  cardAddAnnotations: {
    cardId: id,
    components: z.array(component).max(MOST_COMPONENTS),
    index: z.int().min(0).optional(),
  },
  studentCardMove: move,
  swapTeacherToStudent: move,
  swapStudentToTeacher: move,
  componentCreate: { cardId: id, component, index: z.int().min(0).optional() },
  componentBatchCreate: {
    cardId: id.optional(),
    componentId: id.optional(),
    components: z.array(component).max(MOST_COMPONENTS),
  },
  componentRemove: { id },
  componentBatchRemove: {
    components: z
      .array(z.union([id, z.looseObject({ id })]))
      .max(MOST_COMPONENTS)
      .optional(),
    componentIds: ids.optional(),
  },
  componentStylesUpdate: restyled.shape,
  componentBatchStylesUpdate: { componentStyles: z.array(restyled).max(MOST_COMPONENTS) },
  componentUpdate: rewritten.shape,
  componentBatchUpdate: { components: z.array(rewritten).max(MOST_COMPONENTS) },
  componentGroupCreate: {
    cardId: id,
    id,
    components: z.array(z.string()).max(MOST_COMPONENTS),
    styles: record.optional(),
    component: component.optional(),
  },
  componentGroupRemove: { id },
}

const SCHEMAS = new Map(Object.entries(DATA).map(([type, shape]) => [type, z.looseObject({ ...shape, lessonId: id })]))

/** The data is used as it came, so that its sender knows it again in the echo. */
export function hasShape(type: unknown, data: unknown): boolean {
  const schema = SCHEMAS.get(String(type))
  return schema !== undefined && z.validate(schema, data)
}
