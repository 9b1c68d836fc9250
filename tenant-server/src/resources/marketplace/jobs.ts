/*
 * Does the two long copies of the marketplace as background jobs: publishing freezes a copy of an
 * entry and offers it, and taking puts a copy of a product into a drive. Both check before copying
 * and again inside job.finish, because other requests may change things in between. The result is
 * reported from the same callback that makes the copy count.
 */
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { formatOf } from '../conversions/formats.ts'
import { countPages } from '../conversions/openPages.ts'
import { copyInTurns } from '../drive/copyEntries.ts'
import { putInto } from '../drive/core/moveEntry.ts'
import { rootOf } from '../drive/core/rootOf.ts'
import { withMembers } from '../drive/core/tree.ts'
import { findFile } from '../files/records.ts'
import type { JobKind } from '../jobs/JobKind.ts'
import { countUse, frozenEntryOf } from './products.ts'
import { freezing, offerCopy, previewFilesOf, requirePublishable, type Terms } from './publishProduct.ts'
import { accessTo, requireProduct } from './rights.ts'

/** A course may hold hundreds of lessons, so both let others pass while they copy. */
export const publishJob: JobKind<Terms & { entryId: string }> = {
  name: 'publish product',
  async run(job) {
    const { entryId, ...terms } = job.input
    // Fails early, before any pages are counted or anything is copied.
    const source = requirePublishable(job, entryId)
    for (const { objectId } of withMembers(job.db, source)) {
      const file = findFile(job.db, objectId)
      // A preview is cut by the number of pages.
      if (file && formatOf(file)) await countPages(job, file)
    }
    await copyInTurns(job, [source], freezing(job, source, terms), async ([copy]) => {
      // The previews are collected before job.finish, since letting others pass needs an await and
      // the callback there is synchronous.
      const previewFiles: string[] = []
      for (const member of withMembers(job.db, copy!)) {
        await letOthersPass()
        previewFiles.push(...previewFilesOf(job, member))
      }
      job.finish(() => {
        // The entry is looked up and checked again, as it may have changed during the copying.
        const { id } = offerCopy(job, requirePublishable(job, entryId), copy!, terms, previewFiles)
        return { result: { productId: id } }
      })
    })
  },
}

/** Copies a product into the top of its owner's drive. */
export const takeJob: JobKind<{ productId: string }> = {
  name: 'take product',
  async run(job) {
    const { productId } = job.input
    // The copy is made from the product's frozen entry.
    const frozen = frozenEntryOf(job.db, requireProduct(job, productId))
    await copyInTurns(job, [frozen], { trustedSource: true }, ([copy]) =>
      job.finish(() => {
        // The product may have been withdrawn, or the right to it lost, since the job started, so
        // both are asked anew.
        const product = requireProduct(job, productId)
        if (!accessTo(job, product).take) throw refusal(403, MESSAGE_KEYS.accessDenied)
        const { id, objectId, objectType } = putInto(job, copy!, rootOf(job))
        // Counted only here, after the copy has its place, so a refused take adds no download.
        countUse(job.db, product, 'downloads')
        return { result: { categoryObjectId: id, objectId, objectType } }
      }),
    )
  },
}
