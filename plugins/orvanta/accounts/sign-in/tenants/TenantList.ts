import { makeAutoObservable } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'

/** As the presentation add-in keeps it. */
export interface TenantEntry {
  /** 0 for the entry that adds an address; else when it was accepted. */
  id: number
  url: string
  urlTitle: string
  info: string
  editMode: boolean
  urlIsInvalid?: boolean
  validationMessage?: string
  selected?: boolean
}

/** The addresses of schools among which the user of the presentation add-in chooses. */
export class TenantList {
  entries: TenantEntry[]

  constructor(saved: readonly TenantEntry[]) {
    this.entries = [newEntry(), ...saved]
    makeAutoObservable(this, {}, { autoBind: true })
  }

  onItemSelect(entry: TenantEntry): void {
    for (const one of this.entries) one.editMode = one === entry && !one.editMode
  }

  onUrlChange(entry: TenantEntry, url: string): void {
    entry.url = url
  }

  onItemDelete(entry: TenantEntry): void {
    this.entries = this.entries.filter((one) => one !== entry)
  }

  handleSelectedChange(entry: TenantEntry): void {
    for (const one of this.entries) one.selected = one === entry
  }

  /** Enter in an entry's input. */
  confirm(entry: TenantEntry): void {
    if (this.accept(entry)) this.handleSelectedChange(entry)
  }

  /** The list as it is to be saved; nothing when an address is at fault, whose entry is then open. */
  toSaved(): string | undefined {
    for (const entry of this.entries) Object.assign(entry, { editMode: false, urlIsInvalid: false })
    const isGood = this.entries.filter(({ url }) => url !== '').every((entry) => this.accept(entry))
    return isGood ? JSON.stringify(this.entries.filter(({ id }) => id !== 0)) : undefined
  }

  private accept(entry: TenantEntry): boolean {
    const problem = findProblem(entry.url, this.entries)
    Object.assign(entry, {
      editMode: Boolean(problem),
      urlIsInvalid: Boolean(problem),
      validationMessage: problem ?? '',
    })
    if (problem) return false
    if (entry.id === 0) {
      entry.id = Math.max(Date.now(), ...this.entries.map(({ id }) => id + 1))
      this.entries.unshift(newEntry())
    }
    Object.assign(entry, { urlTitle: entry.url, info: '' })
    return true
  }
}

export const validateUrl = (text: string): boolean => /^https?:\/\/[a-zA-Z\d:./-]*[a-zA-Z\d:.-]$/.test(text.trim())

export const checkForDuplicateUrl = (text: string, entries: readonly TenantEntry[]): boolean =>
  entries.filter(({ url }) => url.trim() === text.trim()).length > 1

function findProblem(url: string, entries: readonly TenantEntry[]): string | undefined {
  const { urlRequired, duplicateUrl } = lang.security.permissions.validation
  if (url.trim() !== '' && checkForDuplicateUrl(url, entries)) return duplicateUrl
  return validateUrl(url) ? undefined : urlRequired
}

function newEntry(): TenantEntry {
  const { urlTitle, info } = lang.security.tenantSelect
  return { id: 0, url: '', urlTitle, info, editMode: false }
}
