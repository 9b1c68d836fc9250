import { logService } from '#common/LogService.ts'
import type { SessionActivity } from '#common/shell/messages.ts'
import type { SchoolPictures } from './SchoolPictures.ts'

/** Puts the school's pictures of drawn answers into the answers themselves, in place. One that fails keeps its address. */
export async function convertStudentResponses<Activity extends Pick<SessionActivity, 'responses'>>(
  activity: Activity,
  tenant: string,
  schoolPictures: SchoolPictures,
): Promise<Activity> {
  const components = activity.responses?.flatMap(({ jsonAnswer }) => jsonAnswer?.components ?? []) ?? []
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
