import { expect, onTestFinished } from 'vitest'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { ServerOptions } from '../../server.ts'
import { type Ask, startTestServer, type TestServer } from '../../testServer.ts'
import { COUNTRIES } from '../referenceData/countries.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { startStandInPayments } from './payment/standInPayments.ts'

/** All that a listing must have. */
export const LISTING = {
  description: 'For a rainy day.',
  subject: { id: SUBJECTS.MATHEMATICS.ID },
  language: { id: fixedId('language', 'en') },
  gradeLevels: [{ id: EDUCATION_LEVELS[3]!.id }],
  regions: [{ id: COUNTRIES[0]!.id }],
}

/** The demo school with a payment service. */
export async function openMarket(options: ServerOptions = {}) {
  // The payment service starts first because the server needs its settings. `options` are spread
  // last, so a caller's own `payments` would win.
  const payments = await startStandInPayments()
  onTestFinished(payments.close)
  const server = await startTestServer({ payments: payments.settings, ...options })
  return { payments, server, ...marketOf(server) }
}

export function marketOf(server: Pick<TestServer, 'db' | 'jobs' | 'url'>) {
  const { db, jobs, url } = server
  const returns = { successUrl: `${url}/orvanta/#!/product/good`, cancelUrl: `${url}/orvanta/#!/product/bad` }
  return {
    returns,
    // Finds a part of a name too, so the text should occur in one product only.
    productOf: (name: string) => db.value<string>('SELECT id FROM product WHERE instr(name, ?)', name)!,
    // Counts in all drives, but only what lies directly in a root: a copy moved into a folder or
    // deleted is left out.
    copiesOf: (productId: string) =>
      db.all<{ id: string; objectId: string; protected: number }>(
        `SELECT id, object_id AS objectId, protected FROM drive_entry
         WHERE from_product = ? AND parent_id IN (SELECT root_id FROM drive) AND deleted = 0`,
        productId,
      ),
    // Publishing ends in a job, so the status is asked only once the queue is idle. `more` can
    // replace parts of `LISTING`.
    async publish(author: Ask, driveEntryId: string, more: object = {}): Promise<string> {
      const started = await author('POST /drive/publish', { ...LISTING, driveEntryId, ...more })
      expect(started.errorMsgKeys).toEqual([])
      await jobs.whenIdle()
      const { data } = await author('POST /drive/publishStatus', started.data)
      expect(data).toMatchObject({ status: 'PUBLISHED' })
      return (data as { productId: string }).productId
    },
    /** Orders a product and presses a button of the payment service's page. Answers the order's id. */
    async checkOut(buyer: Ask, productId: string, button: 'approve' | 'cancel' = 'approve'): Promise<string> {
      const { data: page } = await buyer('POST /storeservice/order/create', { productIds: [productId], ...returns })
      // The redirect isn't followed, since the order id is read from its `Location` header.
      const back = await fetch(`${page}/${button}`, { method: 'POST', redirect: 'manual' })
      return /orderId=(\w+)/.exec(back.headers.get('Location') ?? '')![1]!
    },
  }
}

/**
 * `checkOut` never opens the address it is sent back to, so this reports the return.
 */
export const settle = (buyer: Ask, orderId: string) =>
  buyer('POST /storeservice/order/updateStatus', { orderId, checkoutSuccess: true })

export const fileStatus = async (ask: Ask, id: string, more = '') =>
  (await ask.download(`/resource/downloadResourceFile?resourceId=${id}${more}`)).status
