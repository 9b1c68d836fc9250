/*
 * Measures the connection for as long as it is mounted, and shows a signal button while the
 * strength is below the limit. A NetworkCheck started on mounting sends reports, which go into the
 * component's state as they are; the button and the dropdown's content both draw from there.
 * Whether the dropdown is open is kept in the same state, beside the report.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { DropdownButton, type DropdownButtonProps } from '../elements/buttons/DropdownButton.tsx'
import { NetworkCheck, type NetworkReport } from './NetworkCheck.ts'

/** From this strength on nobody needs to know. */
const GOOD_ENOUGH = 0.33

/** Shows itself in the header while the connection is weak, and tells how slow it is. */
export class NetworkCheckIndicator extends DropdownButton<object, NetworkReport> {
  static override readonly defaultProps: DropdownButtonProps = {
    ...DropdownButton.defaultProps,
    dropUp: false,
    wrapperCls: '',
    hidden: false,
  }

  private service: NetworkCheck | undefined

  constructor(props: DropdownButtonProps) {
    super(props)
    // Above the limit, so nothing flashes up before the first report. The inherited state has to
    // be spread in, or its fields would be lost.
    this.state = { ...this.state, strength: 0.5 }
  }

  override componentDidMount(): void {
    super.componentDidMount()
    this.service = new NetworkCheck()
    // setState merges, so a report that comes while the dropdown is open leaves showDropdown as it
    // was.
    this.service.bind(NetworkCheck.fn.EVENTS.CHANGE, (report: NetworkReport) => this.setState(report))
    // The first round starts at once; after each report the service plans the next one itself.
    this.service.start(true)
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount()
    // Stops the timer, aborts a running request and drops the observer, so no report reaches
    // setState after this.
    this.service?.destroy()
  }

  /**
   * The element stays in the document and is only hidden. An answer in 600 ms gives a strength of
   * 0.4 and hides it, one in 700 ms gives 0.3 and shows it, and a failed request gives 0.
   */
  override render(): ReactNode {
    const { hidden, wrapperCls } = this.props
    const { strength, showDropdown } = this.state
    return (
      <div
        className={clsx('user-center-signal', wrapperCls, 'user-center-container', showDropdown && 'open')}
        hidden={hidden || strength >= GOOD_ENOUGH}
      >
        <button
          type="button"
          className="avatar no-bg-color"
          aria-label={lang.core.netCheck.networkspeed}
          aria-expanded={showDropdown}
          onClick={this.handleButtonDidClick}
        >
          <span className="avatar-letters">{this.renderSignal()}</span>
        </button>
        {this.renderDropdown()}
      </div>
    )
  }

  override renderDropdownContent(): ReactNode {
    const { networkspeed, latency, text } = lang.core.netCheck
    return (
      <div className="dropdown-content-container">
        <div className="menu-dropdown-display">
          <span className="avatar no-bg-color">
            <span className="avatar-letters">{this.renderSignal('net-check-icon')}</span>
          </span>
          <h3>
            <b>{networkspeed}</b>
          </h3>
          <p>{stringFormat(latency, this.state.msec)}</p>
          <p className="description">{text}</p>
        </div>
      </div>
    )
  }

  /**
   * Used for the button and, with a class of its own, in the dropdown. timeOut is true after any
   * failed request, not just one that took too long.
   */
  private renderSignal(className?: string): ReactNode {
    const { timeOut, clipStyle } = this.state
    return (
      <span
        className={clsx(timeOut ? 'p-icon-warning' : 'p-icon-exclamation', className)}
        style={{ clip: clipStyle }}
      />
    )
  }
}
