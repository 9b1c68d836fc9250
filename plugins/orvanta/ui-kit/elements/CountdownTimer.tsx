import clsx from 'clsx'
import { Component, type ReactNode } from 'react'

export interface CountdownTimerProps {
  /** Seconds left; a new value while the timer runs sets it to that. */
  remainingTime?: number | null
  paused?: boolean
  icon?: string
  wrapperCls?: string
  onTimeout?: () => unknown
}

interface CountdownTimerState {
  ending: boolean
  text: string
}

const ENDING_SECONDS = 10

export class CountdownTimer extends Component<CountdownTimerProps, CountdownTimerState> {
  static readonly defaultProps: CountdownTimerProps = {
    remainingTime: 0,
    paused: false,
    icon: '',
    wrapperCls: '',
    onTimeout: () => Promise.resolve(),
  }

  override state: CountdownTimerState = { ending: false, text: '' }
  /** Seconds left; not in the state, so that no tick is lost while the page is too busy to draw. */
  private secondsLeft: number | undefined
  private initialTime: number | undefined
  private ticking: ReturnType<typeof setInterval> | undefined

  override componentDidMount(): void {
    const { remainingTime } = this.props
    if (typeof remainingTime === 'number') {
      this.initialTime = remainingTime
      this.secondsLeft = remainingTime
      this.setState({ text: clockText(remainingTime) })
    }
    this.ticking ??= setInterval(() => this.props.paused || this.tick(), 1000)
  }

  override componentDidUpdate(): void {
    const { remainingTime } = this.props
    if (!remainingTime || remainingTime === this.initialTime) return
    this.initialTime = remainingTime
    this.secondsLeft = remainingTime
  }

  override componentWillUnmount(): void {
    this.stop()
  }

  override render(): ReactNode {
    const { icon, wrapperCls } = this.props
    return (
      <span className={clsx('ov-timer', wrapperCls, this.state.ending && 'ending', icon)} role="timer">
        {this.state.text}
      </span>
    )
  }

  private tick(): void {
    const { secondsLeft } = this
    if (secondsLeft === undefined) return
    if (secondsLeft <= ENDING_SECONDS) this.setState({ ending: true })
    this.secondsLeft = Math.max(secondsLeft - 1, 0)
    this.setState({ text: clockText(this.secondsLeft) })
    if (secondsLeft > 0) return
    this.stop()
    this.props.onTimeout?.()
  }

  private stop(): void {
    clearInterval(this.ticking)
    this.ticking = undefined
  }
}

function clockText(time: number): string {
  const hours = Math.floor(time / 3600)
  const parts = [Math.floor((time % 3600) / 60), time % 60]
  return (hours ? [hours, ...parts] : parts).map((part) => String(part).padStart(2, '0')).join(':')
}
