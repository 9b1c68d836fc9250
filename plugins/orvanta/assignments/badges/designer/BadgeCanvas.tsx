/*
 * Draws a badge without its text and lays an input over the place where the text belongs, so that
 * typing happens on the badge itself. `placeText` gives the input the same height and size that
 * the stored picture uses. Typed text goes out through `onTextChange` and returns in `look`, which
 * draws the canvas again.
 */
import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LONGEST_BADGE_TEXT } from '#tenant-server/contract/badges.ts'
import type { BadgeMetadata } from '../model/badgeRecords.ts'
import { drawBadge, inkOf, loadFont, loadImage, PICTURE_SIZE, placeText, TEXT_WIDTH } from './drawBadge.ts'

/** The badge as it will look, with its text in a field that lies on it. */
export function BadgeCanvas({ look, onTextChange }: { look: BadgeMetadata; onTextChange: (text: string) => void }) {
  const { selectLabelText, textLabel } = lang.badge.builder.designer
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const image = useLoaded(look.imageId, () => loadImage(look.imageId)).value
  const text = look.badgeText?.trim() || selectLabelText
  // The text is measured again once its font is there.
  useLoaded(text, () => loadFont(text))

  useLayoutEffect(() => {
    const canvas = canvasRef.current!
    const draw = () => {
      // The canvas gets one pixel for each pixel of the screen: 300 wide at a ratio of 1.5 gives
      // 450. At least 1 is kept for a canvas without a width yet.
      canvas.width = canvas.height = Math.max(1, Math.round(canvas.clientWidth * devicePixelRatio))
      drawBadge(canvas, look, image, false)
    }
    const observer = new ResizeObserver(draw)
    observer.observe(canvas)
    // Zooming changes the ratio, and leaves the canvas its size.
    window.addEventListener('resize', draw)
    return () => {
      observer.disconnect()
      window.removeEventListener('resize', draw)
    }
  }, [look, image])

  const { y, size } = placeText(text, Boolean(look.imageId))
  // Turns a measure of the picture into a share of the container's width, so the input scales with
  // the canvas: 128 of 256 gives 50cqw.
  const share = (length: number) => `${(100 * length) / PICTURE_SIZE}cqw`
  const style: CSSProperties = {
    top: share(y),
    width: share(TEXT_WIDTH + 16),
    fontSize: share(size),
    color: inkOf(look),
  }
  return (
    <div className="ov-badge-canvas">
      <canvas ref={canvasRef} />
      <input
        aria-label={textLabel}
        placeholder={selectLabelText}
        dir="auto"
        maxLength={LONGEST_BADGE_TEXT}
        style={style}
        value={look.badgeText ?? ''}
        onChange={({ target }) => onTextChange(target.value)}
      />
    </div>
  )
}
