/** The most characters of a bank's texts. */
export const BANK_LIMITS = { name: 50, description: 2000 } as const

/** On a bank's channel a page sends the `itemId` of its chosen entry, and hears the entries that others hold. */
export const BANK_MESSAGE = { SELECT: 'select', USER_SELECTION: 'userSelection' } as const

export interface UserSelection {
  /** A question, or the bank itself for its properties. */
  itemId: string
  /** Of whoever holds it. */
  name: string
}
