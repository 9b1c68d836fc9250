import type { ComponentType } from 'react'

/** Parts of the header that other areas bring, each in a piece of code of its own. The header goes without what is missing. */
export interface HeaderParts {
  /** The signed-in user's menu. */
  userCenter?: LoadPart<{ onBadgeSelect?: () => void }>
  /** Opens the window in which badges are given. */
  badgeButton?: () => Promise<{ default: ComponentType & { toggleBadge(): void } }>
  /** Starts and joins class sessions. */
  sessionButton?: LoadPart<object>
}

type LoadPart<Props> = () => Promise<{ default: ComponentType<Props> }>

export const headerParts: HeaderParts = {}
