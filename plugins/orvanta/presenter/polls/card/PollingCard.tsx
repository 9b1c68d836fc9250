import './polling-card.css'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { Point } from '#lesson/model/Component.ts'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import type { RendererProps } from '#lesson/stage/card/renderers/CardRendererFactory.ts'
import type { QuestionSession } from '../../session/sessionRecords.ts'
import { countOptions } from '../service/countAnswers.ts'
import type { PollRecord } from '../service/PollRecord.ts'
import { usePollRecords } from '../service/PollRecords.ts'
import { widthOfBars } from './bubbles/barWidths.ts'
import { AskedAbout } from './canvas/AskedAbout.tsx'
import { CanvasState } from './canvas/CanvasState.ts'
import { CanvasView, SEEN } from './canvas/CanvasView.ts'
import { PollPlaceholder } from './canvas/PollPlaceholder.tsx'
import { type Anchor, BUBBLE_TYPES, type BubbleRecord } from './model/BubbleRecord.ts'
import { buildComponents, keepUnchanged, listPollIds } from './model/buildComponents.ts'
import { CardEdits, type EditedCard } from './model/CardEdits.ts'
import { findLatest } from './model/findLatest.ts'
import { FIRST_ANSWERS, findClosestFreeGridSpace } from './model/grid.ts'
import { boxOf, boxOfAsked, isFree, spreadBubbles } from './model/spreadBubbles.ts'
import { PollingCardManager } from './PollingCardManager.tsx'
import { PollNews } from './PollNews.tsx'

/** In the desktop shell the class session's strip, with a poll on it, lies over a corner of the board. */
const BELOW_STRIP = { top: 258, bottom: 0 }
/** Over the whiteboard also the tools do. */
const ON_WHITEBOARD = { ...BELOW_STRIP, bottom: 88 }

/** A card that gathers the answers to its polls as bubbles on a large canvas, where the teacher arranges them. */
export const PollingCard = observer(function PollingCard(props: RendererProps) {
  const { model, width, height, style, isLocalApp, pollingShowNames = false, onComponentEvent } = props
  const activity = LessonSessionStore.sessionActivity as QuestionSession | null | undefined
  // The stage hands it on without knowing what a poll is.
  const onPollStart = props.onPollStart as EditedCard['onPollStart']
  const isPreviewMode = Boolean(props.isPreviewMode || props.readOnly || !onComponentEvent)
  const components = model?.components ?? []
  const element = useRef<HTMLDivElement>(null)
  const [edits] = useState(() => new CardEdits())
  const [canvas] = useState(() => new CanvasState(new CanvasView(), edits))
  const pollIds = listPollIds(components)
  const records = usePollRecords(pollIds, activity, isLocalApp)

  const built = buildComponents(components, records.pollDataById)
  const { sizes } = canvas.view
  const spread = spreadBubbles(built.bubbles, sizes, canvas.shown)
  const content = { ...built, bubbles: keepUnchanged(canvas.content.bubbles, spread) }
  // A bubble that is drawn for the first time has no size yet, and so no place of its own.
  const shown = new Map(
    content.bubbles.flatMap(({ id, x, y }, index) => {
      const size = sizes.get(id)
      return size ? [[id, { x, y, home: built.bubbles[index]!, ...size }] as const] : []
    }),
  )
  useLayoutEffect(() => {
    edits.setCard({ ...props, onPollStart })
    Object.assign(canvas, { content, isPreviewMode, shown })
  })
  useSizeOf(element, canvas.view, props.isWhiteboard)
  // Before the page's lesson controller goes, which it does when the whole page is left.
  useLayoutEffect(() => () => canvas.closeNote(), [canvas])
  useEffect(() => registerPendingChanges(canvas.saveNote), [canvas])

  const isComplete = pollIds.every((id) => records.pollDataById.has(id) || records.goneIds.has(id))
  const unplaced = isComplete && !isPreviewMode ? content.anchors.filter(({ positioned }) => positioned === false) : []
  const placed = content.anchors.filter(({ positioned }) => positioned !== false)
  const running = placed.find(({ pollId }) => pollId === activity?.id)
  usePlacing(unplaced, canvas.view, edits)
  const latest = running ?? findLatest(placed, records.pollDataById, built.bubbles)
  useLookingAt(latest, canvas)

  const isEmpty = content.bubbles.every(({ type }) => type === BUBBLE_TYPES.POLL_CARD)
  const isGone = pollIds.length > 0 && isEmpty && pollIds.every((id) => records.goneIds.has(id))
  const runningPoll = running && records.pollDataById.get(running.pollId)
  const latestPoll = latest && records.pollDataById.get(latest.pollId)
  const isAwaited = Boolean((runningPoll || latestPoll?.isAwaited) && !latestPoll?.responses?.length)
  useRoomFor(latest, content.bubbles, canvas.view, {
    showNames: pollingShowNames,
    poll: latestPoll,
  })
  const readable = pollIds.filter((id) => !records.goneIds.has(id))
  const ended = running ? [] : readable.flatMap((id) => records.pollDataById.get(id) ?? [])
  const isUnanswered =
    isComplete && ended.length > 0 && ended.every((poll) => !poll.isAwaited && !poll.responses?.length)
  return (
    <div
      ref={element}
      className="polling-card"
      style={{ width, height, ...style }}
      data-unfinished={!isComplete || undefined}
    >
      <PollingCardManager
        {...{ ...content, canvas, isPreviewMode }}
        showNames={pollingShowNames}
        disableSecondaryPolls={!onPollStart}
        pollPlaceholder={
          <>
            {placed.map(
              (anchor) => anchor.asked && <AskedAbout key={anchor.id} {...{ anchor, canvas }} asked={anchor.asked} />,
            )}
            <PollPlaceholder active={isAwaited} pollBubble={latest} sessionActivity={latestPoll} />
          </>
        }
      />
      {runningPoll && !isPreviewMode && <PollNews key={runningPoll.id} poll={runningPoll} />}
      {(isGone || isUnanswered) && (
        <div className="poll-error-wrapper">
          <p className="help-block">{isGone ? lang.pollingCard.pollGone : lang.presenter.pollresults.nobodyAnswered}</p>
        </div>
      )}
      {records.failedIds.size > 0 && (
        <div className="poll-error-wrapper">
          <p role="alert" className="help-block error active p-icon-warning">
            {lang.pollingCard.pollFetchError}
          </p>
        </div>
      )}
    </div>
  )
})

export default PollingCard

function useSizeOf(element: RefObject<HTMLElement | null>, view: CanvasView, isWhiteboard = false): void {
  useLayoutEffect(() => {
    const card = element.current!
    const measure = () => {
      const { offsetWidth: width, offsetHeight: height } = card
      const isBelowStrip = DesktopBridge.isEmbeddedInsideDesktop() && width >= innerWidth
      view.resize({ width, height }, isWhiteboard ? ON_WHITEBOARD : isBelowStrip ? BELOW_STRIP : undefined)
    }
    const watch = new ResizeObserver(measure)
    watch.observe(card)
    measure()
    return () => watch.disconnect()
  }, [element, view, isWhiteboard])
}

/** A poll without a place gets the free block that is nearest to the middle, once all else is drawn. */
function usePlacing(unplaced: readonly Anchor[], view: CanvasView, edits: CardEdits): void {
  const place = useEffectEvent(() => {
    const free = findClosestFreeGridSpace({ x: 0, y: 0 }, view.measureBubbles())
    for (const anchor of unplaced) void edits.onPollPlaced(anchor, free)
    view.lookAt(free)
  })
  const ids = unplaced.map(({ id }) => id).join()
  useEffect(() => void (ids && place()), [ids])
}

/** The view begins at the latest poll, goes to each that starts, and back from one that ends without an answer. */
function useLookingAt(anchor: Anchor | undefined, canvas: CanvasState): void {
  const look = useEffectEvent(() => {
    if (!anchor) return
    // Its bubble may be out of sight from now on.
    canvas.closeMenu()
    canvas.view.lookAt({ x: anchor.x, y: anchor.y })
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: not whenever the teacher moves the poll
  useLayoutEffect(() => look(), [anchor?.id])
}

/**
 * All answers are in sight, the place where they come, and what the poll was asked about. What the teacher has put near them
 * is when the poll is looked at first; later moves leave the view as it is.
 */
function useRoomFor(
  anchor: Anchor | undefined,
  bubbles: readonly BubbleRecord[],
  view: CanvasView,
  { showNames, poll }: { showNames: boolean; poll?: PollRecord },
): void {
  const { x = 0, y = 0, pollId } = anchor ?? {}
  const own = bubbles
    .filter((bubble) => (bubble.pollId ?? pollId) === pollId)
    .map((bubble) => ({ ...bubble, x: bubble.x - x, y: bubble.y - y }))
  const isUnmoved = (bubble: BubbleRecord) => isFree(bubble) || bubble.type === BUBBLE_TYPES.OVERVIEW
  const isNear = (place: Point) => Math.abs(place.x) < SEEN.width / 2 && Math.abs(place.y) < SEEN.height / 2
  const toBox = (bubble: BubbleRecord) => boxOf(bubble, view.sizes.get(bubble.id))
  const listBoxes = () => {
    const boxes = own.filter(isUnmoved).flatMap((bubble) => {
      const box = toBox(bubble)
      // With room above and below for each answer, the question stays at its height while they come.
      return isFree(bubble) ? [box, { ...box, top: -box.bottom, bottom: -box.top }] : [box]
    })
    if (anchor?.type === BUBBLE_TYPES.SEED) boxes.push(boxOf({ x: 0, y: 0 }, FIRST_ANSWERS))
    else if (anchor && poll) boxes.push(boxOf({ ...anchor, x: 0, y: 0 }, sizeOfBars(poll, showNames)))
    if (anchor?.asked) boxes.push(boxOfAsked({ ...anchor, x: 0, y: 0 }))
    return boxes
  }
  const isMeasured = own.every(({ id }) => view.sizes.has(id))
  const makeRoom = useEffectEvent(() => {
    if (!isMeasured) return
    // Without their names, bubbles are smaller from now on.
    view.measureAnew()
    const isDrawn = own.some(({ type }) => type === BUBBLE_TYPES.CREATIVE_RESPONSE)
    const of = anchor?.type === BUBBLE_TYPES.OVERVIEW ? 'bars' : isDrawn ? 'drawings' : 'words'
    const moved = own.filter((bubble) => !isUnmoved(bubble) && isNear(bubble)).map(toBox)
    view.makeRoom(`${pollId} ${showNames}`, listBoxes(), { moved, of })
  })
  const drawn = JSON.stringify(listBoxes())
  // biome-ignore lint/correctness/useExhaustiveDependencies: not whenever the teacher moves something
  useLayoutEffect(() => makeRoom(), [pollId, showNames, drawn, isMeasured])
}

/** Whether or not anybody has answered yet. */
function sizeOfBars(poll: PollRecord, showNames: boolean): Size {
  return { width: widthOfBars(countOptions(poll), showNames), height: 192 }
}
