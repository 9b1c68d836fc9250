/*
 * Builds the table of actions for drive items, each with a label, an icon, a test and either a
 * handler or a panel. `rows` describes them for a single item; `actionSet` turns them into the
 * menu's format and extends each test to a selection. The tests combine the item's `rights`, type
 * and source with the user's permissions and the school's settings. They run when the menu asks,
 * not when the table is built, so one table serves any number of items.
 */
import { DRIVE_CONSTANTS, SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang as texts } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { FormActionMenu, ItemAction } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { builderRouteOf, mayBuild, mayPresent } from '../builderRoutes.ts'
import { AddToResourcesPanel } from '../choosers/AddToResourcesPanel.tsx'
import { MovePanel } from '../choosers/MovePanel.ts'
import { driveParts } from '../driveParts.ts'
import type { ListedItem } from '../list/prepareItem.ts'
import { isOfKind } from '../services/componentTypes.ts'
import type { DriveRights } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import * as handlers from './actionHandlers.tsx'
import { DriveItemForm } from './DriveItemForm.tsx'
import { canDownload, downloadItem } from './download.ts'
import { MicroCommunityShareForm } from './MicroCommunityShareForm.tsx'
import { showRoutingWindow } from './questions.tsx'
import { ResourceCommentsView } from './ResourceCommentsView.tsx'
import { SharePanel } from './SharePanel.tsx'

type Subject = handlers.Subject
export type ActionId = keyof typeof DRIVE_CONSTANTS.ITEM_ACTIONS

export interface DriveItemAction extends ItemAction {
  /** It can be done with several items at once, if each of them is capable of it. */
  multiple?: boolean
  /** For a panel of another area, in the place of `actionClass`. */
  loadActionClass?: () => Promise<ViewClass>
}

/**
 * A row as it is written in the table below. `actionSet` renames `text` and `icon` and wraps
 * `capable`; the remaining fields pass through unchanged.
 */
interface Row extends Pick<DriveItemAction, 'actionClass' | 'loadActionClass' | 'multiple'> {
  text: string | ((item: Subject) => string)
  icon: string
  /** Asked about one item. */
  capable: (item: ListedItem) => unknown
  handler?: (item: Subject, menu: FormActionMenu) => unknown
}

/**
 * Makes a test for one right. An item without `rights` yields undefined, which counts as not
 * allowed.
 */
const may = (right: keyof DriveRights) => (item: ListedItem) => item.rights?.[right]
/**
 * Separates `COPY` from `ADD`: both open the same panel, but an item that is held already is
 * copied, and one from elsewhere is added. No item is offered both.
 */
const isHeld = ({ sourceType }: ListedItem) =>
  sourceType === SOURCE_TYPES.USER_DRIVE || sourceType === SOURCE_TYPES.MICRO_COMMUNITY
const isListed = ({ sharedStatus }: ListedItem) => sharedStatus === 'EVERYONE'
const isFolder = ({ objectType }: ListedItem) => isOfKind(objectType, 'CATEGORY', 'SHAREDCATEGORY')
const isKeeper = () => UserStore.hasPermission('COMMUNITY_ADMIN')
/**
 * A count of 0 still qualifies, because only an undefined `likesCount` means that the item can't
 * be liked. Students are offered neither likes nor comments.
 */
const isSociable = ({ driveEntry }: ListedItem) => driveEntry?.likesCount !== undefined && !UserContext.isStudent()

/** What can be done with the drive's items, in the order of the menu. What the server allows decides what is offered. */
function rows({ actions, publish }: typeof texts.drive.details): Record<ActionId, Row> {
  // Two types occur in two spellings, with and without an underscore, and both need an entry. A
  // type that is missing here gets the general label for editing.
  const editTexts: Record<string, string> = {
    LESSON: actions.editLesson,
    ASSIGNMENT: actions.editAssignment,
    ASSESSMENT: actions.editAssessment,
    ACTIVITYBANK: actions.editItemBank,
    LEARNINGPACK: actions.editLearningPack,
    LEARNING_PACK: actions.editLearningPack,
    NOTEBOOK: actions.editNotebook,
    RUBRIC: actions.editRubric,
    BEHAVIORAL_BADGE: actions.editBadge,
    LEARNINGACTIVITY: actions.editLearningActivity,
    LEARNING_ACTIVITY: actions.editLearningActivity,
  }
  return {
    EDIT: {
      text: ({ objectType }) => editTexts[objectType] ?? actions.edit,
      icon: 'pencil',
      // The right alone isn't enough: there must also be a builder for the item, and the user must
      // be allowed to use it for this type.
      capable: (item) => item.rights?.edit && builderRouteOf(item) && mayBuild(item.objectType),
      handler: handlers.edit,
    },
    ADD: {
      text: actions.add,
      icon: 'plus',
      multiple: true,
      // Where `rights` are known, `copy` decides. Where they are missing altogether, everything
      // but a folder can be added.
      capable: (item) => !isHeld(item) && (item.rights ? item.rights.copy : !isFolder(item)),
      actionClass: AddToResourcesPanel,
    },
    OPEN: {
      text: (item) => (item.isFolder ? actions.open : actions.openLink),
      icon: 'arrow-right',
      // Covers two cases that the label and the handler tell apart by `isFolder`: a folder is
      // opened by the menu's owner, an external web page as a link.
      capable: (item) => item.isFolder || (item.componentType === 'WEBPAGE' && item.external),
      handler: (item, menu) => (item.isFolder ? handlers.complete(menu, 'OPEN', { item }) : handlers.openLink(item)),
    },
    PREVIEW: {
      text: actions.preview,
      icon: 'eye',
      // The constant may group its types in nested arrays, hence `flat` before the lookup.
      capable: ({ objectType }) => DRIVE_CONSTANTS.PREVIEW_COMPONENT_TYPES.flat().includes(objectType),
      handler: (item, menu) => handlers.complete(menu, 'PREVIEW', { item }),
    },
    DELIVER: {
      text: texts.drive.actions.play,
      icon: 'play',
      // What another school has must be added first.
      capable: ({ external, objectType, rights }) => !external && rights?.copy && mayPresent(objectType),
      handler: handlers.deliver,
    },
    ASSIGN: {
      text: actions.deliver,
      icon: 'send-to-device',
      capable: ({ objectType, rights }) => objectType === 'ASSIGNMENT' && rights?.copy && mayBuild(objectType),
      loadActionClass: driveParts.deliveryForm,
    },
    EDIT_METADATA: {
      text: actions.editProperties,
      icon: 'info-circle',
      multiple: true,
      capable: may('edit'),
      actionClass: DriveItemForm,
    },
    SHARE: {
      text: actions.share,
      icon: 'share',
      // With the `share` right, an item that is listed for everyone can be shared at once; an
      // unlisted one also needs the `COMMUNITY_SHARE` permission or a school that allows e-mail.
      // Without that right, a listed item with `copy` is still offered to holders of
      // `COMMUNITY_ADMIN`. So `{ copy: true }` on an unlisted item offers nothing, whoever asks.
      capable: (item) =>
        item.objectType !== 'MICRO_COMMUNITY' &&
        (item.rights?.share
          ? isListed(item) || UserStore.hasPermission('COMMUNITY_SHARE') || AppConfig.allowEmail()
          : isListed(item) && item.rights?.copy && isKeeper()),
      actionClass: SharePanel,
    },
    SHARE_MICRO_COMMUNITY: {
      text: actions.members,
      icon: 'user-group',
      // The counterpart of the first condition in `SHARE`: a micro community gets its own form for
      // members, so the two entries don't appear together.
      capable: (item) => item.objectType === 'MICRO_COMMUNITY' && item.rights?.share,
      actionClass: MicroCommunityShareForm,
    },
    MOVE: {
      text: actions.move,
      icon: 'folder',
      multiple: true,
      // Links and micro communities stay where they are, even if the server grants `move`.
      capable: (item) => item.rights?.move && !item.isLink && item.objectType !== 'MICRO_COMMUNITY',
      actionClass: MovePanel as ViewClass,
    },
    COPY: {
      text: actions.copy,
      icon: 'copy',
      multiple: true,
      capable: (item) => isHeld(item) && item.rights?.copy,
      actionClass: AddToResourcesPanel,
    },
    DOWNLOAD: {
      text: actions.download,
      icon: 'download',
      capable: canDownload,
      handler: downloadItem,
    },
    PRINT_RUBRIC: {
      text: actions.print,
      icon: 'print',
      capable: (item) => item.objectType === 'RUBRIC' && item.rights && !item.external,
      handler: (item, menu) => handlers.complete(menu, 'PRINT_RUBRIC', { item }),
    },
    LIKE: {
      // The label depends on the item's present state, so it is a function that is asked again for
      // each item. A missing count reads as 0.
      text: ({ driveEntry }) =>
        stringFormat(driveEntry?.liked ? actions.unlike : actions.like, driveEntry?.likesCount ?? 0),
      icon: 'linestyle-star',
      capable: isSociable,
      handler: handlers.toggleLike,
    },
    VIEW_COMMENTS: {
      // With 3 comments the number follows the label as "(3)"; with 0 or none the label stands
      // alone.
      text: ({ driveEntry }) =>
        driveEntry?.commentsCount ? `${actions.comments} (${driveEntry.commentsCount})` : actions.comments,
      icon: 'comment',
      capable: isSociable,
      actionClass: ResourceCommentsView,
    },
    PROTECT: {
      text: ({ protectedItem }) => (protectedItem ? actions.unProtect : actions.protect),
      icon: 'lock',
      multiple: true,
      capable: (item) => item.rights?.share && !isFolder(item),
      handler: handlers.toggleProtection,
    },
    FEATURED: {
      text: ({ featured }) => (featured ? actions.removeFeatured : actions.makeFeatured),
      icon: 'flag',
      multiple: true,
      // Needs all three: the item is listed for everyone, may be copied, and the user holds
      // `COMMUNITY_ADMIN`.
      capable: (item) => isListed(item) && item.rights?.copy && isKeeper(),
      handler: handlers.toggleFeatured,
    },
    PUBLISH: {
      text: ({ productId }) => (productId ? publish.publishedTitle : actions.publish),
      icon: 'shopping-cart',
      // An item that is on the market already, with a `productId` and not revoked, stays reachable
      // without `COMMUNITY_SHARE`. A first publication, or one after a revocation, needs that
      // permission.
      capable: (item) =>
        AppConfig.hasMarketplace() &&
        item.rights?.share &&
        ((item.productId && !item.revoked) || UserStore.hasPermission('COMMUNITY_SHARE')) &&
        ResourceProviderService.isPublishableType(item.objectType),
      loadActionClass: driveParts.publishForm,
    },
    DELETE: { text: actions.delete, icon: 'trash-o', multiple: true, capable: may('move'), handler: handlers.remove },
  }
}

export const DriveItemActions = {
  /** A new table each time: callers may replace an entry's `capable`. */
  actionSet(lang: typeof texts = texts): Record<ActionId, DriveItemAction> {
    const entries = Object.entries(rows(lang.drive.details)).map(([action, { text, icon, capable, ...row }]) => [
      action,
      {
        ...row,
        action,
        actionText: text,
        actionIcon: icon,
        visibility: 'enabled',
        // For a selection the action must be marked `multiple` and every item must pass, so one
        // item without the right takes the action away from all. An empty `items` array passes for
        // `multiple` actions, as `every` is true of nothing. `Boolean` is needed because the tests
        // return whatever their last operand was.
        capable: (item: Subject) => Boolean(item.items ? row.multiple && item.items.every(capable) : capable(item)),
      },
    ])
    // `fromEntries` keeps the order of the rows, and that is the order of the menu.
    return Object.fromEntries(entries)
  },

  hasFullPreview: ({ objectType }: { objectType?: string }) =>
    isOfKind(objectType, 'RUBRIC', 'LESSON', 'THREE_D_MODEL', 'SIMULATION', 'AUGMENTED_REALITY', 'GRAPH_CALCULATOR'),

  showRoutingWindow,
}
