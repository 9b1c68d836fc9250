/*
 * Lets a user load, edit, preview, save, deliver and leave one learning activity, whose storage
 * sits behind an ActivityHome: FileHome in the desktop shell, SchoolHome otherwise. fetchEntity
 * fills both the entity field and the state; edits from the header, the designer and the windows
 * go through changeEntity, which updates both and tells the home. A save takes the field as it
 * stands and merges the answer back through the same method. Validation and chosen pictures travel
 * the other way, through a ref to the designer panel.
 */
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import './page.css'
import { createRef, type ReactNode } from 'react'
import { DriveBrowserPanel } from '#drive/choosers/DriveBrowserPanel.tsx'
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ModuleContainer } from '#ui-kit/layout/ModuleContainer.tsx'
import { ThreeColumnModulePage, type ThreeColumnModulePageProps } from '#ui-kit/layout/ThreeColumnModulePage.tsx'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'
import type { BuilderBlob } from '../../document/LearningActivity.ts'
import { ActivityPlayerHeader } from '../../player/ActivityPlayerHeader.tsx'
import type { BuilderAction } from '../BUILDER_ACTION.ts'
import { convertBlob, findForm } from '../forms/FORMS.ts'
import { ActivityBuilderHeader } from '../header/ActivityBuilderHeader.tsx'
import { ActivityDesignerPanel } from './ActivityDesignerPanel.tsx'
import type { ActivityForm, ActivityHome } from './ActivityHome.ts'
import { ActivityLibraryImageList, ActivityTemplateSelector, ActivityWindow } from './ActivityWindow.tsx'
import { deliverActivity } from './deliverActivity.ts'
import { FileHome } from './FileHome.ts'
import { SchoolHome } from './SchoolHome.ts'

interface State {
  hasFailed?: boolean
  isSaving?: boolean
  isSavingSuccess?: boolean
  uploading?: boolean
  /** Offline: it has been saved into a file. */
  isInFile?: boolean
  /** Offline: the shell is signed in to a school. */
  isAuthenticated?: boolean
  /** The window or the column that is open. */
  actionType?: BuilderAction
  activityPreviewVisible?: boolean
  showPropertiesModal?: boolean
  showTitleErrorMessage?: boolean
}

const SUCCESS_TIME = 1000
/**
 * Milliseconds between two looks at the shell's sign-in, so isAuthenticated can lag behind by
 * about two seconds.
 */
const SIGN_IN_WATCH = 2000

/** Where an activity is made: at the school, or in a file of the desktop shell. */
export default class ActivityBuilderPage extends ThreeColumnModulePage<ActivityForm, object, State> {
  static override readonly defaultProps: ThreeColumnModulePageProps = {
    ...ThreeColumnModulePage.defaultProps,
    videoHelp: 'activity-builder',
    wrapperCls: 'activity-builder',
    defaultRoute: `/${ROUTES.DRIVE_PAGE}`,
  }

  /**
   * Must stand above home, whose initialiser reads it. Its presence is also the test for file mode
   * in the rest of the class.
   */
  private readonly file = this.props.config?.isLocalApp ? new FileHome() : undefined
  private readonly home: ActivityHome = this.file ?? new SchoolHome()
  private readonly designer = createRef<ActivityDesignerPanel>()
  /** Ahead of the state, which follows only when the page is drawn. */
  private entity: ActivityForm | undefined
  /**
   * Lets save tell whether a modification arrived while it waited: 4 at its start and 5 at its end
   * means unsaved work.
   */
  private changeCount = 0
  private isMounted = false
  private signInWatch?: ReturnType<typeof setInterval>
  private successTimer?: ReturnType<typeof setTimeout>

  override componentDidMount(): void {
    super.componentDidMount()
    this.isMounted = true
    if (this.file) {
      // The sign-in is polled; the extra call right away spares the upload button the first
      // interval.
      const look = () => this.setState({ isAuthenticated: DesktopBridge.loginService?.isAuthenticated() })
      this.signInWatch = setInterval(look, SIGN_IN_WATCH)
      look()
    }
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount()
    this.isMounted = false
    clearInterval(this.signInWatch)
    clearTimeout(this.successTimer)
  }

  /**
   * The early return needs an id on the entity: without that test an empty address would match an
   * entity not yet loaded, undefined on both sides, and nothing would be fetched. File mode is
   * excluded because its first param is a folder, not an id.
   */
  override async fetchEntity(): Promise<undefined> {
    const { params = [] } = this.props
    // The first save has only put its id into the address.
    if (this.entity?.id && params[0] === this.entity.id && !this.file) return
    // Compares what was asked for with what the address asks for now. If the answer for 'a1,f2'
    // comes after the params have become 'b7', neither that answer nor its failure is shown.
    const isStillAsked = () => this.props.params?.join() === params.join()
    // Emptied before the wait: a save that ends meanwhile finds no entity, and so doesn't merge
    // its answer into the next activity.
    this.entity = undefined
    this.setState({ entity: undefined, hasFailed: false, isModified: false, activityPreviewVisible: false })
    try {
      const { entity, isModified = false, isInFile, isNew } = await this.home.load(params)
      if (!isStillAsked()) return
      this.entity = entity
      this.setState({ entity, isModified, isInFile, actionType: isNew ? 'CHANGE_ACTIVITY_TYPE' : undefined })
    } catch (error) {
      ErrorLog.warn('ActivityBuilderPage -> fetchEntity', error)
      if (isStillAsked()) this.setState({ hasFailed: true })
    }
  }

  override savePendingChanges(saveAs = false): Promise<void> {
    return this.saveInTurn(() => this.save(saveAs))
  }

  /** Whether it is saved. The user knows already why it isn't. */
  override handleSaveDidClick(saveAs = false): Promise<boolean> {
    // Turns a rejection into false, so that callers need no catch of their own.
    return this.savePendingChanges(saveAs).then(
      () => true,
      () => false,
    )
  }

  override _disableExitButton(): boolean {
    return location.href.includes('google-drive-referrer')
  }

  override renderHeader(): ReactNode {
    const { entity, activityPreviewVisible, isModified, isInFile, uploading } = this.state
    if (!entity || entity.deleted) return null
    if (activityPreviewVisible) {
      const exitLabel = lang.activityBuilder.builderHeader.exitPreviewLbl
      return <ActivityPlayerHeader title={entity.name} exitLabel={exitLabel} onExit={this.handlePreviewExit} />
    }
    // Stored means being in a file in the shell, and having an id at the school. Upload is enabled
    // only when the activity is in a file, has no unsaved changes, isn't being uploaded already
    // and the shell is signed in.
    return (
      <ActivityBuilderHeader
        entity={entity}
        isLocalApp={Boolean(this.file)}
        isStudent={UserContext.isStudent()}
        disableExit={this._disableExitButton()}
        builderState={{
          ...this.state,
          isStored: this.file ? isInFile : Boolean(entity.id),
          disableUpload: !isInFile || isModified || uploading || !this.state.isAuthenticated,
        }}
        onEntityChange={(changed) => this.changeEntity(changed)}
        onPreviewClick={() => this.setState({ activityPreviewVisible: this.isPlayable(), actionType: undefined })}
        onDeliverClick={this.handleDeliverClick}
        onSaveClick={() => this.handleSaveDidClick()}
        onDesktopSaveAsClick={() => this.handleSaveDidClick(true)}
        onUploadClick={this.handleUploadClick}
        onAdditionalExitClick={this.handleExitDidClickAdditional}
        onMenuPropertiesClick={() => this.setState({ showPropertiesModal: true, showTitleErrorMessage: false })}
        onMenuChangeActivityClick={() => this.setState({ actionType: 'CHANGE_ACTIVITY_TYPE' })}
        onPropertiesSubmit={this.handlePropertiesPanelSubmit}
        onPropertiesCancel={() => this.setState({ showPropertiesModal: false })}
      />
    )
  }

  override renderModule(): ReactNode {
    const { entity, hasFailed, actionType, activityPreviewVisible = false } = this.state
    // Asked before the entity, which is also undefined after a failed load; the other way round
    // the page would stay blank.
    if (hasFailed) return this.renderFailure()
    if (!entity) return null
    const { activityTypeWindow, designer, deletedActivity } = lang.activity.builder
    if (entity.deleted) {
      return (
        <ConfirmationModal
          isActive
          useCloseOnly
          titleText={deletedActivity.title}
          bodyText={deletedActivity.description}
          noLabel={lang.elementModal.backLabel}
          onModalExit={this.handleExitDidClickAdditional}
        />
      )
    }
    const isBrowsing = actionType === 'IMAGE' && !this.file
    return (
      <div className="ov-activity-builder">
        <ModuleContainer promptable={isBrowsing && 'primary'} onPromptableOverlayDidClick={this.closeAction}>
          <ActivityDesignerPanel
            ref={this.designer}
            layoutRole={ModuleContainer.LAYOUT.PRIMARY}
            {...{ entity, actionType }}
            isPreview={activityPreviewVisible}
            onPreviewExit={this.handlePreviewExit}
            onBlobChange={this.handleBlobChange}
            onToolbarActionDidClick={this.handleToolbarActionDidClick}
          />
          {isBrowsing && (
            <DriveBrowserPanel
              layoutRole={ModuleContainer.LAYOUT.SECONDARY}
              BrowserPanelClass={ResourceSelectDialog}
              onSelect={this.handlePicture}
              onClose={this.closeAction}
            />
          )}
        </ModuleContainer>
        <ActivityWindow
          title={activityTypeWindow.header}
          visible={actionType === 'CHANGE_ACTIVITY_TYPE'}
          onClose={this.closeAction}
        >
          <ActivityTemplateSelector value={entity.type} onTemplateSelect={this.handleTemplateSelect} />
        </ActivityWindow>
        <ActivityWindow
          title={designer.activityLibraryWindow.header}
          visible={actionType === 'ACTIVITY_IMAGE'}
          onClose={this.closeAction}
        >
          <ActivityLibraryImageList
            value={entity.blob?.libraryBackground}
            onImageClick={({ id }) => this.handlePicture(id)}
          />
        </ActivityWindow>
      </div>
    )
  }

  private renderFailure(): ReactNode {
    return (
      <div className="empty-state vertical-center">
        <span className="p-icon-warning" aria-hidden />
        <h1 role="alert">{lang.activity.player.loadFailed}</h1>
        <div className="ov-modal-actions">
          <Button text={lang.core.header.exit} action={this.handleExitDidClickAdditional} />
          <Button buttonType={1} text={lang.core.loadFailure.retry} action={this.handleRouteDidChange} />
        </div>
      </div>
    )
  }

  /** What is no modification of the teacher's leaves earlier ones unsaved. */
  private changeEntity(fields: ActivityForm, isModified = true): void {
    // Merged from the field, not from this.state: two changes before the next draw would otherwise
    // both start from the old entity, and the second would drop the first. The merge is shallow,
    // so a passed blob replaces the earlier one as a whole.
    const entity = { ...this.entity, ...fields }
    this.entity = entity
    this.setState({ entity })
    // An undefined isModified has become true by the default. With false the flag keeps its value,
    // nothing is counted and the home isn't told.
    if (!isModified) return
    this.changeCount++
    this.setState({ isModified })
    this.home.follow?.(entity)
  }

  private async save(saveAs: boolean): Promise<void> {
    const [entity, changeCount] = [this.entity ?? {}, this.changeCount]
    // The timer of an earlier save, started less than a second ago, would otherwise clear isSaving
    // in the middle of this one.
    clearTimeout(this.successTimer)
    this.setState({ isSaving: true, isSavingSuccess: false })
    const clearFlags = () => this.setState({ isSaving: false, isSavingSuccess: false })
    const saved = await this.home.save(entity, saveAs).catch((error) => {
      clearFlags()
      throw error
    })
    // The page has gone on to something else meanwhile.
    if (!this.isMounted || !this.entity || this.entity.id !== entity.id) return
    // What was typed while it was saved is still to be saved.
    const isModified = this.changeCount !== changeCount
    // If something was typed meanwhile, this counts as a modification and the home is told again,
    // now with the new id. SchoolHome.save has just ended its draft, so the newer text would have
    // none without this.
    this.changeEntity(saved, isModified)
    // changeEntity never sets the flag to false, so it is written here: a count of 4 before and 4
    // now clears it, 4 and 5 keeps it.
    this.setState({ isModified, isInFile: true, isSavingSuccess: true })
    this.successTimer = setTimeout(clearFlags, SUCCESS_TIME)
    // Only the first save of a new activity at the school has an id to add; FileHome answers with
    // a name alone. The entity must carry the id before the address does, or fetchEntity would
    // take it for another activity and load over what is typed.
    if (!entity.id && saved.id) AppRouter.replace(`/${ROUTES.EDIT_ACTIVITY}/${saved.id}`, true, { savedFrom: '' })
  }

  /**
   * The home forgets only once the base class has agreed; any earlier, the draft would be lost
   * although the user stays.
   */
  protected override async mayLeave(): Promise<boolean> {
    const mayLeave = await super.mayLeave()
    if (!mayLeave) return false
    this.home.forget?.()
    // What is given up must not hold the page back a second time.
    await new Promise<void>((drawn) => this.setState({ isModified: false }, drawn))
    return true
  }

  private isPlayable(): boolean {
    return this.designer.current?.validate() ?? false
  }

  private closeAction = (): void => this.setState({ actionType: undefined })

  private handlePreviewExit = (): void => this.setState({ activityPreviewVisible: false })

  /**
   * The writtenIn given here is only a first value: a blob that has one keeps it, and the changes
   * win over both.
   */
  private handleBlobChange = (changes: BuilderBlob, isModified?: boolean): void =>
    this.changeEntity({ blob: { writtenIn: formatLocale(), ...this.entity?.blob, ...changes } }, isModified)

  private handleToolbarActionDidClick = async (actionType: BuilderAction): Promise<void> => {
    this.setState({ actionType })
    // insertPicture catches its own failures, so the wait ends with an id or undefined, and
    // handlePicture closes the action in both cases.
    if (actionType === 'IMAGE' && this.file) this.handlePicture(await this.file.insertPicture())
  }

  private handlePicture = (id?: string): void => {
    if (id) this.designer.current?.imageResponse(id)
    this.closeAction()
  }

  private handleTemplateSelect = (type: string): void => {
    const { type: before, blob = {} } = this.entity ?? {}
    // Choosing the present type again leaves the blob and the modified flag alone. Type and
    // converted blob go into one change, so that the new form is never drawn with the old blob.
    if (type !== before) this.changeEntity({ type, blob: convertBlob(blob, findForm(before), findForm(type)) })
    this.closeAction()
  }

  private handlePropertiesPanelSubmit = (edited: ActivityForm): void => {
    const name = edited.name?.trim()
    // A name of blanks trims to '' and keeps the dialog open with its message, and nothing is
    // changed.
    this.setState({ showPropertiesModal: !name, showTitleErrorMessage: !name })
    if (!name) return
    const { createdOn, lastUpdatedOn } = this.entity ?? {}
    // What the outside drive has just made is only named here.
    const isOnlyNamed = this._disableExitButton() && createdOn !== undefined && createdOn === lastUpdatedOn
    // Two missing times would be equal too, hence the test for undefined above. When only the name
    // is taken over, the other edited fields are dropped.
    this.changeEntity(isOnlyNamed ? { name } : { ...edited, name })
    if (!this.file) void this.handleSaveDidClick()
  }

  private handleDeliverClick = async (): Promise<void> => {
    if (!this.isPlayable()) return
    // An unmodified activity with an id goes on without a save. A failed save ends the delivery
    // without a further message, since the home has given one.
    const isSaved = (this.entity?.id && !this.state.isModified) || (await this.handleSaveDidClick())
    if (!isSaved) return
    await new Promise<void>((drawn) => this.forceUpdate(drawn))
    await deliverActivity(this.entity ?? {}).catch((error) => {
      ErrorLog.error('ActivityBuilderPage -> deliver', error)
      showError(lang.core.loadFailure.description)
    })
  }

  private handleUploadClick = async (): Promise<void> => {
    this.setState({ uploading: true })
    // No finally is needed: upload doesn't reject, so the flag gets back to false.
    await this.file?.upload(this.entity ?? {})
    this.setState({ uploading: false })
  }

  private handleExitDidClickAdditional = async (): Promise<void> => {
    if (this.file) await this.file.exit(this.entity)
    else if (await this.mayLeave()) leavePage(this.props.defaultRoute)
  }
}
