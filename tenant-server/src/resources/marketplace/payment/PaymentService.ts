/*
 * Talks to PayPal over HTTP: it creates an order, looks one up and takes the money of an approved
 * one. These three calls all go through askOrders, which signs in, sends the request, checks the
 * shape of the answer and reduces it to a Checkout. Callers compare that Checkout with their own
 * order before they rely on it. placeOrder and settleOrder each make a new instance, so the token
 * kept in it serves one such run.
 */
import { z } from 'zod'
import { CURRENCY, formatCents, toCents } from '#marketplace/publishing/listingRules.ts'
import { MARKET_KEYS } from '../../../../contract/marketplace.ts'
import { refusal } from '../../../http/refusal.ts'
import { readSettingsFile } from '../../../readSettingsFile.ts'

const SETTINGS = z.object({
  /** Where PayPal's REST interface is, the live one or the sandbox. */
  url: z.url({ protocol: /^https?$/ }),
  clientId: z.string().min(1),
  clientSecret: z.string().min(1),
})

export type PaymentSettings = z.infer<typeof SETTINGS>

/** Reads the school's account at the payment service from a JSON file that only the operator can read. */
export function readPaymentSettings(file: string): PaymentSettings {
  return readSettingsFile(file, SETTINGS)
}

export interface NewCheckout {
  id: string
  code: string
  title: string
  cents: number
  payee: string
  successUrl: string
  cancelUrl: string
}

const MONEY = z.object({ currency_code: z.string(), value: z.string() })
/**
 * The fee may be missing, and toCheckout then counts it as 0.
 */
const CAPTURE = z.object({
  id: z.string(),
  status: z.string(),
  amount: MONEY,
  seller_receivable_breakdown: z.object({ paypal_fee: MONEY.optional() }).optional(),
})
const UNIT = z.object({
  amount: MONEY.optional(),
  payee: z.object({ email_address: z.string().optional() }).optional(),
  payments: z.object({ captures: z.array(CAPTURE).default([]) }).optional(),
})
const ORDER = z.object({
  id: z.string(),
  status: z.string(),
  purchase_units: z.array(UNIT).default([]),
  links: z.array(z.object({ rel: z.string(), href: z.url({ protocol: /^https?$/ }) })).default([]),
})

/** An order as the payment service has it. */
export type Checkout = ReturnType<typeof toCheckout>

/**
 * In milliseconds and for each request, so a call that has to sign in first can take up to 40
 * seconds.
 */
const PATIENCE = 20_000

/** PayPal's Orders v2. What the service turns down comes back as nothing; without an answer, a refusal says so. */
export class PaymentService {
  private readonly settings: PaymentSettings
  private token?: string

  constructor(settings: PaymentSettings | undefined) {
    // Refuses at once when no account is configured, before a caller has changed anything.
    if (!settings) throw refusal(409, MARKET_KEYS.paymentsOff)
    this.settings = settings
  }

  create({ id, code, title, cents, payee, successUrl, cancelUrl }: NewCheckout): Promise<Checkout | undefined> {
    // The id and code are the ones that placeOrder stores, so an order can be matched on both
    // sides. The amount travels as decimal text, not in cents.
    const unit = {
      reference_id: id,
      invoice_id: code,
      description: title.slice(0, 127),
      amount: { currency_code: CURRENCY, value: formatCents(cents) },
      payee: { email_address: payee },
    }
    const experience_context = {
      return_url: successUrl,
      cancel_url: cancelUrl,
      shipping_preference: 'NO_SHIPPING',
      user_action: 'PAY_NOW',
    }
    // With this intent the buyer only approves at first. The money moves when capture is called.
    const body = { intent: 'CAPTURE', purchase_units: [unit], payment_source: { paypal: { experience_context } } }
    return this.askOrders('', { body, requestId: `create-${id}` })
  }

  find(checkoutId: string): Promise<Checkout | undefined> {
    return this.askOrders(`/${encodeURIComponent(checkoutId)}`)
  }

  /** However often it is asked, the service takes the money of an order once. */
  capture(checkoutId: string): Promise<Checkout | undefined> {
    return this.askOrders(`/${encodeURIComponent(checkoutId)}/capture`, {
      body: {},
      requestId: `capture-${checkoutId}`,
    })
  }

  /**
   * Sends a POST when there is a change, and a GET otherwise. Timeouts, failed connections, a
   * failed sign-in and answers of an unexpected shape all end in the same refusal, which carries
   * the cause.
   */
  private async askOrders(path: string, change?: { body: object; requestId: string }) {
    try {
      // Asks for the whole order in the answer, as toCheckout needs its units and links.
      const headers = { Authorization: `Bearer ${await this.signIn()}`, Prefer: 'return=representation' }
      const response = await this.send(
        `/v2/checkout/orders${path}`,
        change
          ? {
              method: 'POST',
              headers: { ...headers, 'Content-Type': 'application/json', 'PayPal-Request-Id': change.requestId },
              body: JSON.stringify(change.body),
            }
          : { headers },
      )
      const answer: unknown = await response.json()
      // Has to come before the check of response.ok, which would turn these two into an
      // unreachable service.
      if (response.status === 404 || response.status === 422) return undefined
      if (!response.ok) throw new Error(`The payment service has answered ${response.status}`)
      return toCheckout(ORDER.parse(answer))
    } catch (cause) {
      throw Object.assign(refusal(409, MARKET_KEYS.paymentUnreachable), { cause })
    }
  }

  private async signIn(): Promise<string> {
    // A later call on the same instance, such as capture after find, uses the token again.
    if (this.token) return this.token
    const { clientId, clientSecret } = this.settings
    const response = await this.send('/v1/oauth2/token', {
      method: 'POST',
      headers: { Authorization: `Basic ${Buffer.from(`${clientId}:${clientSecret}`).toString('base64')}` },
      body: new URLSearchParams({ grant_type: 'client_credentials' }),
    })
    // A refused sign-in has no access_token, so parsing throws, and askOrders turns that into its
    // refusal.
    this.token = z.object({ access_token: z.string() }).parse(await response.json()).access_token
    return this.token
  }

  private send(path: string, request: RequestInit): Promise<Response> {
    // Slashes at the end of the configured address go, as each path starts with one.
    const address = this.settings.url.replace(/\/+$/, '') + path
    return fetch(address, { ...request, redirect: 'error', signal: AbortSignal.timeout(PATIENCE) })
  }
}

/**
 * Looks at the first unit and its first capture. The captured amount goes before the ordered one:
 * if 9.00 of 10.00 was taken, cents tells of the 9.00, and the comparison in settleOrder fails. A
 * completed order no longer counts as approved, so it isn't captured again.
 */
function toCheckout({ id, status, links, purchase_units: [unit] }: z.infer<typeof ORDER>) {
  const [capture] = unit?.payments?.captures ?? []
  const amount = capture?.amount ?? unit?.amount
  return {
    id,
    isApproved: status === 'APPROVED',
    approveUrl: links.find(({ rel }) => rel === 'payer-action' || rel === 'approve')?.href,
    cents: toCents(amount?.value),
    currency: amount?.currency_code,
    payee: unit?.payee?.email_address,
    capture: capture && {
      id: capture.id,
      status: capture.status,
      feeCents: toCents(capture.seller_receivable_breakdown?.paypal_fee?.value) ?? 0,
    },
  }
}
