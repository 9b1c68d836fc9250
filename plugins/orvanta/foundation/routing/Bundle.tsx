import { type ComponentType, type ReactNode, useLayoutEffect, useState } from 'react'
import { lang } from '../locale/lang.ts'
import { showError } from '../notices/showNotice.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { LoadFailure } from './LoadFailure.tsx'
import { Preloader } from './Preloader.tsx'

export interface BundleProps<Loaded = unknown> {
  /** Asked again whenever it is another function. */
  load: () => Promise<Loaded>
  /** Picks the component out of what was loaded; else it is the default export, or what was loaded itself. */
  onLoad?: (loaded: Loaded) => unknown
  props?: object
  /** Shows the loading screen meanwhile. */
  preloader?: boolean
  /** The page goes on without it when it can't be loaded. */
  optional?: boolean
  /** For what opens above the page, where a failure has no room: a notice tells it, and this closes what doesn't come. */
  onFailure?: () => void
  children?: ReactNode
}

/** What has come once is there at once when it is shown again. */
const known = new WeakMap<object, ComponentType<object>>()

/** A page may draw thousands in one go, such as an assessment's questions, and to look for a piece takes two milliseconds. */
const coming = new WeakMap<object, Promise<unknown>>()

function loadOnce<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  const begun = coming.get(load) as Promise<Loaded> | undefined
  if (begun) return begun
  const loading = load()
  coming.set(load, loading)
  const forget = () => void coming.delete(load)
  loading.then(forget, forget)
  return loading
}

/** Has the component there by the time it is shown. A failure is told then. */
export function prefetch(load: () => Promise<unknown>): Promise<unknown> {
  return load().then(
    (loaded) => known.set(load, toComponent(loaded)),
    () => undefined,
  )
}

/** The same for what only a later step needs: whatever is asked for until then goes first. */
export function fetchAhead(load: () => Promise<unknown>): void {
  const { dataset } = document.documentElement
  // The build's links to the pieces go by it. They are all made before `load` returns.
  dataset.ahead = 'true'
  try {
    prefetch(load)
  } finally {
    delete dataset.ahead
  }
}

/** A component that comes in a piece of code of its own. */
export function Bundle<Loaded>({ load, onLoad, props, preloader, optional, onFailure, children }: BundleProps<Loaded>) {
  const [Mod, setMod] = useState(() => (onLoad ? undefined : known.get(load)))
  const [failure, setFailure] = useState<{ error: unknown }>()

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new handler alone doesn't load again
  useLayoutEffect(() => {
    let isCurrent = true
    setFailure(undefined)
    loadOnce(load)
      .then((loaded) => {
        const Component = toComponent(onLoad ? onLoad(loaded) : loaded)
        if (!onLoad) known.set(load, Component)
        if (isCurrent) setMod(() => Component)
      })
      .catch((error: unknown) => {
        ErrorLog.error('Bundle -> load', error)
        if (!isCurrent) return
        if (!onFailure) return setFailure({ error })
        const { description, retry } = lang.core.loadFailure
        // A browser asks for it again only on a new page.
        showError(description, 0, { text: retry, onClick: () => location.reload() })
        onFailure()
      })
    return () => {
      isCurrent = false
    }
  }, [load])

  if (failure) return optional ? null : <LoadFailure {...failure} />
  if (Mod) return <Mod {...props}>{children}</Mod>
  return preloader ? <Preloader /> : null
}

function toComponent(loaded: unknown): ComponentType<object> {
  const hasDefault = typeof loaded === 'object' && loaded !== null && 'default' in loaded
  return (hasDefault ? loaded.default : loaded) as ComponentType<object>
}

/** @public */
export default Bundle
