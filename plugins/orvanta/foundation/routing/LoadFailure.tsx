import { useEffect } from 'react'
import { lang } from '../locale/lang.ts'
import { reloadWhenBack } from './reloadWhenBack.ts'

/** Stands in for what could not be loaded. A browser asks for a missing piece of code again only on a new page. */
export function LoadFailure({ error }: { error?: unknown }) {
  useEffect(() => reloadWhenBack(error), [error])
  const { title, description, retry } = lang.core?.loadFailure ?? WITHOUT_LANGUAGE
  return (
    <div className="empty-state ov-load-failure" role="alert">
      <span className="p-icon-warning" aria-hidden="true" />
      <h1>{title}</h1>
      <p>{description}</p>
      <button type="button" className="button button-primary" onClick={() => location.reload()}>
        {retry}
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
