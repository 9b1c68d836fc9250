import './MediaPlaceholder.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'

interface MediaPlaceholderProps {
  icon: string
  label?: string
  /** The label is all that there is to read, and a class reads it from its seats. */
  isLink?: boolean
  /** What can be done about it. */
  children?: ReactNode
}

/** Stands for content that isn't live here, at its size. */
export function MediaPlaceholder({ icon, label, isLink, children }: MediaPlaceholderProps) {
  return (
    <div className={clsx('media-placeholder-container', isLink && 'mod-link')}>
      <div className="media-placeholder-container-inner">
        <span className={clsx('media-placeholder-icon', icon)} aria-hidden="true" />
        {label && <span className="media-placeholder-label">{label}</span>}
        {children}
      </div>
    </div>
  )
}

export function MissingContent({ children }: { children?: ReactNode }) {
  return (
    <MediaPlaceholder icon="p-icon-no-image-icon" label={lang.card.stage.missing}>
      {children}
    </MediaPlaceholder>
  )
}
