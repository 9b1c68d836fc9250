import { formatUserFullname } from '#foundation/users/userNames.ts'
import { BANK_MESSAGE, type UserSelection } from '../../../contract/itemBanks.ts'
import type { Bus } from '../../bus/Bus.ts'
import { type BusCall, channels, type Participant } from '../../bus/channels.ts'
import { mayUseQuestions } from '../assessments/rights.ts'
import { findEntry } from '../drive/core/findEntry.ts'

interface Editor {
  itemId?: string
  answer: BusCall['answer']
}

/** Who has a bank open, in the order of their last choice. After a restart every page tells again where it is. */
type Room = Map<Participant, Editor>

const rooms = new WeakMap<Bus, Map<string, Room>>()

/** The editors of a bank tell the server which entry they have chosen, and hear who was first at which. */
export const bankChannels = channels({
  '/item-bank/:bank': {
    hear: mayEditBank,
    send: (call, body) => mayEditBank(call) && body?.type === BANK_MESSAGE.SELECT && isId(body.data?.itemId),
    arrive: (call) => changeRoom(call, (room) => room.set(call.who, { answer: call.answer })),
    depart: (call) => changeRoom(call, (room) => room.delete(call.who)),
    receive: (call, { data: { itemId } }) =>
      changeRoom(call, (room) => {
        const editor = room.get(call.who)
        if (!editor || editor.itemId === itemId) return
        room.delete(call.who)
        room.set(call.who, { ...editor, itemId })
      }),
  },
})

function mayEditBank({ db, now, who, params }: BusCall<'bank'>): boolean {
  const entry = findEntry(db, params.bank)
  if (entry?.objectType !== 'ACTIVITYBANK' || entry.objectId !== params.bank) return false
  return mayUseQuestions({ db, now, user: who.user ?? null }, entry, 'edit')
}

const isId = (value: unknown) => typeof value === 'string' && value.length <= 100

function changeRoom({ bus, params: { bank } }: BusCall<'bank'>, change: (room: Room) => unknown): void {
  const banks = rooms.get(bus) ?? new Map<string, Room>()
  const room: Room = banks.get(bank) ?? new Map()
  rooms.set(bus, banks.set(bank, room))
  change(room)
  if (room.size === 0) banks.delete(bank)
  for (const [who, { answer }] of room) {
    answer(`/item-bank/${bank}`, { type: BANK_MESSAGE.USER_SELECTION, uncompressed: true, data: heldFrom(who, room) })
  }
}

/** An entry is held by whoever chose it first. Nobody is held up by a page of their own, on whichever device it is. */
function heldFrom(reader: Participant, room: Room): UserSelection[] {
  const holders = new Map<string, Participant>()
  for (const [who, { itemId }] of room) if (itemId && !holders.has(itemId)) holders.set(itemId, who)
  return [...holders]
    .filter(([, { user }]) => user?.id !== reader.user?.id)
    .map(([itemId, { user }]) => ({ itemId, name: formatUserFullname(user) }))
}
