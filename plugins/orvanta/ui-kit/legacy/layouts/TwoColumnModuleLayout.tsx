// Kept for its names: nothing in the product uses this file.

import type { MouseEvent, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { bind } from '../binders/binders.tsx'
import { ModuleLayout } from './ModuleLayout.tsx'

/** A module of two columns under an optional top area. Small pages show the focused column alone. */
export class TwoColumnModuleLayout extends ModuleLayout {
  declare layoutMod: string
  declare moduleLeftColDOM?: HTMLElement
  declare moduleRightColDOM?: HTMLElement
  declare moduleNavContainerDOM?: HTMLElement

  /**
   * There is no MIDDLE, and RIGHT is 1 where the parent has 2. Callers should therefore take the
   * numbers from this getter and not write them out.
   */
  override get COLUMNS(): Record<string, number> {
    return { LEFT: 0, RIGHT: 1 }
  }

  /**
   * The parent's init takes the first entry as the default, so js-standard-columns applies unless
   * the options name another.
   */
  override get LAYOUT_TYPES(): Record<string, string> {
    return {
      STANDARD_COLUMNS: 'js-standard-columns',
      PAIRED_COLUMNS: 'js-paired-columns',
      ALTERNATE_COLUMNS: 'js-alternate-columns',
    }
  }

  override get LAYOUT_MODIFIERS(): Record<string, string> {
    return { LEFT_CONSTRAIN: 'left-constraint', RIGHT_CONSTRAIN: 'right-constraint' }
  }

  /**
   * The left column is the limited one by default; a layoutMod among the options overrides that.
   */
  override init(options: object): void {
    super.init({ layoutMod: this.LAYOUT_MODIFIERS.LEFT_CONSTRAIN, ...options })
  }

  /**
   * The modifier marks the column elements, which exist only once the parent's render is done.
   */
  override async render(container?: Element | null): Promise<void> {
    await super.render(container)
    this.setLayoutMods(this.layoutMod)
  }

  /** The column of limited width. */
  setLayoutMods(modifier: string): void {
    const { LEFT_CONSTRAIN, RIGHT_CONSTRAIN } = this.LAYOUT_MODIFIERS
    // An unknown modifier, or a call before drawing, changes nothing. The marks already set stay.
    if (!this.view || (modifier !== LEFT_CONSTRAIN && modifier !== RIGHT_CONSTRAIN)) return
    this.markColumns('width-constraint', modifier === LEFT_CONSTRAIN, modifier === RIGHT_CONSTRAIN)
  }

  displayLeftRightFlexCol(isLeftFlexible: boolean, isRightFlexible: boolean): void {
    this.markColumns('display-flex-col', isLeftFlexible, isRightFlexible)
  }

  /**
   * Replaces the parent's way of focusing: it sets the marks of the two columns and triggers no
   * COLUMN_FOCUSED event. Whatever isn't LEFT counts as the right column. The way back is hidden
   * while the left column has the focus, as there is nowhere further to go.
   */
  override focusColumn(column: number): void {
    const isLeft = column === this.COLUMNS.LEFT
    this.markColumns('module-column-inactive', !isLeft, isLeft)
    this.moduleNavContainerDOM?.classList.toggle('hide-visibility', isLeft)
  }

  /**
   * Moves only from right to left, and not on a large page. On such a page a click leaves the
   * focus on the right column.
   */
  override _columnNavigationClick(event: MouseEvent): void {
    event.preventDefault()
    const isInactive = this.moduleLeftColDOM?.classList.contains('module-column-inactive')
    if (isInactive && this.pageResolution !== this.RESOLUTIONS.LARGE) this.focusColumn(this.COLUMNS.LEFT!)
  }

  /**
   * Each column has two elements: the outer one carries the marks for focus and width, and the
   * inner one receives the view, so rendering doesn't touch the marks.
   */
  override _tplContent(): ReactNode {
    return (
      <div {...bind(this, { element: 'contentContainerDOM' }, { className: 'ov-module-layout__content' })}>
        {this.area('topContainerDOM', 'ov-module-layout__top', { visible: 'showTopContainer' })}
        <div
          {...bind(this, { element: 'moduleNavContainerDOM' }, { className: 'ov-module-layout__nav hide-visibility' })}
        >
          <button
            type="button"
            className="ov-button button-tertiary p-icon-angle-left"
            {...bind(this, { click: '_columnNavigationClick' })}
          >
            {lang.core.header.backTo}
          </button>
        </div>
        <div className="middle-right-wrap">
          <div className="ov-module-layout__scroller">
            <div {...bind(this, { element: 'moduleLeftColDOM' }, { className: 'primal-module-column' })}>
              <div {...bind(this, { element: 'leftContainerDOM' })} />
            </div>
            <div {...bind(this, { element: 'moduleRightColDOM' }, { className: 'primal-module-column' })}>
              <div {...bind(this, { element: 'rightContainerDOM' })} />
            </div>
          </div>
          {this.area('promptContainerDOM', 'ov-module-layout__prompts')}
        </div>
      </div>
    )
  }

  /**
   * Each mark is set to the given value rather than flipped, so repeating a call is harmless. For
   * the left constraint the values are true and false: the left column gains width-constraint and
   * the right one loses it.
   */
  private markColumns(mark: string, isLeftMarked: boolean, isRightMarked: boolean): void {
    this.moduleLeftColDOM?.classList.toggle(mark, isLeftMarked)
    this.moduleRightColDOM?.classList.toggle(mark, isRightMarked)
  }
}
