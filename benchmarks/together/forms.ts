/*
 * Plays forms that two windows of one teacher edit at once, through the page services themselves.
 * `playForm` has the common game: random typing, saving and reloading on both devices, and a
 * record of values that were saved over. A form adds how to read and save its record, and the
 * three kinds at the end are such forms. The fault looked for is an old value that stands in the
 * record again although something newer had replaced it.
 */
import './pageRequests.ts'
import { LearningPackService } from '#assignments/packs/LearningPackService.ts'
import type { Member } from '#assignments/packs/packRecords.ts'
import { PlannerService } from '#assignments/planner/events/PlannerService.ts'
import { SectionService } from '#classes/class-page/services/SectionService.ts'
import { changedFields } from '#foundation/utils/changedFields.ts'
import type { SentEvent } from '#tenant-server/contract/planner.ts'
import { findUser } from '#tenant-server/src/auth/users.ts'
import type { StorySchool } from '../../scenarios/support/StorySchool.ts'
import type { Device } from './Device.ts'
import { idOf, type Kind } from './Play.ts'

type Fields = Record<string, string>

interface Stored {
  fields: Fields
  lastUpdatedOn?: number
}

interface Form {
  read(): Promise<Stored>
  /**
   * Gets all the edited fields and the version that the page started from; the form chooses what
   * to send.
   */
  save(edited: Fields, stored: Stored): Promise<{ lastUpdatedOn?: number } | undefined>
  /** Another one for each count. */
  valueFor?(field: string, count: number): string
}

const HOUR = 60 * 60_000
/**
 * Months count from 0 here, so this is 1 March 2027.
 */
const START = Date.UTC(2027, 2, 1)

/** A teacher changes the fields of one record in two windows. Asked which version stays, they keep their own. */
const playForm =
  (open: (school: StorySchool, device: Device) => Promise<Form>): Kind =>
  async (school, devices, random) => {
    await Promise.all(devices.map((device) => device.signIn('teacher')))
    const form = await devices[0]!.run(() => open(school, devices[0]!))
    const { read, save, valueFor = (field, count) => `${field} ${count}` } = form
    const load = async (place: number) => {
      const stored = await devices[place]!.run(read)
      // `edited` is a copy, so that typing leaves `stored` as the base for comparison.
      return { stored, edited: { ...stored.fields }, isSaving: false }
    }
    const pages = [await load(0), await load(1)]
    // One chain of saves for each device, which `storeInTurn` extends.
    const saving = devices.map(() => Promise.resolve())
    /** Values in whose place somebody has put another one. */
    const replaced = new Set<string>()
    let count = 0

    const store = async (place: number) => {
      const page = pages[place]!
      const { stored } = page
      // Typing may go on while the save is on its way, so what is sent is fixed here.
      const sent = { ...page.edited }
      const changed = changedFields(sent, stored.fields)
      if (Object.keys(changed).length === 0) return
      let isForAll = false
      // Being asked means that the other window has saved in between. Saying yes puts this
      // window's whole form in place, so afterwards all its fields count as saved, not just the
      // changed ones.
      devices[place]!.askToReplace = () => {
        isForAll = true
        return true
      }
      page.isSaving = true
      const answer = await devices[place]!.run(() => save(sent, stored))
      for (const field of Object.keys(isForAll ? sent : changed)) replaced.delete(sent[field]!)
      // When `title 7` is saved over `title 3`, the first leaves the set and the second enters it.
      // This relies on values that are never given twice, which `count` provides.
      for (const field of Object.keys(changed)) replaced.add(stored.fields[field]!)
      // The base becomes what was sent, not what is typed by now, so later typing still counts as
      // a change.
      Object.assign(page, { stored: { fields: sent, lastUpdatedOn: answer?.lastUpdatedOn }, isSaving: false })
    }
    const storeInTurn = (place: number) => {
      // Each save waits for the one before, and so compares with the fields that it left.
      saving[place] = saving[place]!.then(() => store(place))
      return saving[place]!
    }

    return {
      act(place) {
        const page = pages[place]!
        // Asked twice: before the reload, and again when it arrives, since fresh fields would
        // otherwise wipe out what was typed meanwhile.
        const isClean = () => !page.isSaving && Object.keys(changedFields(page.edited, page.stored.fields)).length === 0
        const chance = random()
        if (chance < 0.4) void storeInTurn(place)
        else if (chance < 0.55 && isClean()) {
          void load(place).then(
            (fresh) => isClean() && Object.assign(page, fresh),
            () => undefined,
          )
        } else {
          const fields = Object.keys(page.edited)
          const field = fields[Math.floor(random() * fields.length)]!
          count += 1
          page.edited[field] = valueFor(field, count)
        }
      },
      async settle() {
        // One device after the other, so that the last saves do not cross.
        for (const place of devices.keys()) await storeInTurn(place)
        const { fields } = await devices[0]!.run(read)
        return Object.entries(fields).flatMap(([field, value]) =>
          replaced.has(value) ? `${field} is ${value} again, in the place of which something else was saved` : [],
        )
      },
    }
  }

export const plannerEvent = playForm(async ({ db }) => {
  const unitId = db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!.id
  // The end is always an hour after the start, so the two fields in play describe a whole event.
  const toEvent = ({ title = 'Trip', startDate = new Date(START).toISOString() }: Fields): SentEvent => ({
    ...{ title, startDate, endDate: new Date(Date.parse(startDate) + HOUR).toISOString() },
    ...{ unitId, isAllDay: false, isPublic: false, timeZone: 'UTC' },
  })
  const { id } = await PlannerService.saveEvent(toEvent({}))
  return {
    async read() {
      // The range has to hold any start that `valueFor` gives, which is `count` hours after
      // `START`.
      const events = await PlannerService.findEvents(new Date(START - HOUR), new Date(START + 1000 * HOUR))
      const { title, startDate, lastUpdatedOn } = events.find((event) => event.id === id)!
      return { fields: { title, startDate }, lastUpdatedOn }
    },
    // Sends the whole event with the `lastUpdatedOn` of the version the page holds; the two forms
    // below pass on changed fields only.
    save: (edited, { lastUpdatedOn }) =>
      PlannerService.saveEvent({ ...toEvent(edited), calendarId: id, lastUpdatedOn }),
    // Count 5 gives `Trip 5` or 5 o'clock UTC on 1 March.
    valueFor: (field, count) => (field === 'title' ? `Trip ${count}` : new Date(START + count * HOUR).toISOString()),
  }
})

export const bundleProperties = playForm(async () => {
  const { id = '' } = await LearningPackService.createPack({ name: 'Trees', description: 'All' } as Member)
  return {
    async read() {
      const { name = '', description = '' } = (await LearningPackService.fetchPackDetail(id)) as Fields
      return { fields: { name, description } }
    },
    async save(edited, { fields }) {
      await LearningPackService.updateItemDetail({ ...changedFields(edited, fields), id })
      return undefined
    },
  }
})

export const studentNames = playForm(async (school) => {
  const id = idOf(school.db, 'student2')
  return {
    async read() {
      // Read straight from the database, so a device that is offline does not hinder it.
      const { firstName, lastName } = findUser(school.db, id)!
      return { fields: { firstName, lastName } }
    },
    async save(edited, { fields }) {
      const { firstName, lastName } = changedFields(edited, fields)
      await SectionService.updateStudentName(id, firstName, lastName)
      return undefined
    },
  }
})
