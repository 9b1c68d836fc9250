/*
 * Runs a small local HTTP server that plays the payment service's part, including the page where a
 * buyer approves or cancels. Each request goes to reply, which finds the order in a shared map and
 * passes it to capture or answerBuyer. An order goes from PAYER_ACTION_REQUIRED to APPROVED to
 * COMPLETED, and these functions change it in place. The caller gets the settings for a
 * PaymentService, and can look into the orders or change the outcome while the server runs.
 */
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { plainPage } from '../../../web/plainPage.ts'
import type { PaymentSettings } from './PaymentService.ts'

interface Money {
  currency_code: string
  value: string
}

export interface StandInOrder {
  id: string
  status: 'PAYER_ACTION_REQUIRED' | 'APPROVED' | 'COMPLETED'
  purchase_units: [
    {
      description: string
      amount: Money
      payee: { email_address: string }
      payments?: { captures: { id: string; status: string; amount: Money; seller_receivable_breakdown: object }[] }
    },
  ]
  payment_source: { paypal: { experience_context: { return_url: string; cancel_url: string } } }
}

export interface StandInPayments {
  settings: PaymentSettings
  /**
   * The live map, not a copy: what a caller changes here shows in the next answer.
   */
  orders: Map<string, StandInOrder>
  /** How the next payments end. With "LOST" the money is taken, and the answer never arrives. */
  outcome: 'COMPLETED' | 'PENDING' | 'DECLINED' | 'LOST'
  close: () => Promise<void>
}

/**
 * A string is sent as an HTML page, an object as JSON. The location is for redirects.
 */
type Reply = [status: number, body: object | string, location?: string]

/** Answers like the payment service, for tests and for development. No money moves. */
export async function startStandInPayments(): Promise<StandInPayments> {
  const server = createServer(async (request, response) => {
    // Whatever reply throws, such as on a body that isn't JSON, becomes a 400, so the request
    // still gets an answer. The handler reads standIn, which is set further down, once the port is
    // known.
    const [status, body, location] = await reply(standIn, request).catch((): Reply => [400, {}])
    const isPage = typeof body === 'string'
    const type = isPage ? 'text/html; charset=utf-8' : 'application/json'
    response.writeHead(status, { 'Content-Type': type, ...(location && { Location: location }) })
    response.end(isPage ? body : JSON.stringify(body))
  })
  // Port 0 lets the system pick a free one, so the address can be put together only after
  // listening has begun. With unref, the server alone doesn't keep the process running.
  await once(server.listen(0, '127.0.0.1').unref(), 'listening')
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const standIn: StandInPayments = {
    settings: { url, clientId: 'school', clientSecret: randomUUID() },
    orders: new Map(),
    outcome: 'COMPLETED',
    close: async () => {
      // Listens for the event before the open connections are cut, so it can't be missed. Without
      // cutting them, closing could wait for connections that are still in use.
      const closed = once(server.close(), 'close')
      server.closeAllConnections()
      await closed
    },
  }
  return standIn
}

async function reply(standIn: StandInPayments, request: IncomingMessage): Promise<Reply> {
  const { settings, orders } = standIn
  const { url = '', method, headers } = request
  // Takes the id and action from both kinds of path: /v2/checkout/orders/ID/capture gives
  // "capture", and /checkout/ID/approve gives "approve". The id must look as drawId makes it.
  const [, id = '', action] = /\/(?:orders|checkout)\/([\dA-F]{32})(?:\/(\w+))?/.exec(url) ?? []
  const order = orders.get(id)
  if (url === '/favicon.ico') return [204, '']
  // Comes before the check of the token, as the buyer's browser has none. Only a POST passes its
  // action on, so opening such an address with a GET just shows the page.
  if (url.startsWith('/checkout/') && order) return answerBuyer(order, method === 'POST' ? action : undefined)
  if (url === '/v1/oauth2/token') {
    const isSchool = headers.authorization === `Basic ${btoa(`${settings.clientId}:${settings.clientSecret}`)}`
    return isSchool ? [200, { access_token: settings.clientSecret }] : [401, { error: 'invalid_client' }]
  }
  if (headers.authorization !== `Bearer ${settings.clientSecret}`) return [401, { name: 'AUTHENTICATION_FAILURE' }]
  if (url === '/v2/checkout/orders') {
    // The id and status stand after the body, so they replace any that the request has sent.
    const made: StandInOrder = {
      ...((await json(request)) as StandInOrder),
      id: drawId(),
      status: 'PAYER_ACTION_REQUIRED',
    }
    orders.set(made.id, made)
    return [200, { ...made, links: [{ rel: 'payer-action', href: `${settings.url}/checkout/${made.id}` }] }]
  }
  if (!order) return [404, { name: 'RESOURCE_NOT_FOUND' }]
  return action === 'capture' ? capture(order, standIn.outcome) : [200, order]
}

function capture(order: StandInOrder, outcome: StandInPayments['outcome']): Reply {
  // A second capture ends here too, as the first has left the order COMPLETED.
  if (order.status !== 'APPROVED' || outcome === 'DECLINED') return [422, { name: 'UNPROCESSABLE_ENTITY' }]
  const [unit] = order.purchase_units
  // The fee is 4 percent and 0.30: an amount of 10.00 gives 0.70.
  const paypal_fee = { ...unit.amount, value: (Number(unit.amount.value) * 0.04 + 0.3).toFixed(2) }
  const status = outcome === 'PENDING' ? 'PENDING' : 'COMPLETED'
  order.status = 'COMPLETED'
  unit.payments = {
    captures: [{ id: drawId().slice(0, 17), status, amount: unit.amount, seller_receivable_breakdown: { paypal_fee } }],
  }
  // The order has already changed when the 503 goes out. PaymentService reports an unreachable
  // service, but its next find shows the capture.
  return outcome === 'LOST' ? [503, {}] : [201, order]
}

function answerBuyer(order: StandInOrder, choice?: string): Reply {
  const { return_url, cancel_url } = order.payment_source.paypal.experience_context
  // Approving again after the capture doesn't set the order back.
  if (choice === 'approve' && order.status === 'PAYER_ACTION_REQUIRED') order.status = 'APPROVED'
  // A 303 makes the browser fetch the next address with a GET, though the form was posted.
  if (choice) return [303, '', choice === 'approve' ? return_url : cancel_url]
  const [{ description, amount, payee }] = order.purchase_units
  const button = (action: string, text: string) =>
    `<button formaction="/checkout/${order.id}/${action}">${text}</button>`
  const body = `<p>This is a test. It is not PayPal, and no money moves.</p>
    <p>${escapeHtml(`${description}: ${amount.value} ${amount.currency_code} to ${payee.email_address}`)}</p>
    <form method="post">${button('approve', 'Approve')} ${button('cancel', 'Cancel')}</form>`
  return [200, plainPage('Test payment', body)]
}

/**
 * 32 hexadecimal digits in capitals, which the pattern in reply depends on.
 */
const drawId = () => randomUUID().replaceAll('-', '').toUpperCase()
