/*
 * Carries out what the user picks for a drive item or a selection: editing, playing, liking,
 * deleting, protecting, featuring, printing and opening links. Handlers that are given the menu
 * report through `complete`, so its listeners can update what they show. Deleting, protecting and
 * featuring report after the server has agreed, whereas a like is reported ahead of the answer and
 * reported again if it fails. A selection is recognised by its `items`, and the service then gets
 * that list instead of the single item. Errors from these changes are caught here and worded by
 * `showRefusal`.
 */
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { FormActionMenu } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { PrintFrame } from '#ui-kit/media/PrintFrame.tsx'
import { builderRouteOf } from '../builderRoutes.ts'
import { kindLabel } from '../list/itemLabels.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { inBold, inQuotes } from '../notices.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { SubscriptionUrlService } from '../subscriptions/SubscriptionUrlService.ts'
import { askForClass, confirm, confirmSharedEdit, warnOfUses } from './questions.tsx'

/** One item, or a selection with its `items`. */
export type Subject = ListedItem & { items?: ListedItem[] }

/**
 * Just the two members that are used, so a test can pass a small object in place of a whole menu.
 */
type Menu = Pick<FormActionMenu, 'trigger' | 'EVENTS'>

/**
 * `details` is spread after `type`, so a `type` within it would win over the argument.
 */
export const complete = (menu: Menu, type: string, details: object) =>
  menu.trigger(menu.EVENTS.FORM_ACTION_COMPLETE, { type, ...details })

/**
 * An item without a builder route is left alone, with no question asked. Otherwise navigation
 * waits for `confirmSharedEdit` to answer true.
 */
export async function edit(item: Subject): Promise<void> {
  const route = builderRouteOf(item)
  if (route && (await confirmSharedEdit(item))) AppRouter.navigate(route)
}

export const deliver = (item: Subject) => playInClass(item, async () => item.objectId ?? '')

/** `prepare` gives the id of what is played, once a class is chosen. What else runs there stops, if the teacher agrees. */
export async function playInClass(
  { name = '', objectType = '' }: Partial<Pick<Subject, 'name' | 'objectType'>>,
  prepare: () => Promise<string>,
): Promise<void> {
  // Null means stop, whether the classes failed to load or no choice was made. An empty string is
  // a valid answer and goes on, hence the strict comparison with null below.
  const classId = await askForClass(name).catch((error: unknown) => {
    showRefusal(error, lang.drive.details.actions.classesError)
    return null
  })
  if (classId === null) return
  const objectId = await prepare()
  // Imported only at this point, so a cancelled question doesn't load it from here.
  const { openPresenter } = await import('#presenter/session/store/openPresenter.ts')
  await openPresenter({ objectId, objectType }, classId)
}

/** Shows at once what the user has meant, and takes it back when the server doesn't agree. */
export async function toggleLike(item: Subject, menu: Menu): Promise<void> {
  // Kept as the state to go back to. With an empty entry the count goes from 0 to 1, and back to 0
  // if the call fails.
  const { likesCount = 0, liked = false } = item.driveEntry ?? {}
  const show = (state: object) =>
    complete(menu, 'LIKE', { item: { ...item, driveEntry: { ...item.driveEntry, ...state } } })
  show({ likesCount: likesCount + (liked ? -1 : 1), liked: !liked })
  // `liked` still holds the state before the click, so it selects the opposite call.
  await ResourceProviderService[liked ? 'unlike' : 'like'](item).catch((failure) => {
    show({ likesCount, liked })
    // The reason for a refusal is that its author has taken the item back.
    showRefusal(failure, lang.core.errors.serverError, {
      [MESSAGE_KEYS.accessDenied]: lang.drive.list.deniedDescription,
    })
  })
}

export async function remove(item: Subject, menu: Menu): Promise<void> {
  if (await removeItem(item)) complete(menu, 'DELETE', { item, items: item.items })
}

/** Asks, and deletes an item or a selection. Tells whether it is gone. */
export async function removeItem(item: Subject, title?: string): Promise<boolean> {
  const { details, tree } = lang.drive
  const texts = details.delete
  const name = item.items ? item.name : inQuotes(item.name)
  const isFolder = item.objectType === 'CATEGORY' || item.objectType === 'MICRO_COMMUNITY'
  // A folder or a selection goes by its own name. A single file goes by its kind, and its quoted
  // name is put into the message separately.
  const subject = item.items || isFolder ? item.name : kindLabel(item.objectType)
  const folderMessage =
    tree.folder.deleteMsg + (item.sourceType === SOURCE_TYPES.USER_DRIVE ? tree.folder.deleteWarningMsg : '')
  const itemMessage = texts.confirmMessage + (item.sharedStatus === 'EVERYONE' ? texts.unsharingFromCommunity : '')
  // Outside a MICRO_COMMUNITY source everything counts as own work. Inside it only a file of the
  // user's own does; a folder brings the warning even for its owner.
  const isOwnWork = item.sourceType !== SOURCE_TYPES.MICRO_COMMUNITY || (item.authorAndOwner && !isFolder)
  // Awaited before the question is put, because the warning is part of its text.
  const warning = (isOwnWork ? '' : texts.workOfColleagues) + (await warnOfUses(item.items ?? [item]))
  const isSure = await confirm({
    title: title ?? stringFormat(texts.panelLbl, subject),
    msg:
      (item.items || isFolder
        ? stringFormat(isFolder ? folderMessage : texts.severalMessage, inBold(subject))
        : stringFormat(itemMessage, subject, inBold(name))) + warning,
    yesText: texts.deleteBtnLbl,
    noText: texts.cancelBtnLbl,
    isFinal: true,
  })
  if (!isSure) return false
  try {
    await ResourceProviderService.deleteResource(item.items ?? [item])
    return true
  } catch (error) {
    // Only the first error key decides. For a published item the error isn't handed on, just the
    // text that explains why it can't be deleted.
    const isPublished = errorKeysOf(error)[0] === 'drive.item.delete.denied.published'
    const published = isFolder || item.isFolder ? texts.publishedErrorFolder : texts.publishedErrorFile
    showRefusal(isPublished ? undefined : error, stringFormat(isPublished ? published : texts.error, name))
    return false
  }
}

export async function toggleProtection(item: Subject, menu: Menu): Promise<void> {
  // A selection can only be protected, never released, while a single item flips its state.
  const protectedState = Boolean(item.items) || !item.protectedItem
  try {
    if (item.items) await ResourceProviderService.protectResources(item.items)
    else await ResourceProviderService.saveProtectedState(protectedState, item.driveEntry?.id ?? item.id)
    // Reported once per item, unlike featuring, which reports a whole selection in one go.
    for (const one of item.items ?? [item]) complete(menu, 'PROTECT', { item: one, protectedState })
  } catch (error) {
    showRefusal(error, lang.drive.details.protectError)
  }
}

export async function toggleFeatured(item: Subject, menu: Menu): Promise<void> {
  // Three selected items are all sent as featured, whichever of them were so before; a single one
  // flips.
  const featured = Boolean(item.items) || !item.featured
  try {
    await ResourceProviderService.saveFeatured(
      (item.items ?? [item]).map(({ id }) => ({ categoryObjectId: id, featured })),
    )
    complete(menu, 'FEATURED', { item, featured })
  } catch (error) {
    showRefusal(error, lang.drive.details.featuredError)
  }
}

/** Prints the view that this tab of the preview shows. A student has only the one. */
export function printRubric({ objectId }: Subject, tab = 0): void {
  // Tab 0 is the teacher's view and a higher tab the student's, but a student gets the student's
  // view on tab 0 too.
  const view = tab > 0 || UserContext.isStudent() ? 'student' : 'teacher'
  // The view is rendered on its own, so it has to remove itself. The callback can name `frame`
  // because it runs after printing, when the constant has long been assigned.
  const frame: LegacyView = new LegacyView({
    _tplContent: () => (
      <PrintFrame
        printerUrl={`?#/print-rubric/${objectId}/nodecode?view=${view}`}
        printerWrapperClass="rubric-table"
        onEntityDidPrint={() => frame.destroy()}
      />
    ),
  })
  void frame.render()
}

/** The publisher of a subscribed page lets in only who brings the subscription's token. */
export async function openLink({ url = '', subscriptionInfo }: Subject): Promise<void> {
  if (!subscriptionInfo?.requiresAuthentication) return openInNewWindow(url)
  try {
    openInNewWindow(await SubscriptionUrlService.getOwnAddress(subscriptionInfo.productId, url))
  } catch (error) {
    showRefusal(error, lang.drive.details.subscriptionPreview.unavailable.message1)
  }
}

/**
 * A missing or empty address opens nothing. `noopener` keeps the new page from reaching this
 * window through `window.opener`.
 */
export function openInNewWindow(address?: string): void {
  if (address) window.open(address, '_blank', 'noopener')
}
