import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'

export interface ExitButtonProps extends BaseProps {
  wrapperCls?: string
  buttonCls?: string
  text?: string
  /** Where to go when there is no earlier page. */
  defaultRoute?: string
  exitDisabled?: boolean
  /** Read by the header around it. */
  layoutRole?: string
  /** The owner's consent: the page is left once this has succeeded. */
  onClick?: (event?: MouseEvent) => unknown
}

const BACK_MS = 500

/** Leaves the page. */
export class ExitButton extends BaseComponent<ExitButtonProps> {
  static override readonly defaultProps: ExitButtonProps = {
    ...BaseComponent.defaultProps,
    wrapperCls: '',
    buttonCls: 'exit',
    text: '',
    defaultRoute: '',
    onClick: () => Promise.resolve(),
  }

  override shouldComponentUpdate(next: ExitButtonProps): boolean {
    const { wrapperCls, buttonCls, text, exitDisabled } = this.props
    return (
      next.wrapperCls !== wrapperCls ||
      next.buttonCls !== buttonCls ||
      next.text !== text ||
      next.exitDisabled !== exitDisabled
    )
  }

  handleButtonDidClick = async (event?: MouseEvent): Promise<void> => {
    try {
      await this.props.onClick?.(event)
    } catch {
      // The owner has refused, and says so itself.
      return
    }
    const { defaultRoute } = this.props
    if (defaultRoute && !AppRouter.hasHistory) AppRouter.replace(defaultRoute)
    else goBack()
  }

  override render(): ReactNode {
    const { wrapperCls, buttonCls, text, exitDisabled } = this.props
    return (
      <span className={wrapperCls}>
        <button
          type="button"
          className={clsx(buttonCls, 'button button-tertiary light')}
          disabled={exitDisabled}
          onClick={this.handleButtonDidClick}
        >
          <span>{text || lang.core.header.exit}</span>
        </button>
      </span>
    )
  }
}

/** Some pages put their state into the history, so that one step back may lead to the same page. */
function goBack(): void {
  const routeStart = () => location.hash.slice(3, 10)
  const before = routeStart()
  AppRouter.leave()
  setTimeout(() => {
    if (routeStart() === before) AppRouter.update(1)
  }, BACK_MS)
}
