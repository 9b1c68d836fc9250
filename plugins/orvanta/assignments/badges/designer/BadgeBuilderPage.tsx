/*
 * Loads a stored badge, or makes a new one, and lets its design and its properties be edited next
 * to each other until one save stores both. The panels report their changes to the handlers here,
 * and `edit` merges them into the state and works out `isModified` anew. `entity` is the working
 * copy, and `savedEntity` is what both resets go back to. A save checks the name and the points,
 * draws the picture, stores the badge and only then gives a new badge its address, which
 * `fetchEntity` compares with the badge in the state.
 */
import '../badge-pages.css'
import './designer.css'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { confirm } from '#drive/details/questions.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { ModuleContainer as TwoPaneModuleLayout } from '#ui-kit/layout/ModuleContainer.tsx'
import {
  ThreeColumnModulePage,
  type ThreeColumnModulePageProps,
  type ThreeColumnModulePageState,
} from '#ui-kit/layout/ThreeColumnModulePage.tsx'
import { OpenFailure } from '../../frame/OpenFailure.tsx'
import { BadgeService } from '../model/BadgeService.ts'
import type { Badge, BadgeMetadata } from '../model/badgeRecords.ts'
import { PaneSlot } from '../PaneSlot.ts'
import { type BuilderAction, type Pane, PROPERTY_FIELDS } from './BADGE_BUILDER_CONSTANTS.ts'
import { BadgeDesignerPanel } from './BadgeDesignerPanel.tsx'
import { BadgeImageSelectPanel } from './BadgeImageSelectPanel.tsx'
import { BadgePropertiesPanel } from './BadgePropertiesPanel.tsx'
import { renderBadge } from './drawBadge.ts'

interface BadgeBuilderState extends ThreeColumnModulePageState<Badge> {
  /** The pane that was opened. A new badge shows its properties in any case. */
  actionType?: Pane
  designerPropertiesModified?: boolean
  propertiesModified?: boolean
  showTitleErrorMessage?: boolean
  /** A picture that is being tried out. */
  temporaryImageId?: string
  loadFailure?: { isRefused: boolean }
}

/**
 * The undefined keys are written out because `setState` merges: a key that was left out would keep
 * its old value, such as the load failure during a retry.
 */
const UNCHANGED = {
  actionType: undefined,
  designerPropertiesModified: false,
  propertiesModified: false,
  showTitleErrorMessage: false,
  temporaryImageId: undefined,
  loadFailure: undefined,
}

/** Where a teacher designs a badge and says what it is worth. */
export class BadgeBuilderPage extends ThreeColumnModulePage<Badge, object, BadgeBuilderState> {
  private readonly disableExit = this.props.params?.includes('google-drive-referrer') ?? false

  override async fetchEntity(): Promise<Badge | undefined> {
    const [id = '', folderId] = this.props.params ?? []
    // The first save has given the page its address.
    if (id && id === this.state.entity?.id) return undefined
    this.setState(UNCHANGED)
    if (!id || this.isNewBuilder()) return BadgeService.createNewBadgeObject(lang.badge.builder.newBadgeName, folderId)
    try {
      return await BadgeService.fetchBadge(id)
    } catch (error) {
      // Set before the error goes on, so that the page shows the failure in place of the spinner.
      // A refusal ends here without an entity; other errors are passed to the caller as well.
      this.setState({ loadFailure: { isRefused: isRefusal(error) } })
      if (isRefusal(error)) return undefined
      throw error
    }
  }

  protected override get unsaved(): object {
    const { entity, designerPropertiesModified, propertiesModified, temporaryImageId } = this.state
    // While the points are no number, JSON has none for them.
    const badge = { ...entity!, points: entity!.points || 0 }
    return { entity: badge, designerPropertiesModified, propertiesModified, temporaryImageId }
  }

  override _disableExitButton(): boolean {
    return this.disableExit
  }

  override handleSaveDidClick(): Promise<void> {
    // The user has been told why.
    return this.savePendingChanges().catch(() => {})
  }

  /**
   * Failures are left to the caller, whereas `handleSaveDidClick` swallows them. The state is read
   * when the callback runs, not when the save is asked for.
   */
  override savePendingChanges(): Promise<void> {
    return this.saveInTurn(() => this.saveChanges())
  }

  /**
   * A second click on the action of the open pane closes it. A reset lays the current properties
   * over the saved badge: if a new name and a new colour are both unsaved, the name stays and the
   * colour goes back.
   */
  handleToolbarActionDidClick = (action: BuilderAction): void => {
    const { actionType, savedEntity, entity } = this.state
    if (action !== 'RESET') this.setState({ actionType: actionType === action ? undefined : action })
    else this.edit(() => ({ entity: { ...savedEntity!, ...propertiesOf(entity!) }, designerPropertiesModified: false }))
  }

  /**
   * Spreading copies one level only, so the metadata are merged on their own. Otherwise a change
   * of the text alone would drop the shape, the colours and the picture.
   */
  handleMetadataChange = (changes: Partial<BadgeMetadata>): void => {
    this.edit(({ entity }) => ({
      entity: { ...entity!, badgeMetadata: { ...entity!.badgeMetadata, ...changes } },
      designerPropertiesModified: true,
    }))
  }

  handlePropertiesDidChange = (changes: Partial<Badge>): void => {
    this.edit(({ entity }) => ({ entity: { ...entity!, ...changes }, propertiesModified: true }))
  }

  handlePropertiesDidReset = (): void => {
    this.edit(({ entity, savedEntity }) => ({
      entity: { ...entity!, ...propertiesOf(savedEntity!) },
      propertiesModified: false,
      showTitleErrorMessage: false,
    }))
  }

  /**
   * The picture goes into the design before the pane closes, since closing ends the trial. The
   * design then counts as modified, so the badge stays unsaved.
   */
  handleImageDidApply = (): void => {
    const { temporaryImageId: imageId } = this.state
    if (!imageId) return
    this.handleMetadataChange({ imageId })
    this.closePane()
  }

  /**
   * Unsaved property changes are given up only after a yes; a no leaves the pane open with them.
   * With `exits`, the exit button of the page takes over, unless leaving is turned off.
   */
  handlePropertiesDidClose = async (exits: boolean): Promise<void> => {
    if (exits) return this.disableExit ? undefined : this.exitButton?.handleButtonDidClick()
    if (this.state.propertiesModified) {
      const { propertiesCancelConfirmTitle: title, propertiesCancelConfirmMessage: msg } = lang.badge.builder.properties
      if (!(await confirm({ title, msg }))) return
      this.handlePropertiesDidReset()
    }
    this.closePane()
  }

  closePane = (): void => {
    this.edit(() => ({ actionType: undefined, temporaryImageId: undefined }))
  }

  override renderModule(): ReactNode {
    const { entity, loadFailure, temporaryImageId, designerPropertiesModified, propertiesModified } = this.state
    if (loadFailure) return <OpenFailure {...loadFailure} onRetry={this.handleRouteDidChange} />
    if (!entity) return <Spinner />
    const { PRIMARY, SECONDARY } = TwoPaneModuleLayout.LAYOUT
    const pane = entity.id ? this.state.actionType : 'PROPERTY'
    return (
      <TwoPaneModuleLayout hasPreview wrapperCls="ov-badge-module">
        <PaneSlot layoutRole={PRIMARY}>
          <BadgeDesignerPanel
            entity={entity}
            isModified={Boolean(designerPropertiesModified)}
            propertiesModified={Boolean(propertiesModified)}
            actionType={pane}
            temporaryImageId={temporaryImageId}
            onToolbarActionDidClick={this.handleToolbarActionDidClick}
            onMetadataChange={this.handleMetadataChange}
          />
        </PaneSlot>
        {pane && <PaneSlot layoutRole={SECONDARY}>{this.renderSecondaryContent(entity, pane)}</PaneSlot>}
      </TwoPaneModuleLayout>
    )
  }

  renderSecondaryContent(entity: Badge, pane: Pane): ReactNode {
    const { temporaryImageId, propertiesModified, showTitleErrorMessage } = this.state
    return pane === 'IMAGE' ? (
      <BadgeImageSelectPanel
        selectedId={temporaryImageId}
        onImageSelect={({ id }) => this.edit(() => ({ temporaryImageId: id }))}
        onApply={this.handleImageDidApply}
        onClose={this.closePane}
      />
    ) : (
      <BadgePropertiesPanel
        entity={entity}
        isModified={Boolean(propertiesModified)}
        isNewBadge={!entity.id}
        showTitleErrorMessage={Boolean(showTitleErrorMessage)}
        onChange={this.handlePropertiesDidChange}
        onReset={this.handlePropertiesDidReset}
        onSave={() => this.handleSaveDidClick()}
        onClose={this.handlePropertiesDidClose}
      />
    )
  }

  /** A picture that is tried out is saved with the rest, so it is unsaved like the rest. */
  private edit(change: (state: BadgeBuilderState) => Partial<BadgeBuilderState>): void {
    // The flags are taken from the merged state, not from the change alone: resetting the design
    // while the properties are modified still leaves `isModified` true.
    this.setState((state) => {
      const next = { ...state, ...change(state) }
      const { designerPropertiesModified, propertiesModified, temporaryImageId } = next
      return { ...next, isModified: Boolean(designerPropertiesModified || propertiesModified || temporaryImageId) }
    })
  }

  private async saveChanges(): Promise<void> {
    const { nameRequiredErrorMsg, pointsRangeErrorMsg, saveError } = lang.badge.builder
    // Kept to compare with after the save. The handlers replace `entity` and do not write into it,
    // so a different object in the state then means that the user has changed the badge meanwhile.
    const { entity: sent, temporaryImageId } = this.state
    if (!sent) return
    // The points are NaN while their field holds no valid number. The properties pane is opened so
    // that the message has a field to stand at.
    if (!sent.name?.trim() || Number.isNaN(sent.points)) {
      this.setState({ actionType: 'PROPERTY', showTitleErrorMessage: true })
      this.stay()
      throw new Error(sent.name?.trim() ? pointsRangeErrorMsg : nameRequiredErrorMsg)
    }
    // A picture on trial is saved as the chosen one, even if it was not applied.
    const badgeMetadata = { ...sent.badgeMetadata, imageId: temporaryImageId ?? sent.badgeMetadata.imageId }
    try {
      const badge = { ...sent, badgeMetadata, badgeImageData: await renderBadge(badgeMetadata) }
      const saved = await outliveDeletion(sent.id, () => BadgeService.saveBadge(badge))
      this.showSaved(saved, this.state.entity !== sent || this.state.temporaryImageId !== temporaryImageId)
      if (!sent.id) AppRouter.replace(`/${ROUTES.EDIT_BADGE}/${saved.objectId}`, true, { savedFrom: '' })
    } catch (failure) {
      showRefusal(failure, saveError)
      throw failure
    }
  }

  /** What was changed while the badge was on its way stays, and is still unsaved. */
  private showSaved(saved: Badge, isChangedAgain: boolean): void {
    // React commits this state before the call returns, so a new badge has its id in the state by
    // the time `saveChanges` replaces the address.
    flushSync(() => {
      if (isChangedAgain) {
        const { id, lastUpdatedOn } = saved
        // Only the id and `lastUpdatedOn` are taken into the working copy, so later typing is
        // kept. The modified flags stay as they are, while a reset now goes back to the badge just
        // stored.
        this.setState(({ entity, actionType }) => ({
          // A new badge has shown its properties without being asked, and they may be written on.
          actionType: entity!.id ? actionType : 'PROPERTY',
          entity: { ...entity!, id, lastUpdatedOn },
          savedEntity: saved,
          title: saved.name,
        }))
        return
      }
      this.setEntity(saved)
      this.setState(UNCHANGED)
    })
  }
}

/**
 * A field that the badge lacks comes out as undefined, not as missing. So resetting the properties
 * also clears a description added since, if the saved badge had none.
 */
const propertiesOf = (badge: Badge): Partial<Badge> =>
  Object.fromEntries(PROPERTY_FIELDS.map((field) => [field, badge[field]]))

export default function BadgeBuilderRoute(props: ThreeColumnModulePageProps) {
  const frame = { headerText: lang.badge.builder.header, videoHelp: 'badge-builder', wrapperCls: 'badge-builder' }
  return <BadgeBuilderPage {...props} {...frame} defaultRoute={`/${ROUTES.DRIVE_PAGE}`} />
}
