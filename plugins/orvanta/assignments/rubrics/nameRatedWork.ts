import { inBold } from '#drive/notices.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { RubricService } from './RubricService.ts'

/** What a question adds before ratings go: how to keep scores, and which homework would lose them, perhaps a year's. */
export async function nameRatedWork(id: string): Promise<string> {
  const works = await RubricService.findRatedWork(id)
  if (works.length === 0) return ''
  const { ratedWork, closeFirst } = lang.assignment.rubrics
  const lines = works.map(({ title, className, dueDate }) =>
    stringFormat(ratedWork, inBold(title), escapeHtml(className), dayjs(dueDate).format('ll')),
  )
  return ['', closeFirst, lines.join('<br>')].join('<br><br>')
}
