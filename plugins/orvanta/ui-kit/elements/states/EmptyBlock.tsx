import type { ReactNode } from 'react'
import { markEnglish } from '#foundation/locale/markEnglish.ts'

export interface EmptyBlockProps {
  className?: string
  iconContainerClassName?: string
  title?: ReactNode
  description?: ReactNode
  children?: ReactNode
}

/** What stands where there is nothing yet: a picture, what is missing, and what to do about it. */
export function EmptyBlock({
  className,
  iconContainerClassName = 'icon-container',
  title,
  description,
  children,
}: EmptyBlockProps) {
  return (
    <div className={className}>
      <div className={iconContainerClassName}>
        <span />
      </div>
      <h2 {...markEnglish(title)}>{title}</h2>
      <p {...markEnglish(description)}>{description}</p>
      {children}
    </div>
  )
}
