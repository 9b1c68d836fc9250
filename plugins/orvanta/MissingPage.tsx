import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'

/** Stands in for a page that this version of the application does not have: its name, and a way home. */
export function MissingPage({ config }: RouteProps) {
  const { name } = config as { name?: string }
  return (
    <main className="empty-state vertical-center">
      <span className="p-icon-puzzle-piece" aria-hidden="true" />
      <h1>{name ?? lang.core.missingPage}</h1>
      {name && <p>{lang.core.missingPage}</p>}
      <a className="button button-primary" href="#!/">
        {lang.tws.header.home}
      </a>
    </main>
  )
}
