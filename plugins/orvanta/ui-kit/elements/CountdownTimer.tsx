import clsx from 'clsx'
import { Component, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { isAnswering } from '#foundation/rest/isAnswering.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'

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
/** A clock that is only kept right moves by less. */
const JUMP = 2000

export class CountdownTimer extends Component<CountdownTimerProps, CountdownTimerState> {
  static readonly defaultProps: CountdownTimerProps = {
    remainingTime: 0,
    paused: false,
    icon: '',
    wrapperCls: '',
    onTimeout: () => Promise.resolve(),
  }

  override state: CountdownTimerState = { ending: false, text: '' }
  /** Milliseconds left at `countedAt`. They follow the school's clock: a device that sleeps gives no ticks. */
  private left: number | undefined
  private countedAt = schoolNow()
  private pageStart = pageStart()
  /** The device has slept, or somebody has set its clock: only the school knows how long that was. */
  private isAsking = false
  private initialTime: number | undefined
  private ticking: ReturnType<typeof setInterval> | undefined

  override componentDidMount(): void {
    const { remainingTime } = this.props
    if (typeof remainingTime === 'number') {
      this.setTime(remainingTime)
      this.setState({ text: clockText(remainingTime) })
    }
    this.ticking ??= setInterval(() => this.tick(), 1000)
  }

  override componentDidUpdate(): void {
    const { remainingTime } = this.props
    if (!remainingTime || remainingTime === this.initialTime) return
    this.setTime(remainingTime)
  }

  override componentWillUnmount(): void {
    this.stop()
  }

  override render(): ReactNode {
    const { icon, wrapperCls } = this.props
    return (
      <>
        <span className={clsx('ov-timer', wrapperCls, this.state.ending && 'ending', icon)} role="timer">
          {this.state.text}
        </span>
        {/* A screen reader says nothing of a timer by itself. */}
        <span role="alert" className="ov-hidden-label">
          {this.state.ending && lang.assessmentlearner.labels.timeIsEnding}
        </span>
      </>
    )
  }

  private setTime(seconds: number): void {
    this.initialTime = seconds
    this.left = seconds * 1000
    this.countedAt = schoolNow()
  }

  private tick(): void {
    if (Math.abs(pageStart() - this.pageStart) > JUMP) void this.askSchool()
    if (this.isAsking) return
    const now = schoolNow()
    // While the school can't be reached, a clock that somebody sets back gives no time.
    const passed = Math.max(now - this.countedAt, 0)
    this.countedAt = now
    if (this.left === undefined || this.props.paused) return
    this.left -= passed
    const seconds = Math.round(this.left / 1000)
    if (seconds < ENDING_SECONDS) this.setState({ ending: true })
    this.setState({ text: clockText(Math.max(seconds, 0)) })
    if (seconds >= 0) return
    this.stop()
    this.props.onTimeout?.()
  }

  private async askSchool(): Promise<void> {
    this.pageStart = pageStart()
    this.isAsking = true
    await isAnswering()
    this.isAsking = false
  }

  private stop(): void {
    clearInterval(this.ticking)
    this.ticking = undefined
  }
}

/** By the device's clock. It stays the same for as long as that runs evenly. */
const pageStart = () => Date.now() - performance.now()

function clockText(time: number): string {
  const hours = Math.floor(time / 3600)
  const parts = [Math.floor((time % 3600) / 60), time % 60]
  return (hours ? [hours, ...parts] : parts).map((part) => String(part).padStart(2, '0')).join(':')
}
