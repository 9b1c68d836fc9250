import { logService } from '#common/LogService.ts'
import type { SessionActivity } from '#common/shell/messages.ts'
import type { SchoolPictures } from './SchoolPictures.ts'

/** Puts the school's pictures into a poll's question and drawn answers themselves, in place. One that fails keeps its address. */
export async function convertStudentResponses<Activity extends Pick<SessionActivity, 'card' | 'responses'>>(
  activity: Activity,
  tenant: string,
  schoolPictures: SchoolPictures,
): Promise<Activity> {
  const { card, responses = [] } = activity
  const components = [card, ...responses.map(({ jsonAnswer }) => jsonAnswer)].flatMap((one) => one?.components ?? [])
  const conversions = components.map(async ({ type, blob }) => {
    if (type !== 'image' || !blob?.url || /^(http|data:)/.test(blob.url)) return
    try {
      blob.url = await schoolPictures.read(`${tenant}/${blob.url.replace(/^\//, '')}`)
    } catch (error) {
      logService.warn('convertStudentResponses', error)
    }
  })
  await Promise.all(conversions)
  return activity
}
