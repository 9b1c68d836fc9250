/*
 * Draws saved captures as a list of buttons, or an empty state when there are none. A PNG becomes
 * a background image, from the data in its entry or else from its file; a WebM is a muted video
 * that loads only its metadata until more is needed. A press hands the entry's index to the
 * caller, who must look it up in the same filmstrip.
 */
import clsx from 'clsx'
import { fileAddress } from '#common/shell/fileAddress.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { EmptyState, type EmptyStateProps } from './EmptyState.tsx'

export interface ThumbnailListProps {
  /**
   * Paths serve as React keys, so no two entries may share one.
   */
  filmstrip?: FilmstripEntry[] | null
  /** The first entries only. */
  max?: number
  /** Tiles, else rows. */
  grid?: boolean
  wrapperCls?: string
  emptyStateProps?: EmptyStateProps
  /**
   * The shown part begins at 0, so the index fits the whole filmstrip too, whatever `max` is.
   */
  onClick?: (index: number) => unknown
}

/** Saved captures with their pictures. */
export function ThumbnailList({
  filmstrip,
  max,
  grid = true,
  wrapperCls = '',
  emptyStateProps = { icon: '', headingText: '' },
  onClick,
}: ThumbnailListProps) {
  // Catches null, undefined and an empty list, but not a `max` of 0, which gives a list without
  // rows.
  if (!filmstrip?.length) return <EmptyState {...emptyStateProps} />
  return (
    <ul className={clsx('thumbnail-list', grid ? 'mod-grid' : 'mod-list', wrapperCls)}>
      {filmstrip.slice(0, max).map((entry, index) => (
        <li key={entry.path} className={entry.type}>
          <button type="button" title={entry.filename} onClick={() => onClick?.(index)}>
            <span
              className="thumbnail-list__picture"
              style={entry.type === 'png' ? { backgroundImage: cssUrl(pictureAddress(entry)) } : undefined}
            >
              {entry.type === 'webm' && (
                <>
                  <video src={fileAddress(entry.path)} preload="metadata" muted />
                  <span className="p-icon-play" aria-hidden="true" />
                </>
              )}
            </span>
            <span className="thumbnail-list__texts">
              <span className="thumbnail-list__title">{entry.filename}</span>
              <span className="thumbnail-list__meta">
                {[entry.type, entry.time, entry.date, entry.recovered].map(
                  (text) => text && <span key={text}>{text}</span>,
                )}
              </span>
            </span>
            {!grid && <span className="p-icon-angle-right" aria-hidden="true" />}
          </button>
        </li>
      ))}
    </ul>
  )
}

/** Long lists carry only their newest pictures; the others are read from their files. */
export function pictureAddress({ data, path }: FilmstripEntry): string {
  // Empty data counts as none, so the file is read then too.
  return data ? `data:image/png;base64,${data}` : fileAddress(path)
}
