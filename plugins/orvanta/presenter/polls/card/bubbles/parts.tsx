import clsx from 'clsx'
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { mediaAddress } from '#lesson/stage/views/addresses.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import type { BubbleValue } from '../model/BubbleRecord.ts'
import { thumbnailAddress } from '../model/bubbleCard.ts'

const CLIPPED_HEIGHT = 100
/** More characters than this are set smaller. */
const SHORT_TEXT = 20
/** A longer word may be broken. */
const LONGEST_WORD = 20
/** Of a class. A hall's names stand in higher columns: in one line they would push all other answers out of sight. */
const NAMES_IN_COLUMN = 6

/** Words as they were typed, cut off where they get too high. */
export function BubbleText({ text, onShowMore }: { text: string; onShowMore(): void }) {
  const element = useRef<HTMLDivElement>(null)
  const [showMore, setShowMore] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other words have another height
  useLayoutEffect(() => setShowMore(element.current!.offsetHeight > CLIPPED_HEIGHT), [text])
  const longestWord = Math.min(LONGEST_WORD, Math.max(...text.split(/\s+/).map((word) => word.length)))
  return (
    <>
      <div
        className={clsx(showMore && 'bubble-text-clip')}
        style={{ maxHeight: showMore ? CLIPPED_HEIGHT : undefined }}
      >
        <div
          ref={element}
          className={clsx('bubble-text', text.length > SHORT_TEXT && 'mod-long')}
          style={{ '--longest-word': longestWord } as CSSProperties}
          dir="auto"
        >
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
  const columns = Math.ceil(names.length / Math.max(NAMES_IN_COLUMN, Math.sqrt(2 * names.length)))
  return (
    <div className="bubble-names" style={{ '--columns': columns } as CSSProperties}>
      {names.map((name, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two students may have one name
        <div key={index} className="bubble-name">
          <CutName name={name} />
        </div>
      ))}
    </div>
  )
}

export function BubblePicture({
  value,
  toAddress = thumbnailAddress,
}: {
  value?: BubbleValue
  toAddress?(id: string): string
}) {
  const { image, url, title = '' } = value ?? {}
  const address = mediaAddress(image ? toAddress(image) : url)
  return <img className="bubble-image" src={address || undefined} alt={title} decoding="async" draggable={false} />
}
