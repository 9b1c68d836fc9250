import './frame.css'
import { autorun } from 'mobx'
import type { ReactNode } from 'react'
import type { LegacyBuilderHeader } from '#builder/older/LegacyBuilderHeader.tsx'
import { plain } from '#drive/plain.ts'
import { onPageReturn } from '#foundation/events/onPageReturn.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { leavePage } from '#foundation/routing/leavePage.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { ModulePageView } from '#ui-kit/legacy/layouts/pageViews.tsx'
import type { BuilderEntity, BuilderModule } from './BuilderModule.tsx'
import { OpenFailure } from './OpenFailure.tsx'

export interface EntityRoute {
  id: string
  /** All of the route's arguments, the id first. */
  params: string[]
}

/** In the place of an id: a new entity, whose folder follows. */
const NEW_ENTITY = 'directory'

/** A builder's page: a header over a module. It fetches the entity, and saves it and asks before it is left. */
export class BuilderPage extends ModulePageView {
  declare params: string[]
  declare header: LegacyBuilderHeader
  declare module: BuilderModule
  /** The module has agreed, and isn't asked again as the route changes. */
  declare private isLeaving?: boolean
  declare state: 'loading' | 'open' | 'refused' | 'failed'

  override init(options: object): void {
    super.init({ params: [], state: 'loading', ...options })
  }

  /** Where Exit leads when this page was the first. */
  get exitRoute(): string {
    return '/drive'
  }

  /** Another window may change what the tree lists, and nothing else brings that here. */
  get followsWindows(): boolean {
    return true
  }

  _constructHeader(): LegacyBuilderHeader {
    throw new Error(`${this.constructor.name} gives no header`)
  }

  _constructModule(): BuilderModule {
    throw new Error(`${this.constructor.name} gives no module`)
  }

  async _fetchEntity(_route: EntityRoute): Promise<BuilderEntity | undefined> {
    return undefined
  }

  async _canEdit(entity?: BuilderEntity): Promise<boolean> {
    return entity?.editAccess !== false
  }

  _renderEntity(entity?: BuilderEntity): void {
    if (entity && this.module.entity?.id) this.module.settle(entity)
    else this.module.load(entity)
  }

  override afterRender(): void {
    super.afterRender()
    const header = this._constructHeader()
    const module = this._constructModule()
    Object.assign(this, { header, module })
    header.bind(header.EVENTS.SAVE_CLICK, () => module.save())
    header.bind(header.EVENTS.EXIT_CLICK, this.proxy(this._onExit))
    module.bind(module.EVENTS.ENTITY_CREATED, this.proxy(this._onEntityCreated))
    this.untilDestroyed(autorun(() => header.enableSave(module.isUnsaved)))
    this.untilDestroyed(autorun(() => header.enableActions(this.state === 'open')))
    this.untilDestroyed(autorun(() => header.updateEntityName(module.entity?.name)))
    this.untilDestroyed(guardLeaving(() => module.isUnsaved && !this.isLeaving, this.proxy(this.mayLeave)))
    if (this.followsWindows) this.untilDestroyed(onPageReturn(this.proxy(this.catchUp)))
    header.toggleShowVideo(this.isNew)
    void this.renderPageHeader(header)
    void this.renderPageModule(module).then(() => this.open())
  }

  get isNew(): boolean {
    return (this.params[0] ?? NEW_ENTITY) === NEW_ENTITY
  }

  /** Fetches and shows what the route names. */
  async open(): Promise<void> {
    const params = plain(this.params)
    const { module } = this
    const shown = module.entity
    module.directoryId = this.isNew ? params[1] : undefined
    try {
      const entity = this.isNew ? undefined : await this._fetchEntity({ id: params[0]!, params })
      const canEdit = await this._canEdit(entity)
      if (this.isDestroyed) return
      // What was new has been saved once more since it was asked for.
      if (module.entity !== shown) return await this.open()
      this.state = canEdit ? 'open' : 'refused'
      if (canEdit) this._renderEntity(entity)
    } catch (error) {
      if (!isRefusal(error)) ErrorLog.error(`${this.constructor.name} -> open`, error)
      this.state = isRefusal(error) ? 'refused' : 'failed'
    }
  }

  /** Shows what has changed in the entity, but takes away nothing that is being written. */
  private async catchUp(): Promise<void> {
    const { module } = this
    const isAtRest = () =>
      this.state === 'open' && !this.isNew && !module.isUnsaved && module.promptableStack.length === 0
    if (!isAtRest()) return
    const params = plain(this.params)
    const describeShown = () => JSON.stringify([module.entity, module.leftPanel.source.items])
    const shown = describeShown()
    try {
      const entity = await this._fetchEntity({ id: params[0]!, params })
      if (!entity || this.isDestroyed || !isAtRest()) return
      // What has been stored here since it was asked for is newer than the answer.
      if (describeShown() !== shown) return await this.catchUp()
      module.follow(entity)
    } catch (error) {
      ErrorLog.warn(`${this.constructor.name} -> catchUp`, error)
    }
  }

  _onEntityCreated({ entity }: { entity: { id: string } }): void {
    const savedFrom = this.params.join('/')
    this.params = [entity.id]
    AppRouter.replace(`/${AppRouter.route.split('/')[0]}/${entity.id}`, true, { savedFrom })
    void this.open()
  }

  async _onExit(): Promise<void> {
    if (await this.mayLeave()) leavePage(this.exitRoute)
  }

  private async mayLeave(): Promise<boolean> {
    this.isLeaving = await this.module.mayLeave(true)
    return this.isLeaving
  }

  override _tplContent(): ReactNode {
    const { state } = this
    const hasFailed = state === 'refused' || state === 'failed'
    return (
      <div className="ov-builder-page">
        <div {...bind(this, { element: '_pageHeaderDOM' })} />
        <main>
          <div
            hidden={hasFailed}
            {...bind(this, { element: '_pageModuleDOM' }, { className: 'ov-builder-page__module' })}
          />
          {state === 'loading' && <Spinner />}
          {hasFailed && <OpenFailure isRefused={state === 'refused'} onRetry={() => this.open()} />}
        </main>
      </div>
    )
  }
}

export { BuilderPage as BuilderPageBase }
