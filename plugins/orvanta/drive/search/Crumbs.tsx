import { Fragment } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { folderName } from '../list/itemLabels.ts'
import type { Folder } from '../list/toListRequest.ts'

/** Of a longer path only the top and the last folders are named: else no name would have room. */
const MOST_SHOWN = 6

/** The way to the folder on show. A crumb reports the way to itself. */
export function Crumbs({ path, onNavigate }: { path: Folder[]; onNavigate: (path: Folder[]) => void }) {
  const cutAt = path.length > MOST_SHOWN ? path.length - MOST_SHOWN + 1 : 0
  return (
    <nav className="ov-crumbs ov-drive-crumbs ov-grow" aria-label={lang.drive.search.pathLbl}>
      {path.map((folder, index) => {
        if (index > 0 && index < cutAt) return null
        const name = folderName(folder)
        const isCut = index > 0 && index === cutAt
        return (
          <Fragment key={folder.id}>
            {index > 0 && <span className="p-icon-caret-right" aria-hidden />}
            {index === path.length - 1 ? (
              <b className="ov-cut" aria-current="location">
                {name}
              </b>
            ) : (
              <button
                type="button"
                className="ov-cut"
                title={isCut ? name : undefined}
                aria-label={isCut ? name : undefined}
                onClick={() => onNavigate(path.slice(0, index + 1))}
              >
                {isCut ? '…' : name}
              </button>
            )}
          </Fragment>
        )
      })}
    </nav>
  )
}
