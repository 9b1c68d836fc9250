/*
 * Turns what is chosen in the builder's panels into edits of the lesson. Drive resources and
 * embeddables become card, lesson or component events, which go to the store's handlers, mostly by
 * way of sendEdit. Calculators leave that path early and are added as tools, while other resources
 * are first converted to card items. Copying a card to another lesson differs from the rest: it
 * waits until everything is saved, reports success or failure itself and closes the panel at the
 * end.
 */
import { convertDriveResourceForCard } from '#drive/services/convertDriveResourceForCard.ts'
import type { DriveResource } from '#drive/services/DriveResource.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { changeEvents } from '#lesson/commands/changeEvents.ts'
import { LESSON_EVENT } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { getOnSuccess, getRuntime } from '#lesson/model/actions/runtime.ts'
import type { Component, ComponentBlob } from '#lesson/model/Component.ts'
import { getCardSize, getLessonCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { NEW_PICTURE } from '#lesson/model/newPicture.ts'
import { findFreePlace, findRoom } from '#lesson/stage/geometry/findFreePlace.ts'
import type { BuilderStore } from './BuilderStore.ts'

const LINK_SIZE = { width: 320, height: 120 }

/** Puts a resource of the drive on the card that is being edited. */
export function insertResource(store: BuilderStore, resource: DriveResource): Promise<void> {
  // Stays undefined when no card is current; the event is sent all the same, with no card id in
  // it.
  const cardId = store.lessonManager.getCurrentCard()?.id
  if (isCalculator(resource)) return addCalculatorAsTool(store, resource, { cardId })
  return sendEdit(store.handleCardEvent, {
    type: CARD_EVENT.ADD_DRIVE_ITEM,
    data: { cardId, item: toCardItem(resource) },
  })
}

/**
 * No card id is passed, since the card is yet to be made: a calculator says so with its newCard
 * flag, other resources by the type of the lesson event.
 */
export function insertResourceInNewCard(store: BuilderStore, resource: DriveResource): Promise<void> {
  if (isCalculator(resource)) return addCalculatorAsTool(store, resource, { newCard: true })
  return store.sendLessonEvent({ type: LESSON_EVENT.ADD_DRIVE_ITEM_IN_NEW_CARD, data: { item: toCardItem(resource) } })
}

/** Changes the embeddable that was being edited, or adds one: in the middle of the card, or where the others leave room. */
export function saveEmbeddable(store: BuilderStore, blob: ComponentBlob, edited?: Component): void {
  const card = store.lessonManager.getCurrentCard()
  const room = getCardSize(card)
  // A link has a fixed size, anything else takes three quarters of the card each way. On a card of
  // 1000 × 600 that is 750 × 450, and the middle is then left 125, top 75.
  const size = blob.isLink ? LINK_SIZE : { width: room.width * 0.75, height: room.height * 0.75 }
  const middle = { left: (room.width - size.width) / 2, top: (room.height - size.height) / 2 }
  // A link has to stay readable; a page may be smaller.
  const place = card && (blob.isLink ? findFreePlace(card, size, middle) : findRoom(card, size))
  // The place comes last, so a width or height that it brings replaces the wanted one. Without a
  // card, or when no place is found, the middle is used.
  const styles = { ...size, ...(place ?? middle) }
  const component = { type: COMPONENT_TYPE.EMBEDDABLE, styles, blob, _focusOnCreate: true }
  // An edited embeddable keeps its styles: the size and place worked out above count only for a
  // new one. The new blob is laid over the old, so fields that the form doesn't set survive.
  const events = edited
    ? changeEvents(card?.id, [edited], [{ ...edited, blob: { ...edited.blob, ...blob } }])
    : [{ type: COMPONENT_EVENT.CREATE, data: { cardId: card?.id, component } }]
  for (const event of events) void sendEdit(store.handleComponentEvent, event)
}

/** The panel stays open when it fails. */
export async function copyCardToLesson(
  store: BuilderStore,
  card: Card,
  target: { id: string; name: string },
  copyAssessment: boolean,
): Promise<void> {
  const texts = lang.lesson.builder
  try {
    // The server copies the card as it has it.
    if (!(await store.saveAll())) throw new Error('The card has changes that are not saved.')
    // Awaited here without sendEdit, so that a rejection lands in the catch below, together with
    // the error for unsaved changes.
    await store.handleCardEvent({ type: CARD_EVENT.ADD_TO_LESSON, data: { card, lessonId: target.id, copyAssessment } })
  } catch (error) {
    ErrorLog.error('panelEdits -> copyCardToLesson', error)
    showNotice({ type: 'error', text: texts.cardCopyFailed, timeout: 0 })
    return
  }
  const action = { text: texts.goToLesson, onClick: () => AppRouter.navigate(`/${ROUTES.PLANNER}/${target.id}`) }
  // The card that one leads to may not be there.
  const hasGoal = card.components.some((one) => getOnSuccess(getRuntime(one)).some(({ cardId }) => cardId))
  // The hint about buttons is added only if the success action of some component on the card names
  // a card id, as that id points into the lesson from which the card was copied.
  const text = `${texts.cardCopySuccessMessage}${target.name}. ${hasGoal ? `${texts.checkButtons} ` : ''}`
  showNotice({ type: 'success', text, timeout: 0, action })
  store.closePanel()
}

const isCalculator = ({ componentType }: DriveResource) => componentType === 'GRAPH_CALCULATOR'

function addCalculatorAsTool(
  store: BuilderStore,
  resource: DriveResource,
  where: { cardId?: string; newCard?: boolean },
) {
  // A calculator is given the size of the lesson's cards, not one of its own.
  const styles = getLessonCardSize(store.lessonManager.lesson)
  // The address of the drive entry wins; the resource's own is used only when the entry or its
  // address is missing.
  const item = { toolType: 'calculator', url: resource.driveEntry?.url ?? resource.url, styles, newCard: where.newCard }
  return sendEdit(store.handleCardEvent, { type: CARD_EVENT.ADD_TOOL_ITEM, data: { cardId: where.cardId, item } })
}

function toCardItem(resource: DriveResource): object {
  // The converted type is taken out and put back under two names, componentType and resourceType,
  // so the item has no plain type field. Only images get starting styles.
  const { type, ...item } = convertDriveResourceForCard(resource)
  const styles = type === COMPONENT_TYPE.IMAGE ? NEW_PICTURE : undefined
  return { ...item, componentType: type, resourceType: type, styles }
}
