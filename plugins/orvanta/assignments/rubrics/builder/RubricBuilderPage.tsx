/*
 * Runs the page on which a rubric is made or edited. The state holds two copies, `entity` with the
 * user's edits and `savedEntity` as last stored, and `isModified` tells whether they differ. Edits
 * of the table and of the properties pass through handleRubricDidChange, while saving sends
 * `entity` and lays later edits over the answer. The first save also replaces the page's address,
 * which must not load the rubric again, so the state has to hold the new id by then.
 */
import type { ReactNode } from 'react'
import { confirm } from '#drive/details/questions.tsx'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { ASSIGNMENT_REFUSALS } from '#tenant-server/contract/assignments.ts'
import { EmptyContainer } from '#ui-kit/elements/states/EmptyContainer.tsx'
import { DivContainer } from '#ui-kit/layout/DivContainer.tsx'
import { ModuleContainer as TwoPaneModuleLayout } from '#ui-kit/layout/ModuleContainer.tsx'
import { ThreeColumnModulePage, type ThreeColumnModulePageState } from '#ui-kit/layout/ThreeColumnModulePage.tsx'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { PromptableWrapper } from '#ui-kit/legacy/windows/PromptableWrapper.tsx'
import { OpenFailure } from '../../frame/OpenFailure.tsx'
import { setAdvanced } from '../model/editGrid.ts'
import type { GroomedRubric, RubricProperties } from '../model/Rubric.ts'
import { keepKeys, layChanges } from '../model/takeStored.ts'
import { RubricService } from '../RubricService.ts'
import { RubricTable } from '../table/RubricTable.tsx'
import { RubricEditor } from './RubricEditor.tsx'
import { type PropertiesAction, RubricPropertiesForm } from './RubricPropertiesForm.tsx'

interface State {
  printing?: boolean
  /** Counts the rubrics that were opened, each of which gets fresh fields. */
  openings?: number
  /**
   * Has an effect only while the name is empty, so typing a title hides the message without a
   * change to this flag.
   */
  showTitleErrorMessage?: boolean
  /** The panels that lie over the properties, the newest last. */
  promptable?: LegacyView[]
  /**
   * Set when opening fails, not when saving does; the page then shows OpenFailure in place of the
   * rubric.
   */
  failure?: 'refused' | 'failed'
}

type RubricState = State & ThreeColumnModulePageState<GroomedRubric>

/**
 * Separates the properties, edited in the side form, from the rest of the rubric. The two can be
 * reset independently, so a new property has to be listed here to be reset with the others.
 */
const PROPERTY_KEYS = 'name subject gradeLevels language regions learningStandardItems tags description advanced'.split(
  ' ',
)

export default function RubricBuilderRoute({ params }: RouteProps) {
  const settings = { videoHelp: 'rubric-builder', wrapperCls: 'rubric-builder', defaultRoute: '/drive' }
  return <RubricBuilderPage {...settings} params={params} headerText={lang.rubric.builder.header} responsive />
}

/** Makes a rubric in a folder, or edits a stored one. */
export class RubricBuilderPage extends ThreeColumnModulePage<GroomedRubric, object, State> {
  override async fetchEntity(): Promise<GroomedRubric | undefined> {
    // A page for a new rubric passes over the id and uses only the folder.
    const [id, folderId] = this.props.params ?? []
    // The first save has only given the page its address.
    if (id && id === this.state.entity?.id) return undefined
    try {
      const rubric = await (id && !this.isNewBuilder()
        ? RubricService.fetchRubric(id)
        : RubricService.createRubric(folderId))
      this.setState({ failure: undefined })
      return rubric
    } catch (error) {
      // The error goes no further: the page shows the failure, and the undefined answer makes
      // setEntity leave the state as it is.
      this.setState({ failure: isRefusal(error) ? 'refused' : 'failed' })
      return undefined
    }
  }

  protected override get unsaved(): object {
    const { entity, savedEntity } = this.state
    // An unlocked rubric would take all scores that were given by it since.
    const lock = { usedInGradedAssignment: savedEntity?.usedInGradedAssignment, deleteGradedRubrics: false }
    // The lock is laid last, so it wins over an unlocking that the user has chosen but not yet
    // saved.
    return { entity: { ...entity, ...lock } }
  }

  /**
   * Takes a rubric that was opened, not one that was saved. The raised `openings` is the key of
   * RubricEditor, so React builds its fields anew instead of reusing those of the previous rubric.
   * A rubric without an id is new and starts with its properties open.
   */
  override setEntity(entity?: GroomedRubric): void {
    if (!entity) return
    super.setEntity(entity)
    const { openings = 0 } = this.state
    const isNew = !entity.id
    this.setState({ showCollapsible: isNew, printing: false, showTitleErrorMessage: false, openings: openings + 1 })
  }

  /**
   * Turns the rejection into `false`, since save has already shown the reason.
   */
  override handleSaveDidClick(): Promise<boolean> {
    return this.savePendingChanges().then(
      () => true,
      () => false,
    )
  }

  /** Rejects, once the user has been told why, if nothing was stored. */
  override savePendingChanges(): Promise<GroomedRubric> {
    // Passing a function lets save read the entity when its turn comes, and not when saving was
    // asked for.
    return this.saveInTurn(() => this.save())
  }

  override renderModule(): ReactNode {
    const { entity, savedEntity, failure, showCollapsible, isModified, printing, promptable = [] } = this.state
    const { PRIMARY, SECONDARY } = TwoPaneModuleLayout.LAYOUT
    // Failure is tested first, as a rubric that couldn't be opened may leave no entity, and the
    // page would stay empty.
    if (failure) return <OpenFailure isRefused={failure === 'refused'} onRetry={this.handleRouteDidChange} />
    if (!entity || !savedEntity) return null
    // Only an explicit `false` takes away editing; a new rubric has no `editAccess` and stays
    // editable.
    if (isHandheld() || entity.editAccess === false) return this.renderReadOnly(entity)
    // RubricEditor gets its own `isModified`, which leaves out the properties: after a change of
    // name alone it is false, though the page is modified. Its reset likewise keeps the
    // properties. Panels cover the properties form, and closing one drops those above it too: with
    // three open, closing depth 1 leaves the first.
    return (
      <div className="ov-rubric-builder">
        <TwoPaneModuleLayout scopeCls="rubric-builder" showCollapsible={showCollapsible || promptable.length > 0}>
          <DivContainer layoutRole={PRIMARY}>
            <RubricEditor
              key={this.state.openings}
              rubric={entity}
              panel={showCollapsible}
              canPrint={Boolean(entity.id) && !isModified}
              printing={printing}
              isModified={differs(entity, { ...savedEntity, ...propertiesOf(entity) })}
              onPrompt={(panel) => this.setState({ promptable: [...promptable, panel] })}
              onRubricDidChange={this.handleRubricDidChange}
              onPanelDidOpen={() => this.setState({ showCollapsible: true })}
              onRubricWillPrint={() => this.setState({ printing: true })}
              onRubricDidPrint={() => this.setState({ printing: false })}
              onRubricDidReset={() =>
                this.handleRubricDidChange((now) => withProperties(savedEntity, propertiesOf(now)))
              }
            />
          </DivContainer>
          <DivContainer layoutRole={SECONDARY}>
            {showCollapsible && promptable.length === 0 && (
              <RubricPropertiesForm
                entity={entity}
                isNewRubric={!entity.id}
                showTitleErrorMessage={this.state.showTitleErrorMessage && !entity.name}
                disableAdvanced={savedEntity.advanced}
                onAction={(action) => this.handlePropertiesAction(action, entity, savedEntity)}
                onPropertiesChange={(changes) => this.handleRubricDidChange((now) => withProperties(now, changes))}
              />
            )}
            {promptable.map((panel, depth) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: only the top one ever goes
              <div key={depth} className="promptable-ctr">
                <PromptableWrapper
                  panel={panel}
                  onClose={() => this.setState({ promptable: promptable.slice(0, depth) })}
                />
              </div>
            ))}
          </DivContainer>
        </TwoPaneModuleLayout>
      </div>
    )
  }

  /**
   * A phone gets only messages, a tablet a notice above the table, and a larger screen without
   * edit access the table alone.
   */
  private renderReadOnly(rubric: GroomedRubric): ReactNode {
    const { headerTxt, descTxt } = lang.core.deviceUnsupported
    return (
      <div className="ov-rubric-editor__sheet">
        {isHandheld() && <p className="alert unsupported-message">{lang.rubric.builder.unsupported}</p>}
        {matchMedia(DEVICE_QUERIES.PHONE).matches ? (
          <EmptyContainer iconCls="p-icon-exclamation error" header={headerTxt} description={descTxt} />
        ) : (
          <RubricTable rubric={rubric} visibleViews={['teacher', 'student']} />
        )}
      </div>
    )
  }

  /**
   * Works on the state at the time of the update, so several changes in one batch build on each
   * other. `change` must return a new rubric and leave the given one alone. Undoing an edit by
   * hand makes the page unmodified again, because the whole is compared with the saved copy.
   */
  private handleRubricDidChange = (change: (rubric: GroomedRubric) => GroomedRubric): void => {
    this.setState(({ entity, savedEntity }) => {
      const changed = change(entity!)
      return { entity: changed, isModified: differs(changed, savedEntity) }
    })
  }

  private async handlePropertiesAction(action: PropertiesAction, entity: GroomedRubric, saved: GroomedRubric) {
    const { propertiesCancelConfirmTitle: title, propertiesCancelConfirmMessage: msg } = lang.rubric.properties.form
    // Only CANCEL asks, and only if there are property changes to lose.
    const asks = action === 'CANCEL' && differs(propertiesOf(entity), propertiesOf(saved))
    if (asks && !(await confirm({ title, msg }))) return
    // Each action that gets this far puts back the saved properties. It starts from the present
    // rubric, so edits of the table stay, even those made while the question was open.
    this.handleRubricDidChange((now) => withProperties(now, propertiesOf(saved)))
    this.setState({ showCollapsible: action === 'RESET', showTitleErrorMessage: false })
  }

  private async save(): Promise<GroomedRubric> {
    const { entity } = this.state
    if (!entity?.name) {
      // Opens the properties, so that the message about the title can be seen.
      this.setState({ showCollapsible: true, showTitleErrorMessage: true })
      this.stay()
      throw new Error('The rubric has no title')
    }
    try {
      // `entity` remains the rubric as it was sent, even if the user goes on editing, and
      // takeSaved needs it to tell later edits from sent ones.
      const saved = keepKeys(await outliveDeletion(entity.id, () => RubricService.postRubric(entity)), entity)
      // Waits until the state holds the stored id. If the address changed before that, fetchEntity
      // would not recognise its own rubric and would load it again.
      await new Promise<void>((resolve) => this.setState((state) => takeSaved(state, entity, saved), resolve))
      // Looks at the rubric that was sent, which has no id on the first save only; `saved` has one
      // by now.
      if (!entity.id) AppRouter.replace(`/${ROUTES.EDIT_RUBRIC}/${saved.id}`, true, { savedFrom: '' })
      return saved
    } catch (error) {
      // A colleague has scored by it since it was opened, and its teacher can unlock it only here.
      if (hasError(error, ASSIGNMENT_REFUSALS.rubricLocked))
        this.setState(({ entity, savedEntity }) => ({
          entity: lock(entity!),
          savedEntity: lock(savedEntity!),
        }))
      // Shown for a locked rubric as well. In that case both copies have been locked above, so
      // that the lock itself doesn't count as an edit.
      showRefusal(error, lang.assignment.rubrics.saveErrorMessage)
      // Thrown again because callers of savePendingChanges rely on the rejection to know that
      // nothing was stored.
      throw error
    }
  }
}

/** What was changed while the rubric was on its way stays, and is still unsaved. */
function takeSaved({ entity: now, showCollapsible }: RubricState, sent: GroomedRubric, saved: GroomedRubric) {
  const entity = layChanges(now!, sent, saved)
  // Compares identity, not content, and so relies on layChanges to hand back `saved` itself when
  // nothing was edited meanwhile.
  const isModified = entity !== saved
  // The properties of a new rubric have opened by themselves.
  return { entity, savedEntity: saved, title: saved.name, isModified, showCollapsible: showCollapsible && isModified }
}

const lock = (rubric: GroomedRubric): GroomedRubric => ({ ...rubric, usedInGradedAssignment: true })

/**
 * Asked anew at each call; nothing here listens for a change of the screen, so a new width shows
 * at the next render.
 */
const isHandheld = () => matchMedia(DEVICE_QUERIES.PHONE_OR_TABLET).matches

/**
 * Key order counts in this comparison, so copies should be spread from the same rubric to keep it.
 * Keys that are undefined are left out of the text: `{ a: 1, b: undefined }` equals `{ a: 1 }`.
 */
const differs = (one: unknown, other: unknown) => JSON.stringify(one) !== JSON.stringify(other)

const propertiesOf = (rubric: GroomedRubric): RubricProperties =>
  Object.fromEntries(Object.entries(rubric).filter(([key]) => PROPERTY_KEYS.includes(key)))

/**
 * Lays some or all properties over a rubric. `advanced` is taken out because it must go through
 * setAdvanced and not just be overwritten; where the changes don't name it, as in `{ name: 'Essay'
 * }`, the rubric keeps its own.
 */
function withProperties(
  rubric: GroomedRubric,
  { advanced = rubric.advanced, ...others }: RubricProperties,
): GroomedRubric {
  return { ...setAdvanced(rubric, Boolean(advanced), Date.now()), ...others }
}
