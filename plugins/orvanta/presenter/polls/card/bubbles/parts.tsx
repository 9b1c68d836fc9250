import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { mediaAddress } from '#lesson/stage/views/addresses.ts'
import type { BubbleValue } from '../model/BubbleRecord.ts'
import { thumbnailAddress } from '../model/bubbleCard.ts'

const CLIPPED_HEIGHT = 100
/** More characters than this are set smaller. */
const SHORT_TEXT = 20

/** Words as they were typed, cut off where they get too high. */
export function BubbleText({ text, onShowMore }: { text: string; onShowMore(): void }) {
  const element = useRef<HTMLDivElement>(null)
  const [showMore, setShowMore] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other words have another height
  useLayoutEffect(() => setShowMore(element.current!.offsetHeight > CLIPPED_HEIGHT), [text])
  return (
    <>
      <div className="bubble-text-clip" style={{ maxHeight: CLIPPED_HEIGHT }}>
        <div ref={element} className={clsx('bubble-text', text.length > SHORT_TEXT && 'mod-long')} dir="auto">
          {text}
        </div>
      </div>
      {showMore && (
        <button type="button" className="bubble-show-more" onClick={onShowMore}>
          {lang.pollingCard.showMore}
        </button>
      )}
    </>
  )
}

export function BubbleNames({ names = [] }: { names?: readonly string[] }) {
  // A student who sends a word twice is named once.
  return [...new Set(names)].map((name, index) => (
    <div key={name} className={clsx('bubble-name', index === 0 && 'first')}>
      {name}
    </div>
  ))
}

export function BubblePicture({
  value,
  toAddress = thumbnailAddress,
}: {
  value?: BubbleValue
  toAddress?(id: string): string
}) {
  const { image, url, title = '' } = value ?? {}
  return (
    <img className="bubble-image" src={image ? mediaAddress(toAddress(image)) : url} alt={title} draggable={false} />
  )
}
