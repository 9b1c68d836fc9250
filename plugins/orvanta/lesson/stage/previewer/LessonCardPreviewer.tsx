import './previewer.css'
import clsx from 'clsx'
import { type CSSProperties, Suspense, useMemo, useRef, useState } from 'react'
import { PagedFrame } from '#drive/previews/PagedFrame.tsx'
import { PreviewMessage } from '#drive/previews/PreviewMessage.tsx'
import { useMeasuredSize } from '#foundation/components/useMeasuredSize.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { CardPagination } from '#ui-kit/elements/lists/Pagination.tsx'
import type { EditData } from '../../editing/EditEvent.ts'
import { isHandedOut, isPollCard, isSegmentCard } from '../../model/cardKinds.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import { findCardToNavigateTo } from '../../model/findCardToNavigateTo.ts'
import type { Card, NewCard } from '../../model/Lesson.ts'
import { openCard } from '../../model/storedForm.ts'
import { fillRoom, isShapeless } from '../card/fillRoom.ts'
import { CARD_VIEW_MODE, type CardMode } from '../card/modes.ts'
import { CardRendererFactory } from '../card/renderers/CardRendererFactory.ts'

const LearnerCardView = lazyPart(() => import('../card/LearnerCardView.tsx'))

export interface LessonCardPreviewerProps {
  /** The lesson, stored or decoded. */
  itemData?: { cards?: NewCard[]; serverDomain?: string }
  /** The card to show, counted from 0 without the sections. */
  currentIdx?: number
  /** The most that a card may take; by default the room that there is. */
  width?: number
  height?: number
  mode?: CardMode
  /** As students get it: without hidden cards and polls, and with buttons and covers that work. */
  isHandout?: boolean
  /** It may be nearly as high as the window. */
  showFullPreview?: boolean
  /** Page buttons below the caption. */
  showPagination?: boolean
  paginationProps?: { hideArrows?: boolean }
  /** With "marketplace" the cards' files come from there. */
  context?: string
  /** The card is shown once this has settled well. */
  navigationDidClick?: (index: number) => unknown
}

/** A lesson's cards to look at and listen to, one at a time. Nothing on them is kept. */
export default function LessonCardPreviewer(props: LessonCardPreviewerProps) {
  const { itemData, currentIdx = 0, showFullPreview, showPagination, paginationProps, navigationDidClick } = props
  const [chosen, setChosen] = useState<{ given: number; card?: NewCard }>({ given: currentIdx })
  if (chosen.given !== currentIdx) setChosen({ given: currentIdx })
  const all = itemData?.cards ?? []
  const listed = all.filter((one) => (props.isHandout ? isHandedOut(one) : !isSegmentCard(one)))
  const card = all.find((one) => one === chosen.card) ?? listed[currentIdx] ?? listed[0]
  const { cardCaption, empty } = lang.drive.details.preview
  if (!card) return <PreviewMessage icon="p-icon-resource-icon-lesson" text={empty.cards} />

  // A hidden card to which a button has led stands among the others until the page is turned.
  const cards = all.filter((one) => one === card || listed.includes(one))
  const index = cards.indexOf(card)
  const turnTo = async (next: NewCard | undefined) => {
    if (!next) return
    if (listed.includes(next)) await navigationDidClick?.(listed.indexOf(next))
    setChosen(({ given }) => ({ given, card: next }))
  }
  const handleNavigate = (way: EditData) => {
    const lesson = { id: '', cards: all.map((one) => openCard(one)) }
    const goal = findCardToNavigateTo(lesson, card.id, way, isPollCard)
    return turnTo(goal && all.find(({ id }) => id === goal.id))
  }
  const section = all.slice(0, all.indexOf(card)).findLast((one) => isSegmentCard(one))?.name
  const caption = (
    <>
      {section && (
        <span className="ov-cut" title={section} dir="auto">
          {section}
        </span>
      )}
      {/* The page buttons count in their own way, from the cover on. */}
      {!showPagination && <span>{stringFormat(cardCaption, index + 1, cards.length)}</span>}
    </>
  )
  const pager = (
    <div className="ov-paged__pager mod-stacked">
      <p className="ov-paged__caption" aria-live="polite">
        {caption}
        {/* As its button is named. */}
        <span className="ov-hidden-label">{stringFormat(lang.lesson.carousel.card, index || 'C')}</span>
      </p>
      <CardPagination
        currentPage={index}
        totalPages={cards.length - 1}
        {...paginationProps}
        onPageClick={(place) => turnTo(cards[place])}
      />
    </div>
  )
  return (
    <div className={clsx('ov-card-previewer', showFullPreview && 'mod-full')} style={{ maxWidth: props.width }}>
      <PagedFrame
        page={index + 1}
        total={cards.length}
        caption={caption}
        pager={showPagination ? pager : undefined}
        onPageDidChange={(page) => turnTo(cards[page - 1])}
      >
        <ShownCard key={index} {...props} card={card} onNavigate={handleNavigate} />
      </PagedFrame>
    </div>
  )
}

const NO_ROOM = { width: 0, height: 0 }
const asItIs = (room: Size) => room

function ShownCard({
  itemData,
  card,
  height,
  context,
  isHandout,
  mode = CARD_VIEW_MODE.STATIC,
  onNavigate,
}: LessonCardPreviewerProps & { card: NewCard; onNavigate: (way: EditData) => unknown }) {
  const box = useRef<HTMLDivElement>(null)
  const room = useMeasuredSize(box, NO_ROOM, asItIs)
  const opened = useMemo(() => (isHandout ? openCard(card) : withoutCovers(openCard(card))), [card, isHandout])
  const model = useMemo(() => fillRoom(opened, room), [opened, room])
  const size = getCardSize(opened)
  // A poll that isn't running has only its picture to show.
  const Renderer = CardRendererFactory.create(card.type === CARD_TYPE.POLL ? CARD_VIEW_MODE.THUMB : mode, card.type)
  const style = { '--ratio': size.width / size.height, '--highest': height && `${height}px` } as CSSProperties
  const urlPrefix = context === 'marketplace' ? AppConfig.getMarketplaceUrl() : itemData?.serverDomain
  return (
    <div ref={box} className={clsx('ov-card-previewer__card', isShapeless(opened) && 'mod-shapeless')} style={style}>
      {isHandout ? (
        <Suspense>
          <LearnerCardView isHandout questionData={{ card }} onNavigate={onNavigate} />
        </Suspense>
      ) : (
        room.width > 0 && <Renderer readOnly model={model} {...room} context={context} urlPrefix={urlPrefix} />
      )}
    </div>
  )
}

/** Here nobody could pull them aside. */
function withoutCovers(card: Card): Card {
  return { ...card, components: card.components.filter(({ type }) => type !== COMPONENT_TYPE.REVEALER) }
}
