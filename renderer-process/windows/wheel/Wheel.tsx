/*
 * Draws the wheel from the state of one `WheelStore`, to which the handlers of hub, sectors and
 * panels lead back. Each new state renders the component again and is also reduced to a view that
 * the `WindowFollower` gets, while the follower reports window moves to the store. The store is
 * started after mounting and ended on unmounting.
 */
import clsx from 'clsx'
import { Suspense, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import type { View } from '#common/shell/wheel/views.ts'
import { Transition } from '../../components/Transition.tsx'
import { WheelNav } from '../../components/WheelNav.tsx'
import type { WheelPanelProps } from '../../panels/panelProps.ts'
import { generateWheelItems } from './generateWheelItems.tsx'
import { handleWheelTouchMove } from './handleWheelTouchMove.ts'
import { PanelFocus, useKeyboard } from './useKeyboard.ts'
import { WheelStore } from './WheelStore.ts'
import { WindowFollower } from './WindowFollower.ts'
import { wheelItems, wheelRecorderItems } from './wheelItems.tsx'
import type { WheelState } from './wheelState.ts'

/** The launcher: a hub that opens into a ring of sectors or holds a panel. Its window follows what it shows. */
export function Wheel() {
  // The initializer functions run for the first render only, so store and follower stay the same
  // while the wheel is mounted; the effects and the subscription rely on that.
  const [wheel] = useState(() => new WheelStore())
  const [follower] = useState(() => new WindowFollower(wheel.handleWindowMove))
  const state = useSyncExternalStore(wheel.subscribe, wheel.getState)
  const { collapsed, windowCollapsed, isLoggedIn, isOnline, sessionState, halfWheel, wheelMoveClass } = state
  const { panel: OpenPanel, panelProps } = state

  useEffect(() => {
    wheel.start()
    return () => wheel.end()
  }, [wheel])
  // A layout effect runs before the browser paints, so the follower hears of a new view as early
  // as possible. `void` discards the result, which React would otherwise take for a cleanup
  // function.
  useLayoutEffect(() => void follower.follow(viewOf(state)), [follower, state])
  useKeyboard(wheel, OpenPanel)

  // Spread after `panelProps`, so these values win over props of the same name. `onSignIn` is
  // undefined once the teacher is signed in.
  const shared: WheelPanelProps = {
    sessionState,
    isOnline,
    isRestoring: state.isRestoring,
    activeCard: wheel.activeCard,
    onSignIn: isLoggedIn ? undefined : wheel.signInForPanel,
  }
  return (
    <div
      onPointerEnter={wheel.refresh}
      className={clsx(
        'window-wrapper wheel',
        windowCollapsed ? 'expanded' : 'collapsed',
        wheelMoveClass,
        'theme-purple',
      )}
    >
      <Transition name="fade">
        {OpenPanel && (
          <Suspense>
            <OpenPanel {...panelProps} {...shared} />
            <PanelFocus panel={OpenPanel} />
          </Suspense>
        )}
      </Transition>
      <div className={clsx('wheel-nav-container', collapsed ? 'collapsed' : 'expanded')}>
        <div className="wheel-nav-container-inner">
          <WheelNav
            isCollapsed={collapsed}
            hasPanel={OpenPanel !== false}
            isLoggedIn={isLoggedIn}
            isOnline={isOnline}
            sessionState={sessionState}
            halfWheel={halfWheel}
            onWheelClick={wheel.handleWheelClick}
            onWheelTouchMove={handleWheelTouchMove}
          >
            {!collapsed && generateWheelItems(halfWheel ? wheelRecorderItems(wheel) : wheelItems(wheel), halfWheel)}
          </WheelNav>
        </div>
      </div>
    </div>
  )
}

/**
 * The order matters: an open panel decides the size even when `collapsed` is true, and `halfWheel`
 * counts only when there is neither a panel nor a collapsed ring.
 */
function viewOf({ panel, collapsed, halfWheel }: WheelState): View {
  if (panel) return { name: 'panel', size: panel.panelSize }
  if (collapsed) return { name: 'hub' }
  return { name: halfWheel ? 'half ring' : 'ring' }
}
