import { logService } from '#common/LogService.ts'
import type { SessionActivity } from '#common/shell/messages.ts'

type Drawing = NonNullable<NonNullable<SessionActivity['responses']>[number]['jsonAnswer']>

/** The pictures of a drawing that lie at the school, from where pages from files can't load them. */
export function findSchoolPictures({ components }: Drawing): { url?: string }[] {
  const pictures = components?.flatMap(({ type, blob }) => (type === 'image' && blob?.url ? blob : [])) ?? []
  return pictures.filter(({ url = '' }) => !/^(http|data:)/.test(url))
}

/** Puts the pictures of drawn answers into the answers themselves, in place. One that fails keeps its address. */
export async function convertStudentResponses<Activity extends Pick<SessionActivity, 'responses'> | null | undefined>(
  activity: Activity,
  tenant: string,
  convert: (address: string) => Promise<string>,
): Promise<Activity> {
  const pictures = activity?.responses?.flatMap(({ jsonAnswer }) => findSchoolPictures(jsonAnswer ?? {})) ?? []
  const conversions = pictures.map(async (picture) => {
    try {
      picture.url = await convert(`${tenant}/${picture.url!.replace(/^\//, '')}`)
    } catch (error) {
      logService.warn('convertStudentResponses', error)
    }
  })
  await Promise.all(conversions)
  return activity
}
