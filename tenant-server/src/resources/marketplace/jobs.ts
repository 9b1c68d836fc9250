import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { refusal } from '../../http/refusal.ts'
import { formatOf } from '../conversions/formats.ts'
import { countPages } from '../conversions/openPages.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { withMembers } from '../drive/core/tree.ts'
import { findFile } from '../files/records.ts'
import type { JobKind } from '../jobs/JobKind.ts'
import { countUse, frozenEntryOf } from './products.ts'
import { publishProduct, requirePublishable, type Terms } from './publishProduct.ts'
import { accessTo, requireProduct } from './rights.ts'

export const publishJob: JobKind<Terms & { entryId: string }> = {
  name: 'publish product',
  async run(job) {
    const { entryId, ...terms } = job.input
    // A preview is cut by the number of pages.
    for (const { objectId } of withMembers(job.db, requirePublishable(job, entryId))) {
      const file = findFile(job.db, objectId)
      if (file && formatOf(file)) await countPages(job, file)
    }
    job.finish(() => ({ result: { productId: publishProduct(job, requirePublishable(job, entryId), terms).id } }))
  },
}

/** Copies a product into the top of its owner's drive. */
export const takeJob: JobKind<{ productId: string }> = {
  name: 'take product',
  run: async (job) =>
    job.finish(() => {
      const product = requireProduct(job, job.input.productId)
      if (!accessTo(job, product).take) throw refusal(403, MESSAGE_KEYS.accessDenied)
      const { id, objectId, objectType } = copyEntry(job, frozenEntryOf(job.db, product), { trustedSource: true })
      countUse(job.db, product, 'downloads')
      return { result: { categoryObjectId: id, objectId, objectType } }
    }),
}
