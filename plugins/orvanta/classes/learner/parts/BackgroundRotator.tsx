import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { cssUrl } from '#foundation/utils/cssUrl.ts'

const INTERVAL = 10_000
const NAMES = ['landscape', 'pine', 'landscape-2', 'mountain-world', 'crete', 'pyrenees', 'garda']
const IMAGES = NAMES.map((name) => `images/backgrounds/${name}.jpg`)

interface BackgroundRotatorProps {
  images?: readonly string[]
  /** The picture to begin with. */
  activeItemIndex?: number
}

/** Pictures that take turns behind whatever stands in the same place. */
export function BackgroundRotator({ images = IMAGES, activeItemIndex = 0 }: BackgroundRotatorProps) {
  const [turn, setTurn] = useState(activeItemIndex)
  useEffect(() => {
    const timer = setInterval(() => setTurn((earlier) => earlier + 1), INTERVAL)
    return () => clearInterval(timer)
  }, [])
  return (
    <div className="ov-background-rotator" aria-hidden="true">
      {images.map((path, index) => (
        <div
          key={path}
          className={clsx('ov-background-rotator__item', index === turn % images.length && 'active')}
          // A whole class joins at once, so each picture is fetched only just before its turn.
          style={index <= turn + 1 ? { backgroundImage: cssUrl(path) } : undefined}
        />
      ))}
    </div>
  )
}
