import type { ReactNode } from 'react'
import type { Card, SessionState } from '#common/shell/messages.ts'
import type { Preferences } from '#main-process/services/preferences.ts'
import type { PanelSize } from '../components/panel/Panel.tsx'

/** A panel that the wheel can open. It passes its size to its `Panel`; the wheel makes its window as high as that. */
export type PanelClass<Props extends object = object> = ((props: Props) => ReactNode) & { panelSize: PanelSize }

/** What every open panel gets from the wheel, besides its own properties. */
export interface WheelPanelProps {
  sessionState?: SessionState | null
  isOnline?: boolean
  /** The wheel finds out whether a class session goes on. */
  isRestoring?: boolean
  /** Of the builder or whiteboard when one of them is on top. */
  activeCard?: Card | false
  /** Leads to the sign-in and back to the panel, which then shows the teacher's own. Not for whoever is signed in. */
  onSignIn?: () => unknown
}

/** Why the teacher is asked to sign in: the panel that was wanted. */
export const LOGIN_EMPTY_STATE = { SEND: 'send', CLASSES: 'classes', POLL: 'poll' } as const
export type LoginEmptyState = (typeof LOGIN_EMPTY_STATE)[keyof typeof LOGIN_EMPTY_STATE]

export interface LoginPanelProps extends WheelPanelProps {
  emptyState?: LoginEmptyState | false
  selectedTenant?: string
  onLoginSuccess?: () => unknown
  onEmptyStateLoginClick?: () => unknown
  onCloseRequest?: () => unknown
}

export interface MenuListPanelProps extends WheelPanelProps {
  onLoginClick?: () => unknown
  onLogoutComplete?: () => unknown
  onPreferencesChange?: (key: keyof Preferences, value: unknown, preferences: Preferences) => unknown
}

export interface AppsPanelProps extends WheelPanelProps {
  onEntityOpen?: () => unknown
}

export interface ScreenshotPanelProps extends WheelPanelProps {
  recording?: boolean
}

/** What the panels that work with a class session share. */
export interface SessionPanelProps extends WheelPanelProps {
  onRequestActiveCard?: () => Promise<ActiveCard>
  onClassSessionStart?: () => unknown
  onClassSessionStarted?: (classId?: string | null) => unknown
}

export interface SendPanelProps extends SessionPanelProps {
  /** The current card holds what can't leave this computer. */
  onUnsupportedCard?: () => unknown
}

export interface PollPanelProps extends SendPanelProps {
  onPollStarted?: () => unknown
}

export type ClassPanelProps = Pick<SessionPanelProps, 'onClassSessionStarted' | keyof WheelPanelProps>

export interface ClassSessionPanelProps extends WheelPanelProps {
  classId?: string
  onClassSessionPause?: () => unknown
  onClassSessionResume?: () => unknown
  onClassSessionStop?: () => Promise<unknown>
  onBackClick?: () => unknown
}

export interface ActiveCard {
  card: Card
  index: number
}
