/*
 * Names the panels and keeps the code of all but Info out of the first load. `later` notes each
 * loader in `loads` and returns a component with its size attached, so that the size can be read
 * before the code is there. `loadPanels` runs the noted loaders ahead of time; a panel that is
 * rendered sooner fetches its own code.
 */
import { type ComponentType, lazy } from 'react'
import type { PanelSize } from '../components/panel/Panel.tsx'
import { InfoPanel } from './info/InfoPanel.tsx'
import type {
  AppsPanelProps,
  ClassPanelProps,
  ClassSessionPanelProps,
  LoginPanelProps,
  MenuListPanelProps,
  PanelClass,
  PollPanelProps,
  ScreenshotPanelProps,
  SendPanelProps,
} from './panelProps.ts'

/**
 * Must stand above `panels`: `later` fills it while that object is built.
 */
const loads: Array<() => Promise<unknown>> = []

/** The panels that the wheel opens. */
export const panels = {
  Info: InfoPanel,
  MenuList: later<MenuListPanelProps>('large', async () => (await import('./menu/MenuListPanel.tsx')).MenuListPanel),
  Login: later<LoginPanelProps>('large', async () => (await import('./login/LoginPanel.tsx')).LoginPanel),
  Apps: later<AppsPanelProps>('large', async () => (await import('./apps/AppsPanel.tsx')).AppsPanel),
  Screenshot: later<ScreenshotPanelProps>(
    'large',
    async () => (await import('./screenshot/ScreenshotPanel.tsx')).ScreenshotPanel,
  ),
  Class: later<ClassPanelProps>('large', async () => (await import('./class/ClassPanel.tsx')).ClassPanel),
  ClassSession: later<ClassSessionPanelProps>(
    'medium',
    async () => (await import('./class/ClassSessionPanel.tsx')).ClassSessionPanel,
  ),
  Send: later<SendPanelProps>('large', async () => (await import('./send/SendPanel.tsx')).SendPanel),
  Poll: later<PollPanelProps>('large', async () => (await import('./poll/PollPanel.tsx')).PollPanel),
}

/** Fetches the code of all panels. */
export function loadPanels(): Promise<unknown> {
  // Rejects at the first load that fails, though the others go on.
  return Promise.all(loads.map((load) => load()))
}

/** A panel whose code comes when the wheel itself stands on the screen. */
function later<Props extends object>(
  panelSize: PanelSize,
  load: () => Promise<ComponentType<Props>>,
): PanelClass<Props> {
  loads.push(load)
  // `lazy` wants a module with a default export, so the named component is wrapped in one.
  const Loaded = lazy(async () => ({ default: await load() }))
  return Object.assign((props: Props) => <Loaded {...props} />, { panelSize })
}
