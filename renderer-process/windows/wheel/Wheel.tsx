import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { WheelNav } from '../../components/WheelNav.tsx'
import type { Messages, SessionState } from '../../constants/messages.ts'
import { host } from '../../host.ts'
import { i18n } from '../../services/i18n.ts'
import { generateWheelItems, type WheelItemRecord } from './generateWheelItems.tsx'
import { hubShape, ringShape } from './shapes.ts'
import { COLLAPSED_SIZE, EXPANDED_SIZE } from './sizes.ts'

const titles = i18n.components.wheel.items

const wheelItems: WheelItemRecord[] = [
  { name: 'Apps', title: titles.apps, icon: 'p-icon-folder-open' },
  { name: 'Pen', title: titles.pen, icon: 'p-icon-tool-annotate-image' },
  { name: 'Whiteboard', title: titles.whiteboard, icon: 'p-icon-whiteboard' },
  { name: 'Screenshot', title: titles.screenshot, icon: 'p-icon-screen-capture' },
  { name: 'Menu List', title: titles.menuList, icon: 'p-icon-gear' },
  { name: 'Class', title: titles.class, icon: 'p-icon-user-group' },
  { name: 'Send', title: titles.send, icon: 'p-icon-send-to-device' },
  { name: 'Poll', title: titles.poll, icon: 'p-icon-poll' },
  { name: 'Orvanta', title: titles.orvanta, icon: 'p-icon-logo-orvanta-stacked' },
]

/** The launcher: a hub that opens into a ring of sectors. Its window grows and shrinks with it. */
export function Wheel() {
  const [collapsed, setCollapsed] = useState(true)
  const isOnline = useNetworkState()
  const sessionState = useSessionState()

  const handleWheelClick = async () => {
    await resizeWheelWindow(!collapsed)
    setCollapsed(!collapsed)
  }

  const view = collapsed ? 'collapsed' : 'expanded'
  return (
    <div className={clsx('window-wrapper wheel theme-purple', view)}>
      <div className={clsx('wheel-nav-container', view)}>
        <div className="wheel-nav-container-inner">
          <WheelNav
            isCollapsed={collapsed}
            isOnline={isOnline}
            sessionState={sessionState}
            onWheelClick={handleWheelClick}
          >
            {generateWheelItems(wheelItems)}
          </WheelNav>
        </div>
      </div>
    </div>
  )
}

/** Gives the window the size of the hub or of the ring about the same centre. */
async function resizeWheelWindow(collapsed: boolean): Promise<void> {
  const wheel = host.windows.get(host.windowId)
  if (!wheel) return
  const size = collapsed ? COLLAPSED_SIZE : EXPANDED_SIZE
  const { y } = wheel.getBounds()
  // Until the size has changed, both shapes together keep the hub whole.
  wheel.setShape([...hubShape, ...ringShape])
  host.send('wheel-setbound', [size, size], { y: y + (collapsed ? 1 : -1) * ((EXPANDED_SIZE - COLLAPSED_SIZE) / 2) })
  await nextMessage('wheel-setbound-done')
  wheel.setShape(collapsed ? hubShape : ringShape)
}

function nextMessage(name: keyof Messages): Promise<void> {
  return new Promise((resolve) => {
    const listener = () => {
      host.off(name, listener)
      resolve()
    }
    host.on(name, listener)
  })
}

function useNetworkState(): boolean {
  const [isOnline, setIsOnline] = useState(navigator.onLine)
  useEffect(() => {
    const update = () => setIsOnline(navigator.onLine)
    addEventListener('online', update)
    addEventListener('offline', update)
    return () => {
      removeEventListener('online', update)
      removeEventListener('offline', update)
    }
  }, [])
  return isOnline
}

function useSessionState(): SessionState | null {
  const [state, setState] = useState<SessionState | null>(null)
  useEffect(() => {
    host.windows.events.on('session-state', setState)
    return () => host.windows.events.off('session-state', setState)
  }, [])
  return state
}
