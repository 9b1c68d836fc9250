/*
 * Renders pictures as a list of buttons and marks the one whose id equals `selectedId`, by class
 * and by `aria-pressed`. The choice belongs to the caller, who gets the clicked picture through
 * `onSelect`. Ids serve as keys, so they must differ within one list.
 */
import './badge-images.css'
import clsx from 'clsx'
import type { BadgeImage } from './BadgeImageCatalog.ts'

interface BadgeImageListProps {
  images: readonly (BadgeImage & { name: string })[]
  className?: string
  selectedId?: string
  onSelect: (image: BadgeImage) => void
}

/** Pictures of which one is chosen. The browser fetches each when it comes into sight. */
export function BadgeImageList({ images, className, selectedId, onSelect }: BadgeImageListProps) {
  return (
    <ul className={clsx('badge-images', className)}>
      {images.map((image) => (
        <li key={image.id} className={clsx('badge-image', image.id === selectedId && 'selected')}>
          <button
            type="button"
            title={image.name}
            aria-pressed={image.id === selectedId}
            onClick={() => onSelect(image)}
          >
            <img src={image.url} alt={image.name} loading="lazy" />
          </button>
        </li>
      ))}
    </ul>
  )
}
