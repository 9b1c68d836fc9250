import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { PageUser } from '#foundation/rest/PageUser.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { deepcopy } from '#foundation/utils/deepcopy.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { TabDrafts } from '#foundation/utils/TabDrafts.ts'
import { DocumentHeader } from '../elements/builder-header/DocumentHeader.tsx'
import { SaveButton } from '../elements/builder-header/SaveButton.tsx'
import { ExitButton } from '../header/ExitButton.tsx'
import { IntroVideo } from '../media/IntroVideo.tsx'
import { BuilderExitModal } from '../modals/BuilderExitModal.tsx'
import { OffCanvasPage } from './OffCanvasPage.tsx'

export interface BuilderEntity {
  id?: string
  name?: string
}

export interface ThreeColumnModulePageProps extends BaseProps {
  /** Of the route: the entity's id, or "directory" and the folder of a new one. */
  params?: string[]
  config?: { isLocalApp?: boolean }
  defaultRoute?: string
  headerText?: string
  /** The key of the page's help video. */
  videoHelp?: string
  wrapperCls?: string
  objectType?: string
}

export interface ThreeColumnModulePageState<Entity> {
  focusPrimaryCol: boolean
  focusSecondaryCol: boolean
  focusTertiaryCol: boolean
  showCollapsible: boolean
  entity?: Entity
  savedEntity?: Entity
  title?: string
  isModified?: boolean
  isAskingToExit?: boolean
}

/** What a page gives as `unsaved`. */
const drafts = new TabDrafts<object>('builder')

/** The base of the builders' pages: loads the entity, and frames the page's columns with a header that saves and exits. */
export abstract class ThreeColumnModulePage<
  Entity extends BuilderEntity = BuilderEntity,
  P = object,
  S = object,
> extends BaseComponent<P & ThreeColumnModulePageProps, S & ThreeColumnModulePageState<Entity>> {
  exitButton: ExitButton | null = null
  private readonly reads = new NewestRead()
  private answerExit: ((mayLeave: boolean) => void) | undefined
  private endGuard: (() => void) | undefined
  private saving: Promise<unknown> | undefined
  private readonly draft = drafts.forForm()

  constructor(props: P & ThreeColumnModulePageProps) {
    super(props)
    const columns = { focusPrimaryCol: true, focusSecondaryCol: false, focusTertiaryCol: false, showCollapsible: false }
    this.state = { ...columns, ...this.state }
    this.handleRouteDidChange = this.handleRouteDidChange.bind(this)
    this.isNewBuilder = this.isNewBuilder.bind(this)
    this.shouldShowVideo = this.shouldShowVideo.bind(this)
  }

  abstract fetchEntity(): Promise<Entity | undefined>
  abstract renderModule(): ReactNode
  abstract savePendingChanges(): Promise<unknown> | undefined

  /** The state that stays in the tab while it isn't saved, as tablets throw pages away in the background. */
  protected get unsaved(): object | undefined {
    return undefined
  }

  override componentDidMount(): void {
    // What is in a file of the desktop shell is looked after there.
    this.endGuard = guardLeaving(
      () => Boolean(this.state.isModified && !this.props.config?.isLocalApp),
      () => this.mayLeave(),
    )
    void this.handleRouteDidChange()
  }

  override componentDidUpdate({ params }: ThreeColumnModulePageProps): void {
    if (params?.join('/') !== this.props.params?.join('/')) void this.handleRouteDidChange()
    this.keepUnsaved()
  }

  override componentWillUnmount(): void {
    this.endGuard?.()
    this.draft.end()
    this.reads.drop()
  }

  /** Loads what the route names. */
  async handleRouteDidChange(): Promise<void> {
    try {
      const entity = (await this.reads.run(() => this.fetchEntity()))?.answer
      const draft = entity && drafts.get(this.draftKeyOf(entity))
      this.setEntity(entity)
      if (draft) this.change({ ...draft, isModified: true })
    } catch (error) {
      ErrorLog.error('ThreeColumnModulePage -> fetchEntity', error)
    }
  }

  setEntity(entity?: Entity): void {
    if (entity) this.change({ entity, savedEntity: deepcopy(entity), title: entity.name, isModified: false })
  }

  isNewBuilder(): boolean {
    return this.props.params?.[0] === 'directory'
  }

  /** Whoever begins for the first time is shown how. */
  shouldShowVideo(): boolean {
    return !this.props.config?.isLocalApp && this.isNewBuilder()
  }

  handleSaveDidClick(): unknown {
    return this.savePendingChanges()
  }

  onPrimaryColOverlayDidClick = (): void => {
    this.change({ showCollapsible: false })
  }

  _disableExitButton(): boolean {
    return false
  }

  renderHeader(): ReactNode {
    const { headerText, defaultRoute } = this.props
    const { entity, title, isModified } = this.state
    return (
      <DocumentHeader purpose={headerText} name={title} isSaved={isModified || entity?.id ? !isModified : undefined}>
        <SaveButton isModified={isModified} onButtonDidClick={() => this.handleSaveDidClick()} />
        <ExitButton
          ref={this.setExitButton}
          defaultRoute={defaultRoute}
          exitDisabled={this._disableExitButton()}
          onClick={this.handleExitDidClick}
        />
      </DocumentHeader>
    )
  }

  override render(): ReactNode {
    const { HEADER, MODULE } = OffCanvasPage.LAYOUT
    const { isAskingToExit } = this.state
    return (
      <>
        <OffCanvasPage wrapperCls={this.props.wrapperCls}>
          <Slot layoutRole={HEADER}>{this.renderHeader()}</Slot>
          <Slot layoutRole={MODULE}>{this.renderModule()}</Slot>
        </OffCanvasPage>
        <BuilderExitModal
          isActive={isAskingToExit}
          onSave={this.handleExitDidSave}
          onDontSave={() => this.answerExit?.(true)}
          onCancel={() => this.stay()}
        />
        <IntroVideo videoKey={this.props.videoHelp} forceHideFunction={() => !this.shouldShowVideo()} />
      </>
    )
  }

  /**
   * One save after the other: a new entity would else be stored twice, and whoever leaves with a change that a running
   * save doesn't know would lose it.
   */
  protected saveInTurn<Saved>(save: () => Promise<Saved>): Promise<Saved> {
    const saving = this.saving ? this.saving.then(save, save) : save()
    const end = () => {
      if (this.saving === saving) this.saving = undefined
    }
    this.saving = saving
    void saving.then(end, end)
    return saving
  }

  /** Asks what becomes of unsaved changes, if there are any. False when the user stays. */
  protected async mayLeave(): Promise<boolean> {
    if (!this.state.isModified) return true
    this.change({ isAskingToExit: true })
    const mayLeave = await new Promise<boolean>((resolve) => {
      this.answerExit = resolve
    })
    // Nobody is to ask again as the route changes.
    this.change({ isAskingToExit: false, ...(mayLeave && { isModified: false }) })
    return mayLeave
  }

  /** Ends the question, if it is asked, and leads to what still has to be filled in before anything can be saved. */
  protected stay(): void {
    this.answerExit?.(false)
    requestAnimationFrame(() => document.querySelector<HTMLElement>('form [aria-invalid=true]')?.focus())
  }

  private keepUnsaved(): void {
    const { entity, isModified } = this.state
    const unsaved = entity && isModified ? this.unsaved : undefined
    if (unsaved) this.draft.keep(this.draftKeyOf(entity!), unsaved)
    else this.draft.end()
  }

  /** A new entity has no id yet. */
  private draftKeyOf({ id }: Entity): string {
    const { wrapperCls, params = [] } = this.props
    return `${PageUser.id} ${id || [wrapperCls, ...params].join('/')}`
  }

  private handleExitDidClick = async (): Promise<void> => {
    if (!(await this.mayLeave())) throw new Error('The user stays on the page')
  }

  private handleExitDidSave = async (): Promise<void> => {
    try {
      await this.savePendingChanges()
      this.answerExit?.(true)
    } catch (error) {
      // The question stays: the user may try again, or leave without saving.
      ErrorLog.error('ThreeColumnModulePage -> savePendingChanges', error)
    }
  }

  private setExitButton = (button: ExitButton | null): void => {
    this.exitButton = button
  }

  /** The pages have more state, which these changes leave alone. */
  private change(state: Partial<ThreeColumnModulePageState<Entity>>): void {
    this.setState(state as S & ThreeColumnModulePageState<Entity>)
  }
}

const Slot = ({ children }: { layoutRole: string; children: ReactNode }) => children
