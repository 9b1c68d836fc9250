import './polling-card.css'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonSessionStore } from '#lesson/commands/lessonToolStores.ts'
import type { Point } from '#lesson/model/Component.ts'
import { registerPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import type { RendererProps } from '#lesson/stage/card/renderers/CardRendererFactory.ts'
import type { QuestionSession } from '../../session/sessionRecords.ts'
import { loadFromShell, PollRecords } from '../service/PollRecords.ts'
import { besideStrip } from './canvas/besideStrip.ts'
import { CanvasState } from './canvas/CanvasState.ts'
import { CanvasView } from './canvas/CanvasView.ts'
import { PollPlaceholder } from './canvas/PollPlaceholder.tsx'
import { type Anchor, BUBBLE_TYPES, type BubbleRecord } from './model/BubbleRecord.ts'
import { buildComponents, keepUnchanged, listPollIds } from './model/buildComponents.ts'
import { CardEdits, type EditedCard } from './model/CardEdits.ts'
import { findLatest } from './model/findLatest.ts'
import { findClosestFreeGridSpace } from './model/grid.ts'
import { boxOf, spreadBubbles } from './model/spreadBubbles.ts'
import { PollingCardManager } from './PollingCardManager.tsx'
import { PollNews } from './PollNews.tsx'

/** With its own card above it, a poll is looked at from so much higher. */
const RISE_FOR_CARD = 75

export interface PollingCardProps extends RendererProps {
  isInPresenterPreviewMode?: boolean
}

/** A card that gathers the answers to its polls as bubbles on a large canvas, where the teacher arranges them. */
export const PollingCard = observer(function PollingCard(props: PollingCardProps) {
  const { model, width, height, style, isLocalApp, pollingShowNames = false, onComponentEvent } = props
  const { activity, onPollStart } = readSession(props)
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
  useSizeOf(element, canvas.view)
  // Before the page's lesson controller goes, which it does when the whole page is left.
  useLayoutEffect(() => () => canvas.closeNote(), [canvas])
  useEffect(() => registerPendingChanges(canvas.saveNote), [canvas])

  const isComplete = pollIds.every((id) => records.pollDataById.has(id) || records.goneIds.has(id))
  const unplaced = isComplete && !isPreviewMode ? content.anchors.filter(({ positioned }) => positioned === false) : []
  const placed = content.anchors.filter(({ positioned }) => positioned !== false)
  const running = placed.find(({ pollId }) => pollId === activity?.id)
  usePlacing(unplaced, canvas.view, edits)
  const latest = running ?? findLatest(placed, records.pollDataById, built.bubbles)
  useLookingAt(latest, running !== undefined, canvas)
  useRoomFor(latest, content.bubbles, canvas.view, { showNames: pollingShowNames, isWhiteboard: props.isWhiteboard })

  const isEmpty = content.bubbles.every(({ type }) => type === BUBBLE_TYPES.POLL_CARD)
  const isGone = pollIds.length > 0 && isEmpty && pollIds.every((id) => records.goneIds.has(id))
  const runningPoll = running && records.pollDataById.get(running.pollId)
  const latestPoll = latest && records.pollDataById.get(latest.pollId)
  const isAwaited = Boolean((runningPoll || latestPoll?.isAwaited) && !latestPoll?.responses?.length)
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
        disableSecondaryPolls={Boolean(props.isInPresenterPreviewMode || !onPollStart)}
        pollPlaceholder={<PollPlaceholder active={isAwaited} pollBubble={latest} sessionActivity={latestPoll} />}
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

/** The stage hands both on without knowing them. The whiteboard's has neither: its session is in another window. */
function readSession({ isWhiteboard, pollingSessionActivity, onPollStart, model }: PollingCardProps) {
  const activity = isWhiteboard ? LessonSessionStore.sessionActivity : pollingSessionActivity
  const startInShell: EditedCard['onPollStart'] = (request, card) =>
    DesktopBridge.startPollFromWhiteboard?.(request, card, model?.ordinal)
  return {
    activity: activity as QuestionSession | null | undefined,
    onPollStart: isWhiteboard && !onPollStart ? startInShell : (onPollStart as EditedCard['onPollStart']),
  }
}

function usePollRecords(pollIds: string[], activity: QuestionSession | null | undefined, isLocalApp = false) {
  const [records] = useState(
    () => new PollRecords(isLocalApp && DesktopBridge.isDesktopApp() ? loadFromShell : undefined),
  )
  const wanted = JSON.stringify(pollIds)
  useLayoutEffect(() => records.follow(activity), [records, activity])
  useEffect(() => records.keepUp(), [records])
  useEffect(() => {
    const read = () => void records.require(JSON.parse(wanted))
    read()
    ConnectionManager.addListener(ConnectionManager.EVENTS.RECONNECTED, read)
    return () => ConnectionManager.removeListener(ConnectionManager.EVENTS.RECONNECTED, read)
  }, [records, wanted])
  return records
}

function useSizeOf(element: RefObject<HTMLElement | null>, view: CanvasView): void {
  useLayoutEffect(() => {
    const card = element.current!
    const measure = () => view.resize({ width: card.offsetWidth, height: card.offsetHeight })
    const watch = new ResizeObserver(measure)
    watch.observe(card)
    measure()
    return () => watch.disconnect()
  }, [element, view])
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
function useLookingAt(anchor: Anchor | undefined, isRunning: boolean, canvas: CanvasState): void {
  const lookedAt = useRef<string>(undefined)
  const look = useEffectEvent(() => {
    if (!anchor || (lookedAt.current === anchor.id && !isRunning)) return
    lookedAt.current = anchor.id
    // Its bubble may be out of sight from now on.
    canvas.closeMenu()
    canvas.view.lookAt(middleOf(anchor))
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: not whenever the teacher moves the poll
  useLayoutEffect(() => look(), [anchor?.id, anchor?.hasPollCard, isRunning])
}

/** All answers are in sight, wherever the teacher has not put them somewhere else. */
function useRoomFor(
  anchor: Anchor | undefined,
  bubbles: readonly BubbleRecord[],
  view: CanvasView,
  { showNames, isWhiteboard }: { showNames: boolean; isWhiteboard?: boolean },
): void {
  const isUnmoved = ({ type, componentId }: BubbleRecord) => !componentId || type === BUBBLE_TYPES.OVERVIEW
  const unmoved = bubbles.filter((bubble) => bubble.pollId === anchor?.pollId && isUnmoved(bubble))
  const boxes = unmoved.map((bubble) => {
    const box = boxOf(bubble, view.sizes.get(bubble.id))
    if (!isWhiteboard || !anchor || bubble.type !== BUBBLE_TYPES.OVERVIEW) return box
    return besideStrip(box, middleOf(anchor), view.size, view.largestScale)
  })
  const makeRoom = useEffectEvent(() => {
    const isDrawn = unmoved.some(({ type }) => type === BUBBLE_TYPES.CREATIVE_RESPONSE)
    if (anchor) view.makeRoom(`${anchor.pollId} ${showNames}`, middleOf(anchor), boxes, isDrawn ? 'drawings' : 'words')
  })
  const drawn = JSON.stringify(boxes)
  // biome-ignore lint/correctness/useExhaustiveDependencies: not whenever the teacher moves the poll
  useLayoutEffect(() => makeRoom(), [anchor?.pollId, showNames, drawn])
}

function middleOf({ x, y, hasPollCard }: Anchor): Point {
  return { x, y: y - (hasPollCard ? RISE_FOR_CARD : 0) }
}
