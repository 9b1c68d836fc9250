import type { ReactNode } from 'react'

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
      <h2>{title}</h2>
      <p>{description}</p>
      {children}
    </div>
  )
}
