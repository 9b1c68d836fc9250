import { makeAutoObservable, runInAction } from 'mobx'
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { GoogleDriveAppService } from '#drive/google/GoogleDriveAppService.ts'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { readCookie, writeCookie } from '#foundation/utils/cookies.ts'

const { OV_COOKIE_TENANT_URLS, OV_GDRIVE_TENANT, MAX_TENANTS } = GOOGLE_DRIVE_APP_CONSTANTS
const REMEMBERED_DAYS = 365

export interface TenantRow {
  url: string
  /** When it was chosen last; -1 for one that the page has added itself. */
  age: number
  /** Open until it has been asked. */
  valid?: boolean
}

/** The school that is to hold what a teacher makes from Google Drive, among the few that this browser remembers. */
export class TenantChoice {
  rows = readRows()
  selectedUrl: string | undefined = undefined
  /** A school is being asked. */
  waitResponse = true
  /** The typed address can't be used. */
  showError = false

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true })
  }

  get selectedTenant(): TenantRow | undefined {
    return this.rows.find(({ url }) => url === this.selectedUrl)
  }

  /** Offers the free site, and selects the school that is the likeliest. */
  async start(defaultTenant: string): Promise<void> {
    const offered = await GoogleDriveAppService.getFreeSite().then(
      (address) => address || defaultTenant,
      () => undefined,
    )
    const lastUsed = this.rows.filter(({ age }) => age > 0).sort((a, b) => b.age - a.age)[0]
    const first = readCookie(OV_GDRIVE_TENANT) || lastUsed?.url || offered
    const isOffered = offered && this.rows.length <= MAX_TENANTS && !this.rows.some(({ url }) => url === offered)
    if (isOffered && offered !== first)
      void verifyTenant(offered).then((valid) => this.put({ url: offered, age: -1, valid }))
    const valid = first !== undefined && (await verifyTenant(first, !(isOffered && offered === first)))
    runInAction(() => {
      this.waitResponse = false
      if (first === undefined) return
      const row = this.put({ age: -1, ...this.rows.find(({ url }) => url === first), url: first, valid })
      if (valid) this.rows = [row, ...this.rows.filter(({ url }) => url !== first)]
      this.selectedUrl = first
    })
  }

  async handleTenantItemDidSelect(url: string): Promise<void> {
    if (this.waitResponse) return
    this.selectedUrl = url
    this.put({ url, age: Date.now(), valid: await this.ask(url) })
    this.persistTenantList()
  }

  /** Tells whether the typed address has become the selected one. */
  async addTenantOnVerify(typed: string): Promise<boolean> {
    if (typed.trim() === '' || this.waitResponse) return false
    const url = toOrigin(typed)
    this.selectedUrl = undefined
    this.showError = false
    if (url && (await this.ask(url))) {
      this.handleCarryOverValidTenant(url)
      return true
    }
    runInAction(() => {
      this.showError = true
    })
    return false
  }

  /** Selects an address that is known to be valid. In a full list it takes the place of the one used longest ago. */
  handleCarryOverValidTenant(url: string): void {
    const oldest = [...this.rows].sort((a, b) => a.age - b.age)[0]
    const needsRoom = this.rows.length > MAX_TENANTS && !this.rows.some((row) => row.url === url)
    if (needsRoom) this.rows = this.rows.filter((row) => row !== oldest)
    this.put({ url, age: Date.now(), valid: true })
    this.selectedUrl = url
    this.waitResponse = this.showError = false
    this.persistTenantList()
  }

  private async ask(url: string): Promise<boolean> {
    this.waitResponse = true
    const valid = await verifyTenant(url)
    runInAction(() => {
      this.waitResponse = false
    })
    return valid
  }

  private put(row: TenantRow): TenantRow {
    const place = this.rows.findIndex(({ url }) => url === row.url)
    this.rows[place < 0 ? this.rows.length : place] = row
    return row
  }

  /** Whether a school answers is asked anew at each visit. */
  private persistTenantList(): void {
    writeCookie(OV_COOKIE_TENANT_URLS, JSON.stringify(this.rows.map(({ url, age }) => ({ url, age }))), REMEMBERED_DAYS)
  }
}

/** Whether a school answers at an address and has the app. A quiet check says nothing of one that doesn't answer. */
async function verifyTenant(url: string, isQuiet = false): Promise<boolean> {
  const { tenantTurnedOffLbl, invalidTenantError } = lang.google.tenantSelect
  const hasApp = /^https?:\/\//.test(url)
    ? await GoogleDriveAppService.checkValidTenant(url).catch(() => undefined)
    : undefined
  if (hasApp === true) return true
  if (hasApp === false || !isQuiet) showError(hasApp === false ? tenantTurnedOffLbl : invalidTenantError, 7000)
  return false
}

/** People paste the address of a whole page, or leave the scheme out. A secure page can ask only secure ones. */
function toOrigin(typed: string): string | undefined {
  const address = toWebAddress(typed)
  if (!address) return undefined
  const { origin, host } = new URL(address)
  return address === typed.trim() ? origin : `${location.protocol}//${host}`
}

function readRows(): TenantRow[] {
  try {
    const rows: Partial<TenantRow>[] = JSON.parse(readCookie(OV_COOKIE_TENANT_URLS) ?? '[]')
    return rows.filter(Boolean).map(({ url = '', age = -1 }) => ({ url, age }))
  } catch {
    // A damaged list is begun anew.
    return []
  }
}
