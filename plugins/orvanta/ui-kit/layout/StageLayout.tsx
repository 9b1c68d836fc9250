// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { bySlot } from './bySlot.ts'

const TOOLBAR_POSITIONS = ['top', 'right', 'bottom', 'left']
const CAROUSEL_POSITIONS = ['left', 'right']

export interface StageLayoutProps extends BaseProps {
  /** Parts with a `layoutRole` of `StageLayout.LAYOUT`. */
  children?: ReactNode
  wrapperCls?: string
  autohideToolbars?: boolean
  /** Takes effect only with `autohideToolbars`. */
  toolbarsHidden?: boolean
  constrainWidth?: boolean
  /** Where the tool bars stand. */
  componentSecondaryPosition?: 'top' | 'right' | 'bottom' | 'left'
  /** On which side the cards stand. */
  componentSecondaryColumnPosition?: 'left' | 'right'
}

/** The frame of a lesson's screens: the stage, the cards beside it and the tool bars around it. */
export class StageLayout extends BaseComponent<StageLayoutProps> {
  static readonly LAYOUT = { TOOLBAR: 'secondary', STAGE: 'primary-col', CAROUSEL: 'secondary-col' } as const
  static override readonly defaultProps: StageLayoutProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: 'lesson-component',
    autohideToolbars: false,
    toolbarsHidden: true,
    constrainWidth: false,
    componentSecondaryPosition: 'top',
    componentSecondaryColumnPosition: 'left',
  }

  override render(): ReactNode {
    const { wrapperCls, autohideToolbars, toolbarsHidden, constrainWidth } = this.props
    const { componentSecondaryPosition: toolbars = '', componentSecondaryColumnPosition: cards = '' } = this.props
    const slots = bySlot(this.props.children, StageLayout.LAYOUT)
    return (
      <div
        className={clsx(
          wrapperCls,
          autohideToolbars && toolbarsHidden && 'hide-toolbars',
          TOOLBAR_POSITIONS.includes(toolbars) && `mod-secondary-${toolbars}`,
          CAROUSEL_POSITIONS.includes(cards) && `mod-secondary-col-${cards}`,
          constrainWidth && 'width-constraint',
        )}
      >
        <div className={wrapperCls && `${wrapperCls}-inner`}>
          <div className="comp-primary">
            <div className="comp-col-primary">{slots['primary-col'].slice(0, 2)}</div>
            <div className="comp-col-secondary">{slots['secondary-col']}</div>
          </div>
          <div className="comp-secondary">{slots.secondary}</div>
        </div>
      </div>
    )
  }
}
