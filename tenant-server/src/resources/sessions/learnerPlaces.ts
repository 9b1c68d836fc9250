import { SESSION_MESSAGE_TYPES } from '../../../contract/sessions.ts'
import { ACTIVITY_KINDS } from './activities.ts'
import { isAtDevice, isDeviceOf } from './devices.ts'
import { addressOf, findEarlierPlaces, type Member, type Place, type SessionCall } from './records.ts'
import { tell, tellOfMembers } from './syncSession.ts'

/** Milliseconds. A class comes in within less, and the next one comes later. */
const SAME_CLASS = 30 * 60_000

/**
 * A learner's earlier place in a session, or the `holder` of the one that they ask for. A signed-in student has the same
 * everywhere. A guest has only a name to show, so the place stays with the device that took it, also while that is away.
 * A newcomer is another child of the same name at a shared tablet, who leaves the earlier one's work alone.
 */
export function findLearnerPlace(
  call: SessionCall,
  sessionToken: string,
  who: Pick<Member, 'userName' | 'accountId' | 'studentId'>,
  device: string,
  isNewcomer = false,
): { earlier?: Place; holder?: Place } {
  const { db, now } = call
  const all = findEarlierPlaces(db, sessionToken, who, now)
  if (who.accountId) return { earlier: all[0] }
  const places = all.filter((place) => isDeviceOf(db, place, device) || !isOfClassBefore(call, place))
  const atDevice = places.filter((place) => !place.accountId && isDeviceOf(db, place, device))
  const own = atDevice.find((place) => !place.isRemoved) ?? atDevice[0]
  const isLeft = isNewcomer && own && !own.studentId
  if (own && !own.isRemoved && !isLeft) return { earlier: own }
  const isTaken = (place: Place) => (place === own ? call.bus.isHeard(addressOf(place)) : isHeld(call, place))
  const holder = places.find((place) => !place.isRemoved && isTaken(place))
  if (isLeft && !holder) {
    closePlace(call, own)
    return {}
  }
  return holder ? { holder } : { earlier: own ?? places.find((place) => isOpen(call, place)) }
}

/**
 * A session without a class may last all day, and the next Anna gets a place of her own. Whoever has taken part in what runs
 * keeps the name: she may be the same one, whose phone has failed.
 */
function isOfClassBefore(call: SessionCall, place: Place): boolean {
  const hasGone = place.cameAt <= call.now - SAME_CLASS && !call.bus.isAttended(addressOf(place))
  return (
    hasGone && !place.accountId && !place.studentId && !ACTIVITY_KINDS.some((kind) => kind.hasWorkOf?.(call, place))
  )
}

function isHeld({ db, bus }: SessionCall, place: Place): boolean {
  return place.accountId !== null || bus.isAttended(addressOf(place)) || isAtDevice(db, place)
}

/** Whom a teacher removes while they are there may come back, and their work isn't for the next one of the same name. */
function isOpen(call: SessionCall, place: Place): boolean {
  return (place.studentId !== null && place.isRemoved === 1) || !isHeld(call, place)
}

/**
 * Somebody asks for the place at another device. It may be its learner, whose own has failed: the teacher then finds the
 * name among the connected students, and gives it free by removing it.
 */
export function noteWish(call: SessionCall, holder: Place): void {
  const { userToken, sessionToken, accountId } = holder
  if (accountId) return
  call.bus.letGoOfSilent(addressOf(holder))
  call.db.run('UPDATE class_session_member SET wanted_at = ? WHERE user_token = ?', call.now, userToken)
  tellOfMembers(call, sessionToken)
}

/** Its name is free again, while the place stays with its device. */
function closePlace(call: SessionCall, place: Pick<Member, 'sessionToken' | 'userToken'>): void {
  const { sessionToken, userToken } = place
  call.db.run('UPDATE class_session_member SET is_removed = 1 WHERE user_token = ?', userToken)
  tell(call, addressOf(place), SESSION_MESSAGE_TYPES.SESSION_DISCONNECT, { sessionToken })
  call.bus.review(sessionToken)
}
