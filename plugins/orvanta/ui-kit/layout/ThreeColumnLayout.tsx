/*
 * Sorts its children by role into a row and two columns, and keeps whether the tertiary column is
 * toggled. The link and the overlay share one handler, which flips that state, swaps the link's
 * text and tells the owner. The tertiary column stays in the document either way: the state shows
 * only as a class, as aria-expanded and in the text, and the styles do the rest.
 */
import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { bySlot } from './bySlot.ts'

export interface ThreeColumnLayoutProps extends BaseProps {
  /** Parts with a `layoutRole` of `ThreeColumnLayout.LAYOUT`. */
  children?: ReactNode
  baseCls?: string
  wrapperCls?: string
  /** The link's text while the tertiary column is closed. */
  leftColTriggerText?: string
  /**
   * The link's text while the tertiary column is open.
   */
  leftColTriggerTextAlt?: string
  leftColTriggerIcon?: string
  /** Told of every toggle with the state before it. */
  promiseTertiaryDidToggle?: (wasOpen: boolean) => unknown
}

interface ThreeColumnLayoutState {
  toggleTertiary: boolean
  tertiaryTriggerText: string
}

/** A row over two columns; the first column opens and closes on small screens. */
export class ThreeColumnLayout extends BaseComponent<ThreeColumnLayoutProps, ThreeColumnLayoutState> {
  static readonly LAYOUT = { PRIMARY: 'primary', SECONDARY: 'secondary', TERTIARY: 'tertiary' } as const
  static override readonly defaultProps: ThreeColumnLayoutProps = {
    ...BaseComponent.defaultProps,
    baseCls: 'module-three-column',
    wrapperCls: '',
    leftColTriggerText: '',
    leftColTriggerTextAlt: '',
    leftColTriggerIcon: '',
    promiseTertiaryDidToggle: () => Promise.resolve(),
  }

  constructor(props: ThreeColumnLayoutProps) {
    super(props)
    // The text is read from the props here and again at each toggle, so a new text in the props
    // shows from the next toggle on.
    this.state = { ...this.state, toggleTertiary: false, tertiaryTriggerText: props.leftColTriggerText ?? '' }
  }

  handleTertiaryDidToggle = (event: MouseEvent): void => {
    // The link leads to "#": without this a press would change the address and could scroll the
    // page to its top.
    event.preventDefault()
    event.stopPropagation()
    const { leftColTriggerText = '', leftColTriggerTextAlt = '', promiseTertiaryDidToggle } = this.props
    // One reading serves the new state, the text and the owner. From closed, toggleTertiary
    // becomes true, the text becomes leftColTriggerTextAlt and the owner is told false.
    const wasOpen = this.state.toggleTertiary
    this.setState({
      toggleTertiary: !wasOpen,
      tertiaryTriggerText: wasOpen ? leftColTriggerText : leftColTriggerTextAlt,
    })
    promiseTertiaryDidToggle?.(wasOpen)
  }

  override render(): ReactNode {
    const { baseCls, wrapperCls, leftColTriggerIcon } = this.props
    const { toggleTertiary, tertiaryTriggerText } = this.state
    // The link and the overlay stand in the secondary column, so without parts for it nothing here
    // toggles the tertiary one.
    const { primary, secondary, tertiary } = bySlot(this.props.children, ThreeColumnLayout.LAYOUT)
    return (
      <div className={clsx(baseCls, wrapperCls, toggleTertiary && 'mod-toggle-tertiary')}>
        {primary.length > 0 && <div className="primary-ctr">{primary}</div>}
        <div className="columns-ctr">
          {tertiary.length > 0 && <div className="tertiary-ctr">{tertiary}</div>}
          {secondary.length > 0 && (
            <div className="secondary-ctr">
              <div className="toggle-tertiary-control">
                {/* biome-ignore lint/a11y: stores' styles expect a link here */}
                <a href="#" aria-expanded={toggleTertiary} role="button" onClick={this.handleTertiaryDidToggle}>
                  <span className={leftColTriggerIcon} /> {tertiaryTriggerText}
                </a>
              </div>
              {secondary}
              {/* biome-ignore lint/a11y: no control; closes the column for those who press beside it */}
              <div data-layer className="overlay-trigger" onClick={this.handleTertiaryDidToggle} />
            </div>
          )}
        </div>
      </div>
    )
  }
}
