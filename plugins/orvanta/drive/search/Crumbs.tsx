import { Fragment } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { folderName } from '../list/itemLabels.ts'
import type { Folder } from '../list/toListRequest.ts'

/** The way to the folder on show. A crumb reports the way to itself. */
export function Crumbs({ path, onNavigate }: { path: Folder[]; onNavigate: (path: Folder[]) => void }) {
  return (
    <nav className="ov-crumbs ov-drive-crumbs ov-grow" aria-label={lang.drive.search.pathLbl}>
      {path.map((folder, index) => (
        <Fragment key={folder.id}>
          {index > 0 && <span className="p-icon-caret-right" aria-hidden />}
          {index === path.length - 1 ? (
            <b className="ov-cut" aria-current="location">
              {folderName(folder)}
            </b>
          ) : (
            <button type="button" className="ov-cut" onClick={() => onNavigate(path.slice(0, index + 1))}>
              {folderName(folder)}
            </button>
          )}
        </Fragment>
      ))}
    </nav>
  )
}
