import { type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import type { Size } from '#foundation/utils/geometry.ts'
import { ActivityPlayer, type ActivityPlayerProps } from './ActivityPlayer.tsx'

export interface ScaledActivityPlayerProps extends ActivityPlayerProps {
  ref?: Ref<{ requestScreenshot?(): Promise<unknown> }>
}

/** For so many milliseconds the room stays as it is, once a device has been turned or a window drawn. */
const SETTLING = 200

/**
 * A player that fills what holds it. A round is built for the size that is given, else for the room that it finds, and is
 * scaled from then on. A message in its place isn't scaled.
 */
export function ScaledActivityPlayer({
  ref,
  width,
  height,
  onCreateComplete,
  onInvalidData,
  onFailure,
  ...props
}: ScaledActivityPlayerProps) {
  const frame = useRef<HTMLDivElement>(null)
  const player = useRef<ActivityPlayer>(null)
  const [sizes, setSizes] = useState<{ room: Size; game: Size }>()
  const [hasGame, setHasGame] = useState(true)

  useImperativeHandle(
    ref,
    () => ({ requestScreenshot: async () => (await player.current?.requestScreenshot()) ?? '' }),
    [],
  )

  useLayoutEffect(() => {
    const element = frame.current!
    let settling: ReturnType<typeof setTimeout> | undefined
    const observer = new ResizeObserver(() => {
      const room = { width: element.clientWidth, height: element.clientHeight }
      if (room.width === 0 || room.height === 0) return
      const wanted = { width: width ?? room.width, height: height ?? room.height }
      setSizes((known) => ({ room, game: known?.game ?? ActivityPlayer.sanitizeDimensions(wanted) }))
      clearTimeout(settling)
      settling = setTimeout(() => player.current?.resize(wanted), SETTLING)
    })
    observer.observe(element)
    return () => {
      observer.disconnect()
      clearTimeout(settling)
    }
  }, [width, height])

  function handleRoundDidBegin(game: Size): void {
    setSizes((known) => known && { ...known, game })
    onCreateComplete?.(game)
  }

  function handleDataIsInvalid(): void {
    setHasGame(false)
    onInvalidData?.()
  }

  function handleGameDidFail(reason: unknown): void {
    setHasGame(false)
    onFailure?.(reason)
  }

  const scale = sizes && Math.min(sizes.room.width / sizes.game.width, sizes.room.height / sizes.game.height)
  return (
    <div ref={frame} className="ov-activity-frame">
      {sizes && (
        <div
          className={hasGame ? 'ov-activity-frame__game' : 'ov-activity-frame__message'}
          style={hasGame ? { scale } : undefined}
        >
          <ActivityPlayer
            ref={player}
            {...props}
            {...sizes.game}
            onCreateComplete={handleRoundDidBegin}
            onInvalidData={handleDataIsInvalid}
            onFailure={handleGameDidFail}
          />
        </div>
      )}
    </div>
  )
}
