/*
 * Shows a question mark button that opens the help entries of a keyword. `DropdownButton` keeps
 * the open state and calls the overrides here for the content and its place, while the list's code
 * is fetched apart, with a spinner until it arrives.
 */
import { type ReactNode, Suspense } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { DropdownButton, type DropdownButtonProps } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { mirrored, type Placement, placeDropdown } from '#ui-kit/elements/buttons/placeDropdown.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'

const HelpList = lazyPart(() => import('./HelpList.tsx'))

interface HelpDropdownProps {
  /** Names the page that help is wanted for. */
  keyword: string
  alignLeft?: boolean
}

/** Answers to what teachers ask on a page. */
export class HelpDropdown extends DropdownButton<HelpDropdownProps> {
  /**
   * A static override replaces the base's defaults as a whole, so they are spread in first and the
   * two below win over them.
   */
  static override readonly defaultProps: DropdownButtonProps = {
    ...DropdownButton.defaultProps,
    wrapperCls: 'ov-help-dropdown',
    disposedOnSelect: false,
  }

  override render(): ReactNode {
    const { showDropdown } = this.state
    return (
      <div className={this.props.wrapperCls}>
        <button
          type="button"
          className="button button-tertiary mod-icon"
          title={lang.core.help.title}
          aria-label={lang.core.help.title}
          aria-expanded={showDropdown}
          onClick={this.handleButtonDidClick}
        >
          <span className="p-icon-question-circle" aria-hidden="true" />
        </button>
        {this.renderDropdown()}
      </div>
    )
  }

  override renderDropdownContent(): ReactNode {
    return (
      <div className="ov-help-list">
        <Suspense fallback={<LoadingSpinner />}>
          <HelpList keyword={this.props.keyword} />
        </Suspense>
      </div>
    )
  }

  /**
   * Reads `alignLeft` at each call, so a changed prop counts from the next placing on. Without it
   * the usual placement is mirrored.
   */
  protected override placeMenu: Placement = (...question) =>
    (this.props.alignLeft ? placeDropdown : mirrored(placeDropdown))(...question)
}
