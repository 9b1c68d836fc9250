/*
 * Mounts an ActivityEngine in a div and shows a message instead when the data is deleted or
 * invalid or the game fails. The data is judged once, when the player is made; render then decides
 * whether there is a div, and componentDidMount starts the engine only if there is one. The size
 * lives in the state and is replaced by the one the engine reports when the game is created. A
 * failure destroys the engine and switches render to a notice.
 */
import { Component, createRef, type ReactNode } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { EmptyBlock } from '#ui-kit/elements/states/EmptyBlock.tsx'
import { isValidPlayerData } from '../document/isValidPlayerData.ts'
import { ActivityEngine, type EngineProps } from '../engine/ActivityEngine.ts'
import { UnsupportedActivity } from '../engine/UnsupportedActivity.ts'
import { ActivityNotice } from './ActivityNotice.tsx'
import './player.css'

export interface ActivityPlayerProps extends Omit<EngineProps, keyof Size | 'onStart'>, Partial<Size> {
  /** The game is seen, but can't be used. */
  disableOnStart?: boolean
  onInvalidData?(): void
}

interface State {
  size: Size
  /**
   * Wrapped in an object, so that even an undefined reason counts as a failure.
   */
  failure?: { reason: unknown }
}

const MINIMUM = { width: 800, height: 600 }

/** Plays one activity. It keeps the data that it was first given: for others, make a new player. */
export class ActivityPlayer extends Component<ActivityPlayerProps, State> {
  /** The size that the game really gets: at least 800 by 600, in the wanted proportions. */
  static sanitizeDimensions({ width, height }: Size): Size {
    // Written as a negation so that NaN is caught along with zero and negative sizes.
    if (!(width > 0 && height > 0)) return MINIMUM
    // Width first, then height. 400 by 500 becomes 800 by 1000 and is done. 400 by 200 becomes 800
    // by 400, still too low, so it is worked out again from the given size as 1200 by 600.
    const wide =
      width < MINIMUM.width
        ? { width: MINIMUM.width, height: Math.floor((height * MINIMUM.width) / width) }
        : { width, height }
    if (wide.height >= MINIMUM.height) return wide
    return { width: Math.floor((width * MINIMUM.height) / height), height: MINIMUM.height }
  }

  private readonly isDeleted = this.props.data.deleted
  private readonly isValidData = isValidPlayerData(this.props.data)
  override state: State = {
    size: ActivityPlayer.sanitizeDimensions({
      width: this.props.width ?? MINIMUM.width,
      height: this.props.height ?? MINIMUM.height,
    }),
  }
  private readonly container = createRef<HTMLDivElement>()
  private engine?: ActivityEngine

  override componentDidMount(): void {
    const playerContainer = this.container.current
    // No div was rendered, so the data is deleted or invalid; onInvalidData is called for both.
    if (!playerContainer) {
      this.props.onInvalidData?.()
      return
    }
    // Taken once at mounting. onChange and onFailure are read from the props when they happen, so
    // later handlers count for those.
    const { data, takesFocus, onPreloadComplete, onCreateComplete } = this.props
    const props: EngineProps = {
      ...this.state.size,
      data,
      takesFocus,
      onPreloadComplete,
      onCreateComplete: (size) => {
        // Gives the div the size that the game was really created with, also after a resize that
        // took effect later.
        this.setState({ size })
        onCreateComplete?.(size)
      },
      onStart: () => {
        DesktopBridge.activityService?.recordPlay()
        // Flash cards have no score, and report nothing later.
        this.props.onChange?.()
      },
      onChange: () => this.props.onChange?.(),
      onFailure: (reason) => this.handleGameDidFail(reason),
    }
    this.engine = new ActivityEngine({ props, playerContainer })
  }

  override componentWillUnmount(): void {
    this.stopEngine()
  }

  /** For the next round, or at once for a game that waits to be started and would look lost there. */
  resize(size: Size): void {
    this.engine?.resize(ActivityPlayer.sanitizeDimensions(size))
  }

  /** A PNG of the game as it stands; the empty text when none runs. */
  requestScreenshot(): Promise<string> {
    const { engine } = this
    // Started inside the promise, so an error thrown at once is caught below like a later one, and
    // the caller gets the empty text.
    return new Promise<string>((resolve) => (engine ? engine._createScreenShot(resolve) : resolve(''))).catch(
      (error) => {
        ErrorLog.error('ActivityPlayer -> requestScreenshot', error)
        return ''
      },
    )
  }

  override render(): ReactNode {
    const { player, messages } = lang.activity
    const { failure } = this.state
    // Checked before validity, so deleted data gets its own message even if it is also incomplete.
    if (this.isDeleted) return <ActivityNotice text={player.deleted} />
    if (!this.isValidData) {
      return (
        <EmptyBlock
          className="empty-state error"
          title={player.incompleteDataErrorHeader}
          description={player.incompleteDataError}
        />
      )
    }
    if (failure) {
      return (
        <ActivityNotice
          text={failure.reason instanceof UnsupportedActivity ? messages.activityNotSupported : player.loadFailed}
        />
      )
    }
    return (
      <div ref={this.container} className="activity-player" style={this.state.size} inert={this.props.disableOnStart} />
    )
  }

  private handleGameDidFail(reason: unknown): void {
    ErrorLog[reason instanceof UnsupportedActivity ? 'warn' : 'error']('ActivityPlayer -> start', reason)
    // Before the new state, because the notice takes the place of the div that the engine runs in.
    this.stopEngine()
    this.setState({ failure: { reason } })
    this.props.onFailure?.(reason)
  }

  private stopEngine(): void {
    this.engine?.destroy()
    // Lets unmounting after a failure pass without a second destroy, and makes resize and
    // requestScreenshot see that no game runs.
    this.engine = undefined
  }
}
