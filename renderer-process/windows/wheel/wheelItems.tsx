/*
 * Turns the wheel's state into the records from which its two rings are drawn: one for everyday
 * work, one for the recorder. Both functions read the state when they are called, so a dimmed
 * icon, a count or a title holds for that moment, and a change shows only after another call. The
 * handlers lead back into the store or its recorder, and hand panels the props and callbacks they
 * need. Nothing is kept here between calls.
 */
import clsx from 'clsx'
import { i18n } from '#common/shell/i18n.ts'
import { Timer } from '../../components/capturers/Timer.tsx'
import type { SessionPanelProps } from '../../panels/panelProps.ts'
import { panels } from '../../panels/registry.tsx'
import type { WheelItemRecord } from './generateWheelItems.tsx'
import { isWebAppOpen, type WheelStore } from './WheelStore.ts'
import type { WhiteboardMode } from './wheelState.ts'

/** The main ring, clockwise from nine o'clock. */
export function wheelItems(wheel: WheelStore): WheelItemRecord[] {
  const { isLoggedIn, isOnline, sessionState, recording, whiteboardLoaded } = wheel.state
  const titles = i18n.components.wheel.items
  // Offline counts the same as signed out. It also decides the count on Class: with a session
  // token and three connected students it is 3, with a token but no student list 0, and without a
  // token false.
  const isAtSchool = isLoggedIn && isOnline
  // Class, Send and Poll also go dim while the web application is open; the last button goes by
  // isAtSchool alone. Dimming only adds a class to the icon: the handlers stay in place, so what a
  // press then does is up to the store.
  const isDim = !isAtSchool || isWebAppOpen()
  const icon = (name: string, dim = false) => clsx(name, { dim })
  // Send and Poll share these callbacks, so a session started from either panel leads to the class
  // panel.
  const session: SessionPanelProps = {
    onRequestActiveCard: wheel.handleRequestActiveCard,
    onClassSessionStart: wheel.showClassPanel,
    onClassSessionStarted: wheel.showClassPanel,
  }
  const whiteboard = (mode: WhiteboardMode, title: string, iconCls: string): WheelItemRecord => ({
    name: mode,
    title,
    icon: icon(iconCls, !whiteboardLoaded),
    loading: !whiteboardLoaded,
    handler: () => {
      // The check uses the value read when the records were built. A press on a record built
      // before the whiteboard had loaded does nothing.
      if (whiteboardLoaded) wheel.openWhiteBoard(mode)
    },
  })
  return [
    {
      name: 'Apps',
      title: titles.apps,
      icon: 'p-icon-folder-open',
      handler: () => wheel.openPanel(panels.Apps, { onEntityOpen: wheel.handleEntityOpen }),
    },
    whiteboard('Pen', titles.pen, 'p-icon-tool-annotate-image'),
    whiteboard('Whiteboard', titles.whiteboard, 'p-icon-whiteboard'),
    {
      name: 'Screenshot',
      title: titles.screenshot,
      icon: 'p-icon-screen-capture',
      handler: () => wheel.openPanel(panels.Screenshot, { recording }),
    },
    { name: 'Menu List', title: titles.menuList, icon: 'p-icon-gear', handler: () => wheel.showMenuListPanel() },
    {
      name: 'Class',
      title: titles.class,
      icon: icon('p-icon-user-group', isDim),
      count: isAtSchool && Boolean(sessionState?.sessionToken) && (sessionState?.connectedStudents?.length ?? 0),
      handler: () => wheel.showClassPanel(),
    },
    {
      name: 'Send',
      title: titles.send,
      icon: icon('p-icon-send-to-device', isDim),
      handler: () => wheel.openPanel(panels.Send, { ...session, onUnsupportedCard: wheel.handleUnsupportedCard }),
    },
    {
      name: 'Poll',
      title: titles.poll,
      icon: icon('p-icon-poll', isDim),
      handler: () =>
        wheel.openPanel(panels.Poll, {
          ...session,
          onUnsupportedCard: wheel.handleUnsupportedCard,
          onPollStarted: wheel.handlePollStarted,
        }),
    },
    {
      name: 'Orvanta',
      title: titles.orvanta,
      icon: icon('p-icon-logo-orvanta-stacked', !isAtSchool),
      handler: wheel.handleOrvantaClick,
    },
  ]
}

/** Half a ring: the sectors without a name leave the other half free. */
export function wheelRecorderItems(wheel: WheelStore): WheelItemRecord[] {
  const { recording, recorderPaused } = wheel.state
  const titles = i18n.components.wheel.recorder
  // A paused recording still has recording set. With both flags true this is false, so the timer
  // gets isRunning false and the button offers to record again instead of to pause.
  const isRunning = recording && !recorderPaused
  return [
    { name: 'Stop', title: titles.stop, icon: 'p-icon-stop', handler: wheel.recorder.handleStopRecordingDidClick },
    { name: 'Timer', icon: 'p-icon-video-camera', content: <Timer isRunning={isRunning} />, wrapperCls: 'mod-disable' },
    {
      name: 'Record',
      title: isRunning ? titles.pause : titles.record,
      icon: isRunning ? 'p-icon-pause' : 'p-icon-circle',
      handler: wheel.recorder.handleRecordingDidClick,
    },
    { name: '' },
    { name: '' },
    { name: '' },
  ]
}
