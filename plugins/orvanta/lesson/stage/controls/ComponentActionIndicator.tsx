/*
 * Turns a component's actions and restrictions into a row of small icons with tooltips. Every
 * possible icon is listed with its condition, and those whose condition fails are filtered out.
 * With none left, nothing is drawn.
 */
import './controls.css'
import type { CSSProperties } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Component } from '../../model/Component.ts'
import { CARD_MODES, type CardMode } from '../card/modes.ts'
import { componentActions, restrictorsOf } from './cardInteractions.ts'

export interface ComponentActionIndicatorProps {
  mode?: CardMode
  model: Component
  scaleFactor?: number
  styles?: CSSProperties
}

/** The badge that tells which restrictions and actions a component carries. It is the same size at every zoom. */
export function ComponentActionIndicator({ mode, model, scaleFactor, styles }: ComponentActionIndicatorProps) {
  const { cloneable, actionable } = componentActions(model)
  // Restrictions show only in the builder, and a cloneable component shows its star in place of
  // them.
  const limits = mode === CARD_MODES.BUILDER && !cloneable ? restrictorsOf(model) : {}
  const { anchor, anchorResize, anchorRotate, anchorMove } = limits
  // Two or three single limits are summed up by the general anchor: resize and rotate together
  // give one plain anchor, resize alone gives its own icon.
  const areSeveral = [anchorResize, anchorRotate, anchorMove].filter(Boolean).length > 1
  const texts = lang.card.components
  const rows: [isShown: unknown, icon: string, title: string][] = [
    [cloneable, 'p-icon-linestyle-star', texts.cloneable],
    [anchor || areSeveral, 'p-icon-anchor', texts.anchor.all],
    [anchorResize && !areSeveral, 'p-icon-anchor-resize', texts.anchor.resize],
    [anchorRotate && !areSeveral, 'p-icon-anchor-rotate', texts.anchor.rotate],
    [anchorMove && !areSeveral, 'p-icon-anchor-move', texts.anchor.move],
    [actionable, 'p-icon-gears', texts.actions],
  ]
  const shown = rows.filter(([isShown]) => isShown)
  if (shown.length === 0) return null
  // Undoes the zoom around the badge: a scaleFactor of 2 gives 0.5. A missing factor or 0 counts
  // as 1, which avoids a division by zero.
  const k = 1 / (scaleFactor || 1)
  return (
    <div className="ov-action-indicator" style={{ ...styles, transform: `scale(${k}, ${k})` }}>
      {shown.map(([, icon, title]) => (
        <span key={icon} className={icon} role="img" aria-label={title} title={title} data-tt="tooltip" />
      ))}
    </div>
  )
}
