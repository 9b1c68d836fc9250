/*
 * Lets staff list, search and count the sets of bands, and lets those with the right to it save
 * and delete them. Reading goes through listBandSets, which loads all sets; searching, sorting and
 * paging then happen in memory. A save checks the bands, looks up the stored set, writes, and
 * answers with what it reads back.
 */
import { z } from 'zod'
import { findBandFaults, MOST_BANDS } from '#accounts/setup/entities/bandRules.ts'
import type { BandSet } from '../../../contract/setup.ts'
import { id, loadedOn } from '../../http/fields.ts'
import { slicePage } from '../../http/paging.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { resource } from '../../http/resource.ts'
import type { Store } from '../../store/Store.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { found, matching, searchQuery } from '../users/entityLists.ts'
import { listBandSets, storeBandSet } from './records.ts'

const name = z.string().trim().max(100)
const band = z.object({ label: name, gradeMin: z.number(), gradeMax: z.number() })

/** The ranges of scores by which reports group students. */
export const performanceBands = resource({
  'POST /tenantSetup/getBands': { access: 'staff', body: searchQuery, answer: ({ db, body }) => search(db, body) },
  'POST /performanceBand/findAll': { access: 'staff', body: searchQuery, answer: ({ db, body }) => search(db, body) },
  'POST /performanceBand/search': { access: 'staff', body: searchQuery, answer: ({ db, body }) => search(db, body) },
  'POST /performanceBand/count': { access: 'staff', answer: ({ db }) => listBandSets(db).length },
  'POST /performanceBand/details/find': { access: 'staff', body: { id }, answer: ({ db, body }) => find(db, body.id) },
  'POST /performanceBand/save': {
    access: 'PERFORMANCE_BANDS_CRUD',
    body: {
      id: id.optional(),
      lastUpdatedOn: loadedOn,
      title: name,
      gradeLevels: z.array(z.object({ id })).max(100).default([]),
      performanceBands: z.array(band).max(MOST_BANDS),
    },
    answer: (call) => {
      const { db, body, now, newId } = call
      const { title, gradeLevels, performanceBands: bands } = body
      const faults = findBandFaults(title, bands)
      // All faults are reported together, each as a key of its own.
      if (faults.length) throw refusal(400, ...faults.map((fault) => `config.bands.validation.${fault}`))
      // An id that matches no set goes through found before anything is written. Without an id the
      // set is new and gets one below.
      const stored = body.id ? find(db, body.id) : undefined
      const setId = stored?.id ?? newId()
      db.together(() => {
        // Compares the time at which the caller loaded the set with the stored one. It comes
        // before the write, so that storeBandSet isn't reached if it throws.
        noteSave(call, setId, body.lastUpdatedOn, stored?.lastUpdatedOn)
        storeBandSet(db, { id: setId, title, gradeLevelIds: gradeLevels.map((level) => level.id), bands }, now)
      })
      // Read back because the stored set holds more than the request: ids for its bands, whole
      // grade levels and the time of the change.
      return find(db, setId)
    },
  },
  'POST /performanceBand/delete': {
    access: 'PERFORMANCE_BANDS_CRUD',
    body: { id },
    // The set is looked up first, so an unknown id is treated as it is by details/find.
    answer: ({ db, body }) => db.run('DELETE FROM band_set WHERE id = ?', find(db, body.id).id) > 0,
  },
})

const find = (db: Store, setId: string) => found(listBandSets(db).find((set) => set.id === setId))

function search(db: Store, asked: Read<typeof searchQuery>) {
  const title = (set: BandSet) => set.title
  // The search narrows the list before the page is cut from it. Both title and name are accepted
  // as sort fields and sort alike.
  return slicePage(matching(listBandSets(db), asked.searchString, title), asked, {
    sorts: { title, name: title, lastUpdatedOn: (set) => set.lastUpdatedOn },
  })
}
