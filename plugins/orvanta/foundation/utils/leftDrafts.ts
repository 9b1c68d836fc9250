import { PageUser } from '../rest/PageUser.ts'
import { generateHouseId } from '../users/houseIds.ts'
import { dropOldWork } from './dropOldWork.ts'
import { ErrorLog } from './ErrorLog.ts'

/** How the keys of all drafts begin. */
export const BEGUN = 'begun/'
/** Their writer may have gone on to another page, which can't ask about what nobody sees there. */
const LEFT_KINDS = ['post', 'comment', 'item-comment']
/** Names those that this tab has left on the device. */
const LEFT = 'left-drafts'
const LONGEST = 30 * 24 * 60 * 60_000

let isBack = false

/**
 * When the tab is closed, what this user has begun in it stays on the device for their next tab. After a sign-out it
 * doesn't, as others may use the device.
 */
export function leaveDrafts(): void {
  takeBack()
  dropOldWork(BEGUN, { longest: LONGEST })
  addEventListener('pagehide', leave)
}

/** What was begun under a key in this tab, or else in one that was closed. */
export function findDraft(key: string): string | null {
  takeBack()
  const own = sessionStorage.getItem(key)
  const left = own === null && Object.keys(localStorage).find((name) => name.startsWith(`${key} `))
  if (!left) return own
  const draft = localStorage.getItem(left)!
  sessionStorage.setItem(key, draft)
  localStorage.removeItem(left)
  return draft
}

/** The keys of what this user has begun in this tab and would lose with it. */
export const listBegun = (): string[] =>
  sessionStorage.getItem(LEFT) ? [] : listKept().filter((key) => isOf(PageUser.id, key))

/** The tab is closed, or somebody else goes on in it. */
export function leave(event?: PageTransitionEvent): void {
  // The page itself may be kept for Back.
  if (event?.persisted || !PageUser.id || sessionStorage.getItem(LEFT)) return
  // Another closed tab may have left something for the same field.
  const tab = generateHouseId()
  // What a full device has no room for, a tab that is only loaded again has still. It takes back the others.
  const keys = listBegun().filter((key) =>
    attempt(() => localStorage.setItem(`${key} ${tab}`, sessionStorage.getItem(key)!)),
  )
  attempt(() => sessionStorage.setItem(LEFT, JSON.stringify({ keys, tab })))
}

function attempt(work: () => void): boolean {
  try {
    work()
    return true
  } catch (error) {
    ErrorLog.warn('leftDrafts -> leave', error)
    return false
  }
}

function takeBack(): void {
  if (isBack) return
  // A window that a page opens begins with a copy of all that its tab keeps, and would leave what is posted there.
  if (!sessionStorage.getItem(LEFT) && globalThis.opener) for (const key of listKept()) sessionStorage.removeItem(key)
  stay()
}

/**
 * The tab was only loaded again, or nobody else goes on in it after all. What another one has gone on with meanwhile is no
 * longer its own, and what somebody else has begun, who was signed in before, waits for their next tab.
 */
export function stay(): void {
  isBack = true
  const { keys = [], tab }: { keys?: string[]; tab?: string } = JSON.parse(sessionStorage.getItem(LEFT) ?? '{}')
  sessionStorage.removeItem(LEFT)
  for (const key of keys) {
    const isOwn = isOf(PageUser.id, key)
    if (!isOwn || localStorage.getItem(`${key} ${tab}`) === null) sessionStorage.removeItem(key)
    if (isOwn) localStorage.removeItem(`${key} ${tab}`)
  }
}

const isOf = (userId: string | undefined, key: string) => key.split('/')[2]!.startsWith(`${userId} `)

function listKept(): string[] {
  return Object.keys(sessionStorage).filter((key) => LEFT_KINDS.some((kind) => key.startsWith(`${BEGUN}${kind}/`)))
}
