import { type ReactNode, useLayoutEffect, useState } from 'react'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { LoadFailure } from '../routing/LoadFailure.tsx'
import { Preloader } from '../routing/Preloader.tsx'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { decodeUrlRedirect } from './decodeUrlRedirect.ts'
import { handleDesktopOAuthCallback } from './handleDesktopOAuthCallback.ts'

export interface AppLoaderProps {
  localeLoader: () => Promise<unknown>
  userLoader: () => Promise<unknown>
  appLoader: () => Promise<unknown>
  /** The application's pages, once everything is loaded. */
  render: () => ReactNode
}

type Stage = 'starting' | 'localized' | 'ready' | 'failed'

/** The root of the application: loads what every page needs, one thing after another, and then shows the pages. */
export function AppLoader({ render, ...loaders }: AppLoaderProps) {
  const [stage, setStage] = useState<Stage>('starting')

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page boots once
  useLayoutEffect(() => {
    // The address of a handed-over sign-in stays as it is.
    if (!handleDesktopOAuthCallback() && decodeUrlRedirect()) return
    boot(loaders, setStage).catch((error: unknown) => {
      ErrorLog.error('AppLoader -> boot', error)
      setStage('failed')
    })
  }, [])

  if (stage === 'failed') return <LoadFailure />
  return stage === 'ready' ? render() : <Preloader />
}

async function boot(
  { localeLoader, userLoader, appLoader }: Omit<AppLoaderProps, 'render'>,
  setStage: (stage: Stage) => void,
): Promise<void> {
  await localeLoader()
  setStage('localized')
  // Whoever goes back in the shell must not meet the sign-in's address again.
  if (DesktopBridge.isDesktopApp()) history.replaceState({}, '', location.hash)
  await userLoader()
  await appLoader()
  setStage('ready')
}
