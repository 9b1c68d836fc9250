/*
 * Extends the drive's dialog so that an item can be inserted in the selected card or in a new one.
 * Both buttons note which it is and run the dialog's own selection; announce then sends either
 * INSERT_CARD or the usual event. The builder reports through updateCardIsEmpty whether the card
 * is empty, which decides if an activity or a calculator fits there. A second class narrows the
 * same dialog to widgets.
 */
import { ResourceBrowseDialog } from '#drive/choosers/ResourceBrowseDialog.tsx'
import { isOfKind, objectTypesOf } from '#drive/services/componentTypes.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'

const INSERTABLE = objectTypesOf(
  ...(['IMAGE', 'VIDEO', 'AUDIO', 'DOCUMENT', 'WEBPAGE', 'WIDGET', 'FLASH'] as const),
  ...(['LEARNING_ACTIVITY', 'GRAPH_CALCULATOR', 'THREE_D_MODEL', 'SIMULATION'] as const),
)

export const FOLDERS = objectTypesOf('CATEGORY', 'SHAREDCATEGORY')

/** Finds something in the drive for the selected card, or for a new one. */
export class BuilderResourceBrowser extends ResourceBrowseDialog {
  /**
   * Only declared, so no field is created: a real one would be set to undefined after the base
   * constructor, wiping what was stored during it.
   */
  declare cardIsEmpty?: boolean
  declare isForNewCard?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, INSERT_CARD: 'insert:card' }
  }

  /**
   * The given options come last and win, which is how the widgets' title and filters replace
   * these.
   */
  override init(options: object = {}): void {
    super.init({
      title: this.lang.tools.insert,
      allowUpload: true,
      dragDrop: false,
      useContentFilters: true,
      contentFilters: [...INSERTABLE, ...FOLDERS],
      selectableFilters: INSERTABLE,
      // The builder closes its panels itself.
      autoCloseOnSelect: false,
      ...options,
    } as object)
  }

  /**
   * The base's SELECT isn't offered as such: it lends its properties to INSERT_COMPONENT, whose
   * handler differs from that of INSERT_CARD only in the flag it sets.
   */
  override createActionSet(): ActionSet {
    const { SELECT, CANCEL } = super.createActionSet()
    const insert = (isForNewCard: boolean) => () => {
      this.isForNewCard = isForNewCard
      return this._onResourceSelected()
    }
    return {
      CANCEL: CANCEL!,
      INSERT_COMPONENT: {
        ...SELECT,
        actionText: this.lang.tools.insert,
        // With a calculator chosen and a card that isn't empty, or not yet known to be, this is
        // false and only the new card is left.
        capable: () => this.canChoose && this.fitsCard,
        handler: insert(false),
      },
      INSERT_CARD: {
        actionText: this.lang.lesson.builder.browser.insertInNewCard,
        capable: () => this.canChoose,
        handler: insert(true),
      },
    }
  }

  updateCardIsEmpty(cardIsEmpty: boolean): void {
    if (cardIsEmpty === this.cardIsEmpty) return
    this.cardIsEmpty = cardIsEmpty
    // Whether a button can be used depends on the card, so the actions are loaded again for the
    // same item.
    void this.loadItemActions(this.item, this.actionSet)
  }

  override announce(...[item]: Parameters<ResourceBrowseDialog['announce']>): void {
    // Checked here as well as in the buttons, so an activity for a filled card gets a new one
    // however it was selected.
    const needsNewCard = this.isForNewCard || !this.fitsCard
    // Reset once it has been read, or the next selection would go to a new card too.
    this.isForNewCard = false
    if (needsNewCard) this.trigger(this.EVENTS.INSERT_CARD, { item })
    else super.announce(item)
  }

  /** An activity or a calculator takes a whole card. */
  private get fitsCard(): boolean {
    return this.cardIsEmpty || !isOfKind(this.item?.objectType, 'LEARNING_ACTIVITY', 'GRAPH_CALCULATOR')
  }
}

export class WidgetsBrowser extends BuilderResourceBrowser {
  override init(options: object = {}): void {
    const widgets = objectTypesOf('WIDGET')
    super.init({
      title: this.lang.planner.resource.widgetsTitle,
      allowUpload: false,
      hideProviderDropdown: true,
      contentFilters: widgets,
      selectableFilters: widgets,
      providerFilters: [SOURCE_TYPES.WIDGETS],
      ...options,
    })
  }
}
