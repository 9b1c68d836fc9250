import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import type { DriveResource, Readers } from '../services/DriveResource.ts'

type Item = Pick<DriveResource, 'id' | 'sharedStatus' | 'driveEntry' | 'rights' | 'productId' | 'revoked'>

/** The colleagues who have it beside the user. */
export function colleaguesWith({ driveEntry }: Pick<Item, 'driveEntry'>): Readers['colleagues'] {
  const members = driveEntry?.users?.map(({ userId, name }) => ({ userId, name, invitedTo: null }))
  const colleagues = driveEntry?.readers?.colleagues ?? members ?? []
  return colleagues.filter(({ userId }) => userId !== UserContext.personId())
}

/** Who else can read an item, in words; nothing when the user isn't told. */
export function readersText(item: Item): string {
  const { microCommunitySharedCount, share } = lang.drive.details
  const readers = item.driveEntry?.readers
  const count = colleaguesWith(item).length
  const texts = [
    schoolText(item),
    readers?.isOpenToEdit && lang.lesson.openCollaboration.switchLabel,
    (count > 0 || item.driveEntry?.objectType === 'MICRO_COMMUNITY') && stringFormat(microCommunitySharedCount, count),
  ].filter(Boolean)
  // Everybody can see what is in the marketplace, which its own line says.
  const isPrivate = item.rights?.share && (!item.productId || item.revoked)
  return texts.join(' · ') || (isPrivate ? share.privateLbl : '')
}

/** That the whole school can find it, and by what if not by itself. */
export function schoolText({ id, sharedStatus, driveEntry }: Item): string | undefined {
  const { everyoneLbl, everyoneBy } = lang.drive.details.share
  const school = driveEntry?.readers?.school
  if (sharedStatus === 'EVERYONE') return everyoneLbl
  return school && school.id !== id ? stringFormat(everyoneBy, school.name) : undefined
}
