/*
 * Carries out events that concern the lesson as a whole: its properties, theme, card ratio,
 * sharing and panels. Most operations commit a message at once. A change of theme must first load
 * or create the theme, so it runs later under the step it began in, and the history is told to
 * expect it. The themed lesson is then compared with the current one, and the differences are
 * committed.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LESSON_EVENT, TOOL_NAME } from '../../commands/LESSON_EVENT_TABLES.ts'
import { getLessonCardSize } from '../../model/cardSizes.ts'
import type { LessonTheme } from '../../model/Lesson.ts'
import { LessonPersistence } from '../../model/LessonPersistence.ts'
import { diffLessons } from '../../model/messages/diffLessons.ts'
import { isLessonProperty } from '../../model/messages/lessonProperties.ts'
import { groundOf } from '../../stage/views/groundOf.ts'
import { isLostOn } from '../../stage/views/inkOn.ts'
import { parseTheme, readTemplates } from '../../themes/parseTheme.ts'
import { DEFAULT_THEME_ID, type ThemeTemplate } from '../../themes/theme.ts'
import { themeLesson } from '../../themes/themeLesson.ts'
import { comingEdits } from '../comingEdits.ts'
import type { EditData } from '../EditEvent.ts'
import type { LessonSession } from '../LessonSession.ts'
import { addOnNewCard } from './addCards.ts'
import { changing, withRemovals } from './cardOperations.ts'
import type { Operation } from './componentOperations.ts'
import { toDriveComponent } from './toDriveComponent.ts'

/** What each lesson event does. */
export const LESSON_OPERATIONS: Record<string, Operation> = {
  [LESSON_EVENT.LESSON_PROPERTIES_CHANGED]: changeProperties,
  [LESSON_EVENT.LESSON_PROPERTIES_CANCELLED]: (session) =>
    session.panels.deactivate({ toolName: TOOL_NAME.PROPERTIES }),
  [LESSON_EVENT.CARD_NOTE_CHANGED]: changing(({ id }, { notes = '', seenNotes }) => ({
    type: 'cardNoteUpdate',
    data: { id, notes, ...(seenNotes !== undefined && { old: seenNotes }) },
  })),
  [LESSON_EVENT.TOOL_ACTIVATE_PANEL]: (session, data) => session.panels.activate(data),
  [LESSON_EVENT.TOOL_DEACTIVATE_PANEL]: (session, data) => session.panels.deactivate(data),
  [LESSON_EVENT.THEME_CHANGED]: changeTheme,
  // An event without a ratio leaves the lesson as it is.
  [LESSON_EVENT.CARD_RATIO_CHANGED](session, { cardAspectRatio }) {
    if (cardAspectRatio) session.commit({ type: 'lessonAspectRatioUpdate', data: { styles: { cardAspectRatio } } })
  },
  // The item is placed as on an empty card of the lesson's size. An unsupported item throws here,
  // before `addOnNewCard` is called, so no card is added for it.
  [LESSON_EVENT.ADD_DRIVE_ITEM_IN_NEW_CARD]: (session, { item }) =>
    addOnNewCard(session, toDriveComponent({ styles: { ...getLessonCardSize(session.lesson) }, components: [] }, item)),
  // The flag is read from the event itself, not from its data, and a missing one counts as false.
  [LESSON_EVENT.OPEN_COLLAB_CHANGED]: (session, _, { openCollaboration }) =>
    session.commit({ type: 'lessonShareUpdate', data: { openCollaboration: Boolean(openCollaboration) } }),
  [LESSON_EVENT.LESSON_UPLOAD]: ({ shell, lesson }) => shell?.uploadLesson(lesson),
}

/** The properties come as `changes`, as `properties` or as the data itself. Only those that differ are sent. */
function changeProperties(session: LessonSession, data: EditData): unknown {
  const { lesson, panels } = session
  // Values are compared as JSON, so a new object with equal content is no change, though another
  // order of keys is. The filter on field names matters when the data itself is read, as it also
  // carries fields such as `seenProperties`.
  const changed = Object.entries(data.changes ?? data.properties ?? data).filter(
    ([field, value]) => isLessonProperty(field) && JSON.stringify(value) !== JSON.stringify(lesson[field]),
  )
  const properties = withRemovals(Object.fromEntries(changed))
  const { seenProperties: old } = data
  if (changed.length > 0) session.commit({ type: 'lessonMetaUpdate', data: { properties, ...(old && { old }) } })
  // The panel closes even when nothing differed and no message was sent.
  return panels.holds(TOOL_NAME.PROPERTIES) ? panels.deactivate() : undefined
}

function changeTheme(session: LessonSession, { themeId }: EditData): Promise<void> {
  // Read before the theme loads, because the session may be in another step by the time it
  // arrives.
  const { step } = session
  const changing = comingEdits.note(
    findTheme(themeId).then(
      (theme) => session.operate(() => takeTheme(session, theme), { step }),
      (failure) => Promise.reject(`unable to find theme: ${failure}`),
    ),
  )
  // `changeHistory` awaits what is expected, so a step back taken while the theme loads waits for
  // it.
  session.history.expect(changing)
  return changing
}

function takeTheme(session: LessonSession, theme: LessonTheme): void {
  // The differences are listed once, against the lesson before the first of these commits.
  const themed = themeLesson(session.lesson, parseTheme(theme))
  // An empty first card also gets the theme's title boxes.
  for (const message of diffLessons(session.lesson, themed)) session.commit(message)
}

/** A background of the teacher's own becomes a theme of theirs first. */
async function findTheme(wanted: EditData['themeId']): Promise<LessonTheme> {
  // An id loads that theme and a missing one the default; an object describes a background and
  // goes on below.
  if (typeof wanted !== 'object' || !wanted) return LessonPersistence.getThemeById(wanted || DEFAULT_THEME_ID)
  const { blankThemeId = DEFAULT_THEME_ID, backgroundImage, backgroundColor } = wanted
  const blank = readTemplates((await LessonPersistence.getThemeById(blankThemeId)).content)
  // Worked out once, since each template gets this same background.
  const ground = groundOf({ styles: { backgroundImage, backgroundColor } })
  const templates = Object.entries(blank).map(([name, template]) => [
    name,
    { ...template, backgroundImage, backgroundColor, elements: readableElements(template, ground) },
  ])
  const theme = { name: lang.core.widgets.themeNames.custom, content: Object.fromEntries(templates) }
  // The theme is stored without an id and gets the one that storing returns. A failure here
  // reaches `changeTheme` as a theme that couldn't be found.
  return { ...theme, id: await LessonPersistence.createTheme(theme.name, theme) }
}

/**
 * The blank theme's own colours go where they couldn't be read: the text then takes one that the card suits. Its hints were
 * pale on another ground, so they have the colour of the words.
 */
function readableElements({ elements = {} }: ThemeTemplate, ground: string | undefined): ThemeTemplate['elements'] {
  return Object.fromEntries(
    Object.entries(elements).map(([name, { fontColor, ...others }]) => {
      const element = { ...others, placeholderColor: 'inherit' }
      // `fontColor` was split off above, so a lost colour leaves the element without that field,
      // while a readable one is put back.
      return [name, isLostOn(ground, fontColor) ? element : { ...element, fontColor }]
    }),
  )
}
