import type { Store } from '../../store/Store.ts'

/** Where the payment service sends what a vendor earns. Whoever has none can't sell. */
export function findPayoutAddress(db: Store, userId: string | null): string | undefined {
  return db.value<string>('SELECT payout_address FROM vendor WHERE account_id = ?', userId)
}

export function savePayoutAddress(db: Store, userId: string, address: string): void {
  db.run('INSERT OR REPLACE INTO vendor (account_id, payout_address) VALUES (?, ?)', userId, address)
}
