import { z } from 'zod'
import type { LessonTheme } from '#lesson/model/Lesson.ts'
import { readTemplates } from '#lesson/themes/parseTheme.ts'
import { PLACEHOLDERS } from '#lesson/themes/theme.ts'
import { cleanName } from '../../http/cleanName.ts'
import { refusal } from '../../http/refusal.ts'

/** In characters. */
export const LONGEST_THEME = 100_000

const name = z.string().regex(/^[a-z][\w-]{0,39}$/i)
const pixels = z.number().min(-10_000).max(10_000)
const color = z.string().regex(/^(|#[\da-f]{3,8}|rgba?\([\d\s.,]{1,40}\)|[a-z]{1,30})$/i)
/** An address of the web or of the school, bare or in the style form. */
const picture = z
  .string()
  .regex(
    /^(|none|url\(["']?(https?:\/\/|\/|images\/)[^\s"'()<>\\]{1,2000}["']?\)|(https?:\/\/|\/)[^\s"'()<>\\]{1,2000})$/,
  )

const element = z
  .object({
    left: pixels,
    top: pixels,
    width: pixels,
    height: pixels,
    transform: z.string().regex(/^[\w\s().,-]{0,100}$/),
    fontSize: z.number().min(0).max(500),
    fontFamily: z.string().regex(/^[\p{L}\d\s"',-]{0,200}$/u),
    fontColor: color,
    bold: z.boolean(),
    bullet: z.boolean(),
    padding: z.number().min(0).max(500),
    placeholder: z.enum(PLACEHOLDERS),
    placeholderColor: color,
  })
  .partial()

const few = <Value extends z.ZodType>(value: Value) =>
  z.record(name, value).refine((record) => Object.keys(record).length <= 20)

const templates = few(
  z.object({ name, backgroundColor: color, backgroundImage: picture, elements: few(element) }).partial(),
).refine((record) => Object.keys(record).length > 0)

/**
 * A theme that a lesson has had from a file, a copy or a colleague: whoever takes another one back brings it, as the school
 * may not have it.
 */
export function readBroughtTheme(sent: LessonTheme | undefined, id: string): LessonTheme | undefined {
  const content = JSON.stringify(sent?.content)
  if (!content || content.length > LONGEST_THEME) return undefined
  return { id, name: cleanName(String(sent?.name ?? '')), content: readThemeContent(content) }
}

/** The templates of a theme that a client sent, without anything that a theme doesn't hold. */
export function readThemeContent(content: string): z.infer<typeof templates> {
  try {
    return templates.parse(readTemplates(content))
  } catch {
    throw refusal(400, 'error.invalid.request').at('content')
  }
}
