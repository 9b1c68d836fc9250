import './learner-card.css'
import clsx from 'clsx'
import { Component, createRef, type ReactNode, type Ref, Suspense } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { LocalLessonEditingController } from '../../commands/LocalLessonEditingController.ts'
import { LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { EditHandlers } from '../../commands/sendEdit.ts'
import type { EditData, EditEvent } from '../../editing/EditEvent.ts'
import { commitPossible } from '../../editing/operations/changeHistory.ts'
import { COMPONENT_TRIGGER, getRuntime } from '../../model/actions/runtime.ts'
import { hasExclusiveContent } from '../../model/cardKinds.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import type { Card, NewCard } from '../../model/Lesson.ts'
import { diffCards } from '../../model/messages/diffLessons.ts'
import type { LessonMessage } from '../../model/messages/LessonMessage.ts'
import { openCard } from '../../model/storedForm.ts'
import { CardStage } from './CardStage.tsx'
import { enlargeTools, shrinkTools } from './enlargeTools.ts'
import { fillRoom } from './fillRoom.ts'
import { guests } from './guests.ts'
import { CARD_VIEW_MODE } from './modes.ts'
import { showInStores } from './showInStores.ts'
import { ToolCardContainer } from './ToolCardContainer.tsx'

export interface LearnerCardViewProps {
  /** Its `card` is taken once for each question; from then on the student's work lives here. */
  questionData: { id?: string; card?: NewCard | null }
  /** What the student has done on the card before, on another showing of it. */
  work?: readonly LessonMessage[]
  readOnly?: boolean
  /** It lies on a page that scrolls, where nothing is kept: only its buttons and covers work. */
  isHandout?: boolean
  /** A button on the card leads to another one. */
  onNavigate?: (way: EditData) => unknown
  /** No photo may be added there. */
  isAssessment?: boolean
  /** The teacher has sent it to the class. A card that is neither answers a poll, whose upload takes its photos. */
  isShared?: boolean
  wrapperCls?: string
  /** With the whole card, at once after each change of the student's; with nothing once it is as it was begun. */
  onResponseDidChange?: (card: Card | undefined) => unknown
}

export interface LearnerToolbarProps extends Required<EditHandlers> {
  includeCameraTool: boolean
  isPoll: boolean
  /** The teacher has asked for a drawing. */
  isQuestion: boolean
}

/** A card on which a student answers by drawing, typing and arranging. */
export function LearnerCardView(props: LearnerCardViewProps) {
  const { questionData, readOnly, wrapperCls } = props
  const { id, card } = questionData
  return (
    <div className={clsx('ov-learner-card', wrapperCls)}>
      {readOnly ? (
        <CardRoom card={card}>
          <CardStage readOnly mode={CARD_VIEW_MODE.STATIC} cards={[toWorkingCard(card)]} />
        </CardRoom>
      ) : (
        <Workbench key={`${id ?? card?.id} ${Boolean(card)}`} {...props} />
      )}
    </div>
  )
}

export default LearnerCardView

interface CardRoomProps {
  card?: NewCard | null
  ref?: Ref<HTMLDivElement>
  children: ReactNode
}

function CardRoom({ card, ref, children }: CardRoomProps) {
  const { width, height } = getCardSize(card)
  return (
    <div ref={ref} className="ov-learner-card__room mod-no-focus" style={{ aspectRatio: `${width} / ${height}` }}>
      {children}
    </div>
  )
}

/** Edits the card as the only one of a lesson that never leaves the page. */
class Workbench extends Component<LearnerCardViewProps> {
  private controller: LocalLessonEditingController | undefined
  private readonly base = this.props.questionData.card
  /** What showing the card does to it is no answer yet. */
  private hasWorked = false
  private known: Card | undefined
  private begun: Card | undefined
  private readonly room = createRef<HTMLDivElement>()
  private readonly observer = new ResizeObserver(() => this.fillRoom())

  override componentDidMount(): void {
    const { isHandout, isShared } = this.props
    const card = toWorkingCard(isHandout ? withAllAnchored(this.base) : this.base)
    const segment = openCard({ id: card.segment?.id, type: CARD_TYPE.SEGMENT, ordinal: 0 })
    const lesson = { id: generateHouseId(), cards: [segment, card] }
    this.controller = new LocalLessonEditingController({ lesson, onChange: this.handleLessonDidChange })
    this.controller.setDefaultCardSelection()
    LessonToolStore.reset()
    this.handleLessonDidChange()
    // A question has done so, unless it is a teacher who tries it.
    if (isShared && this.known) enlargeTools(this.known)
    this.goOn()
    this.observer.observe(this.room.current!)
  }

  private fillRoom(): void {
    const { controller } = this
    const card = controller?.getCurrentCard()
    if (!card || !(this.props.isShared || this.props.isHandout)) return
    const { clientWidth: width, clientHeight: height } = this.room.current!
    const messages = diffCards(card, fillRoom(card, { width, height }))
    if (messages.length > 0) controller!.operate(() => commitPossible(controller!, messages), { step: null })
  }

  /** A reset still leads back to the card as the teacher has sent it. */
  private goOn(): void {
    const { controller } = this
    const { work = [] } = this.props
    if (!controller || work.length === 0) return
    this.hasWorked = true
    controller.operate(() => commitPossible(controller, work), { step: null })
  }

  override componentWillUnmount(): void {
    this.observer.disconnect()
    if (this.props.isShared) shrinkTools()
    this.controller?.destroy()
    this.controller = undefined
  }

  private readonly handleLessonDidChange = (): void => {
    if (!this.controller) return
    this.fillRoom()
    const card = this.controller.getCurrentCard()
    const isChanged = card?.components !== this.known?.components || card?.styles !== this.known?.styles
    this.known = card
    this.takeTools()
    this.forceUpdate()
    if (!this.hasWorked) this.begun = card
    if (!card || !isChanged || !this.hasWorked) return
    if (this.begun && showsSame(card, this.begun)) this.props.onResponseDidChange?.(undefined)
    else this.report(card)
  }

  private report({ id, styles, components }: Card): void {
    this.props.onResponseDidChange?.({ ...this.base, id, styles, components } as Card)
  }

  /** A page may show several questions; the tools work on the card that was touched last. */
  private readonly takeTools = (): void => {
    if (this.controller) showInStores(this.controller)
  }

  private readonly handlers: Required<EditHandlers> = {
    onCardEvent: (event) =>
      event.type === CARD_EVENT.NAVIGATE
        ? this.props.onNavigate?.(event.data ?? {})
        : this.controllerFor(event)?.handleCardEvent(event),
    onComponentEvent: async (event) => {
      // To play the card's game is to answer, though it changes nothing on the card.
      if (event.type !== COMPONENT_TYPE.LEARNINGACTIVITY) return this.controllerFor(event)?.handleComponentEvent(event)
      if (this.known) this.report(this.known)
    },
  }

  private controllerFor({ skipHistory }: EditEvent) {
    this.hasWorked ||= !skipHistory
    return this.controller
  }

  override render(): ReactNode {
    const { isHandout, isAssessment, isShared } = this.props
    const { LearnerToolbar } = guests
    const card = this.known
    return (
      <div className="ov-learner-card__workbench" onPointerDownCapture={this.takeTools} onFocusCapture={this.takeTools}>
        <Suspense>
          {/* A game has no use for the tools, and needs their room on a phone. */}
          {!isHandout && !hasExclusiveContent(this.base) && (
            <LearnerToolbar
              {...this.handlers}
              includeCameraTool={!isAssessment}
              isPoll={!isAssessment && !isShared}
              isQuestion={!isShared}
            />
          )}
        </Suspense>
        <CardRoom ref={this.room} card={this.base}>
          <CardStage
            {...this.handlers}
            reportsAtOnce
            preventUnknownStageDrag={!isHandout}
            mode={CARD_VIEW_MODE.LEARNER}
            // A handout has no tools, and several may be in sight, each in its own size.
            CardContainer={isHandout ? undefined : ToolCardContainer}
            cards={[card]}
            selectedCard={card}
            selectedComponents={this.controller?.getCurrentComponents()}
          />
        </CardRoom>
      </div>
    )
  }
}

/** A text box that was opened and left empty is no work. */
function showsSame(one: Card, other: Card): boolean {
  const [seen, before] = [one, other].map(({ components }) => components.filter((component) => !isEmptyText(component)))
  return (
    one.styles === other.styles && seen!.length === before!.length && seen!.every((each, at) => each === before![at])
  )
}

function isEmptyText({ type, blob }: Card['components'][number]): boolean {
  const isText = type === COMPONENT_TYPE.TEXT
  return isText && !String(blob.content ?? '').replace(/<\/?(p|div|span|br)\b[^>]*>|&nbsp;|\s/g, '')
}

/** A piece that could be dragged would be back at its old place with the next look at the card. */
function withAllAnchored(card?: NewCard | null): NewCard {
  const components = card?.components?.map((component) => {
    if (component.type === COMPONENT_TYPE.REVEALER) return component
    const { trigger, restrictors, ...actions } = getRuntime(component)
    const button = trigger?.type === COMPONENT_TRIGGER.CLICK && { trigger }
    return {
      ...component,
      blob: { ...component.blob, actions: { ...actions, ...button, restrictors: { ...restrictors, anchor: true } } },
    }
  })
  return { ...card, components }
}

/** Whatever the card was where it came from, here it is an ordinary one. */
function toWorkingCard(card?: NewCard | null): Card {
  const place = { type: CARD_TYPE.TEACHER, ordinal: 1, segment: { id: 'answers' }, teacherCard: null, tracks: [] }
  return openCard({ ...card, id: card?.id ?? 'answer', ...place })
}
