import { useEffect, useState } from 'react'
import { lang } from '../locale/lang.ts'
import { isOutdated, loadNewVersion } from './newVersion.ts'
import { reloadWhenBack } from './reloadWhenBack.ts'
import { wasLostOnItsWay } from './untilLoaded.ts'

/** Stands in for what could not be loaded. A browser asks for a missing piece of code again only on a new page. */
export function LoadFailure({ error }: { error?: unknown }) {
  const [isGone, setGone] = useState(false)
  useEffect(() => reloadWhenBack(error), [error])
  useEffect(() => {
    if (wasLostOnItsWay(error)) void isOutdated().then(setGone)
  }, [error])
  const { title, description, retry } = lang.core?.loadFailure ?? WITHOUT_LANGUAGE
  const { newVersion } = lang.core ?? {}
  return (
    <div className="empty-state ov-load-failure" role="alert">
      <span className="p-icon-warning" aria-hidden="true" />
      <h1>{isGone && newVersion ? newVersion.title : title}</h1>
      {!isGone && <p>{description}</p>}
      <button
        type="button"
        className="button button-primary"
        onClick={isGone ? loadNewVersion : () => location.reload()}
      >
        {isGone && newVersion ? newVersion.load : retry}
      </button>
    </div>
  )
}

/** The texts themselves may be what is missing. */
const WITHOUT_LANGUAGE = {
  title: 'Orvanta could not be loaded',
  description: 'Check your connection, then try again.',
  retry: 'Try again',
}
