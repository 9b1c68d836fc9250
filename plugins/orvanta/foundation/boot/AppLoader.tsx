import { type ReactNode, useLayoutEffect, useState } from 'react'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { LoadFailure } from '../routing/LoadFailure.tsx'
import { Preloader } from '../routing/Preloader.tsx'
import { afterPaint } from '../utils/afterPaint.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { decodeUrlRedirect } from './decodeUrlRedirect.ts'
import { noteFirstPage } from './firstPage.ts'
import { handleDesktopOAuthCallback } from './handleDesktopOAuthCallback.ts'

export interface AppLoaderProps {
  localeLoader: () => Promise<unknown>
  userLoader: () => Promise<unknown>
  appLoader: () => Promise<unknown>
  /** The application's pages, once everything is loaded. */
  render: () => ReactNode
}

/** Each icon is a drawing that the browser has to read, so the first frame of the pages is there sooner without them. */
const WITHOUT_ICONS = 'data-without-icons'

type Stage = 'starting' | 'localized' | 'ready'

/** The root of the application: loads what every page needs, one thing after another, and then shows the pages. */
export function AppLoader({ localeLoader, userLoader, appLoader, render }: AppLoaderProps) {
  const [stage, setStage] = useState<Stage>('starting')
  const [failure, setFailure] = useState<{ error: unknown }>()
  // Already before the loading screen is made, which takes as long as the school's first answers.
  const [locale] = useState(() => (isGoingOn() ? localeLoader() : undefined))

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page boots once
  useLayoutEffect(() => {
    if (!locale) return
    boot({ locale, userLoader, appLoader }, setStage).catch((error: unknown) => {
      ErrorLog.error('AppLoader -> boot', error)
      setFailure({ error })
    })
  }, [])

  useLayoutEffect(() => {
    if (stage !== 'ready') return
    void afterPaint().then(() => {
      document.documentElement.removeAttribute(WITHOUT_ICONS)
      noteFirstPage()
    })
  }, [stage])

  if (failure) return <LoadFailure {...failure} />
  return stage === 'ready' ? render() : <Preloader />
}

/** Whether the page stays, or is about to load once more on its plain address. */
function isGoingOn(): boolean {
  // The address of a handed-over sign-in stays as it is.
  return handleDesktopOAuthCallback() || !decodeUrlRedirect()
}

interface Boot extends Pick<AppLoaderProps, 'userLoader' | 'appLoader'> {
  locale: Promise<unknown>
}

async function boot({ locale, userLoader, appLoader }: Boot, setStage: (stage: Stage) => void): Promise<void> {
  await locale
  setStage('localized')
  if (DesktopBridge.isDesktopApp()) forgetLastPage()
  await userLoader()
  await appLoader()
  // What the school has drawn shows them already.
  if (!document.querySelector('.ov-drawn')) document.documentElement.setAttribute(WITHOUT_ICONS, '')
  setStage('ready')
}

/** A window of the shell starts without what the page before has noted in the history. Only the router's place stays. */
function forgetLastPage(): void {
  history.replaceState({ routePlace: history.state?.routePlace }, '', location.hash)
}
