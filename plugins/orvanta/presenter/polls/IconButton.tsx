/*
 * Draws a button that shows just an icon, with its label as both tooltip and accessible name.
 */
import clsx from 'clsx'
import type { ButtonHTMLAttributes } from 'react'

interface IconButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** Its icon's class, and any others. */
  look: string
  label: string
}

export function IconButton({ look, label, ...button }: IconButtonProps) {
  const className = clsx('button mod-icon', !look.includes('button-secondary') && 'button-tertiary', look)
  // The caller's attributes come last, so a title of its own replaces the label as tooltip.
  return <button type="button" className={className} title={label} aria-label={label} {...button} />
}
