import type { SessionActivity } from '#common/shell/messages.ts'
import type { SchoolPictures } from './SchoolPictures.ts'

type Drawing = NonNullable<NonNullable<SessionActivity['responses']>[number]['jsonAnswer']>

/** The pictures of a drawing that lie at the school, from where pages from files can't load them. */
export function findSchoolPictures({ components }: Drawing): { url?: string }[] {
  const pictures = components?.flatMap(({ type, blob }) => (type === 'image' && blob?.url ? blob : [])) ?? []
  return pictures.filter(({ url = '' }) => !/^(http|data:)/.test(url))
}

/** Puts the pictures of drawn answers into the answers themselves, in place. One that fails keeps its address. */
export async function convertStudentResponses<Activity extends Pick<SessionActivity, 'responses'>>(
  activity: Activity,
  tenant: string,
  schoolPictures: SchoolPictures,
): Promise<Activity> {
  const conversions = activity.responses?.map(async ({ jsonAnswer }) => {
    const pictures = findSchoolPictures(jsonAnswer ?? {})
    const read = await schoolPictures.readAll(
      tenant,
      pictures.map(({ url }) => url!),
    )
    for (const picture of pictures) picture.url = read.get(picture.url!) ?? picture.url
  })
  await Promise.all(conversions ?? [])
  return activity
}
