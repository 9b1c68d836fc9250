/*
 * Draws the hub with its button and sign-in light, and the ring of sectors inside a Transition,
 * which keeps the ring in place while it leaves. Whether the ring or a panel is open is the
 * caller's state: a press only calls onWheelClick, and new props must follow. Arrow keys are
 * handled on the ring, which moves the focus among the sectors it finds in the DOM.
 */
import clsx from 'clsx'
import type { KeyboardEvent, ReactNode, TouchEvent } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { SessionState } from '#common/shell/messages.ts'
import { Transition } from './Transition.tsx'

export interface WheelNavProps {
  isCollapsed?: boolean
  /** A panel is open above the hub, which closes it. */
  hasPanel?: boolean
  isLoggedIn?: boolean
  isOnline?: boolean
  sessionState?: SessionState | null
  halfWheel?: boolean
  onWheelClick?: () => void
  onWheelTouchMove?: (event: TouchEvent) => void
  /** The ring's sectors. */
  children?: ReactNode
  wrapperCls?: string
}

/** The hub, and around it the ring while the wheel is open. */
export function WheelNav({
  isCollapsed = true,
  hasPanel = false,
  isLoggedIn = false,
  isOnline = true,
  sessionState,
  halfWheel = false,
  onWheelClick,
  onWheelTouchMove,
  children,
  wrapperCls,
}: WheelNavProps) {
  const ring = (
    // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of things to do is a menu
    <ul role="menu" className="wheel-menu wheel-menu-8" onKeyDown={goAround}>
      {children}
    </ul>
  )
  const texts = i18n.components.wheel
  // The button treats a panel like an open ring, the nav's class doesn't: with only a panel open,
  // the nav stays "collapsed" while its button shows the cross.
  const isOpen = !isCollapsed || hasPanel
  const light = signInLight({ isLoggedIn, isOnline, sessionState })
  return (
    <nav className={clsx('wheel-nav', isCollapsed ? 'collapsed' : 'expanded', wrapperCls)}>
      <div className="wheel-button-ctnr">
        <div className="dragger drag" onTouchMove={onWheelTouchMove}>
          <div className="wheel-button-inner middle">
            <div className="wheel-button-inner inner main">
              <button
                type="button"
                className={clsx('lines-button x no-drag', { close: isOpen })}
                aria-label={isOpen ? texts.close : texts.open}
                aria-expanded={isOpen}
                onClick={onWheelClick}
              >
                <span className={clsx('lines', isOpen ? 'p-icon-close' : 'p-icon-navicon')} />
              </button>
            </div>
          </div>
          <div className="wheel-button-highlight" />
        </div>
        <div role="img" aria-label={texts.light[light]} className={clsx('login-status', light)} />
        <div className="wheel-center" />
      </div>
      <Transition name="wheel">
        {!isCollapsed &&
          (halfWheel ? (
            <div className="half-cut" style={{ transform: 'rotate(180deg) translate(0, -125px)' }}>
              {ring}
            </div>
          ) : (
            ring
          ))}
      </Transition>
    </nav>
  )
}

const steps: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** The arrows lead from sector to sector. */
function goAround(event: KeyboardEvent<HTMLElement>): void {
  const step = steps[event.key]
  // Other keys give undefined and keep their usual effect.
  if (!step) return
  // Else the arrows could scroll the page as well.
  event.preventDefault()
  // Read afresh at each press, since the children may have changed; hidden sectors are passed over
  // because they can't take the focus.
  const sectors = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=menuitem]')].filter((sector) =>
    sector.checkVisibility(),
  )
  const place = sectors.indexOf(document.activeElement as HTMLElement)
  // The ends meet: with 8 sectors, 7 + 1 gives 0, and 0 - 1 gives -1, which at() takes as the last
  // one.
  sectors.at((place + step) % sectors.length)?.focus()
}

/**
 * The order of the checks is the order of importance. Each name returned is both a class and a key
 * of texts.light, so a new one needs a text there.
 */
function signInLight({ isLoggedIn, isOnline, sessionState }: WheelNavProps) {
  if (!isLoggedIn) return 'offline'
  // The session's page notices first that the school is gone.
  if (!isOnline || sessionState?.isReconnecting) return 'no-wifi'
  return sessionState?.sessionCode ? 'online' : 'no-students'
}
