/*
 * Creates, deletes, lists and fetches themes over REST. Fetched records pass through `parseTheme`,
 * which checks the content and prepares the text boxes; for a list, each is then cut down to its
 * title template and title element, and the whole is sorted. A single theme that can't be read
 * rejects, while in a list it is skipped with a warning.
 */
import { compareNames } from '#foundation/locale/compareNames.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import { readAllPages } from '#foundation/rest/readAllPages.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import type { Card } from '../model/Lesson.ts'
import { getElementFromTemplate, getTemplateFromTheme, parseTheme } from './parseTheme.ts'
import {
  ELEMENTS,
  type ParsedTheme,
  TEMPLATES,
  THEME_TYPES,
  type ThemeRecord,
  type ThemeSummary,
  type ThemeType,
} from './theme.ts'
import { createCardFromTemplate } from './themeCard.ts'

const FIRST_THEMES = ['light', 'dark']

/** The school's themes. What a theme does to a lesson stands in `themeLesson` and `themeCard`. */
export const LessonThemeService = {
  /** Resolves with the new theme's id. */
  createTheme(name: string, content: object): Promise<string> {
    // The content travels as JSON text inside the JSON body, as `send` encodes the whole once
    // more. `readTemplates` parses such text when the theme is read.
    return send('PUT', '/theme', { name, content: JSON.stringify(content) })
  },

  /** Never fails: a refusal resolves with its answer, whose `errorMsgKeys` tell why. */
  async deleteTheme(id?: string): Promise<unknown> {
    if (!id) return undefined
    // An answer from the server is handed on as it is; without one, the thrown value itself stands
    // in `errorMsgKeys`.
    return RestClient.handle({ method: 'DELETE', url: `/theme/${encodeURIComponent(id)}` }).catch(
      (failure: unknown) => (failure instanceof FailedRequest && failure.responseJSON) || { errorMsgKeys: [failure] },
    )
  },

  getThemesByUserId,

  async getThemeById(id: string): Promise<ParsedTheme> {
    return parseTheme(await send<ThemeRecord>('POST', '/theme/findOne', { id }))
  },

  async getThemeByLessonId(lessonId: string): Promise<ParsedTheme> {
    return parseTheme(await send<ThemeRecord>('POST', '/lesson/findTheme', { lessonId }))
  },

  // A name that the theme doesn't have gives an empty template, and so a card without text boxes,
  // not a failure.
  async createCardFromThemeIdAndTemplateName(themeId: string, templateName: string): Promise<Card> {
    return createCardFromTemplate(getTemplateFromTheme(await LessonThemeService.getThemeById(themeId), templateName))
  },
}

function getThemesByUserId(userId: string, type?: ThemeType): Promise<ThemeSummary[]>
function getThemesByUserId(
  userId: string,
  type: ThemeType | undefined,
  pageSize: number | undefined,
  pageNumber?: number,
): Promise<RestEnvelope<ThemeSummary[]>>
async function getThemesByUserId(
  userId: string,
  type: ThemeType = THEME_TYPES.SYSTEM,
  pageSize = 0,
  pageNumber = 0,
): Promise<unknown> {
  const readPage = (page: number) => {
    const query = { userId, type, pageNumber: page, pageSize: pageSize || 60 }
    return RestClient.get<ThemeRecord[]>({ url: '/theme', data: query }, true)
  }
  if (!pageSize && !pageNumber) return summarizeThemes(await readAllPages(readPage))
  const envelope = await readPage(pageNumber)
  // Sorting and skipping happen within this one page: it may hold fewer themes than were asked
  // for, and the order doesn't carry over from page to page.
  return { ...envelope, data: summarizeThemes(envelope.data ?? []) }
}

/** "Light" and "Dark" first, the others by name. A theme that can't be read is left out. */
export function summarizeThemes(records: ThemeRecord[]): ThemeSummary[] {
  // `indexOf` gives 0, 1 or -1, which becomes 0 for light, 1 for dark and 2 for the rest. The 3 is
  // the length of `FIRST_THEMES` plus one, so it must grow with that list.
  const rank = ({ name }: ThemeSummary) => (FIRST_THEMES.indexOf(name.toLowerCase()) + 3) % 3
  return records.flatMap(summarize).sort((a, b) => rank(a) - rank(b) || compareNames(a.name, b.name))
}

/**
 * One summary or none, so that `flatMap` drops an unreadable record without failing the list.
 */
function summarize(record: ThemeRecord): ThemeSummary[] {
  try {
    const theme = parseTheme(record)
    const template = getTemplateFromTheme(theme, TEMPLATES.TITLE)
    return [{ id: theme.id, name: theme.name, template, element: getElementFromTemplate(template, ELEMENTS.TITLE) }]
  } catch (error) {
    console.warn('LessonThemeService -> summarize', record.id, error)
    return []
  }
}

function send<Data>(method: string, url: string, body: object): Promise<Data> {
  return RestClient.handle<Data>({ method, url, data: JSON.stringify(body) })
}
