/** The only statuses that clients read message keys from: they replace a 404 by a text and take a 500 for an outage. */
export type RefusalStatus = 400 | 401 | 403 | 409

/** A request that is turned down, with the keys of the messages that tell the user why. */
export class Refusal extends Error {
  readonly status: RefusalStatus
  readonly keys: string[]
  readonly fields: Record<string, string>[] = []
  /** What a client needs to know to go on. */
  data: object | null = null

  constructor(status: RefusalStatus, keys: string[]) {
    super(keys.join(', '))
    this.name = 'Refusal'
    this.status = status
    this.keys = keys
  }

  with(data: object): this {
    this.data = data
    return this
  }

  /** Names the field at fault, so that a form can show the message beside it. */
  at(field: string, key: string = this.keys[0] ?? ''): this {
    this.fields.push({ [field]: key })
    return this
  }
}

export function refusal(status: RefusalStatus, ...keys: string[]): Refusal {
  return new Refusal(status, keys)
}
