/*
 * Sets up the page on which a teacher scores one delivery, and leaves the work to `ScoringModule`.
 * The route gives the id of the delivery to fetch and perhaps the item to select first. The header
 * only triggers an export event, which the page passes on to the module.
 */
import type { ReactNode } from 'react'
import { LegacyBuilderHeader } from '#builder/older/LegacyBuilderHeader.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { BuilderModule } from '../../frame/BuilderModule.tsx'
import { BuilderPage, type EntityRoute } from '../../frame/BuilderPage.tsx'
import { fetchTracker, ScoringModule } from './ScoringModule.tsx'

/** Where a teacher reads and scores the responses of one delivery. A second argument names the one to begin with. */
export default class AssignmentScoringPage extends BuilderPage {
  declare module: ScoringModule

  override get exitRoute(): string {
    return '/class'
  }

  override get isNew(): boolean {
    return false
  }

  /** Its module does so by itself. */
  override get followsWindows(): boolean {
    return false
  }

  override _constructHeader(): AssignmentScoringHeader {
    const header = new AssignmentScoringHeader({
      _builderHeader: this.lang.assignment.scoring.logoTitle,
      headerClass: 'assignment-scoring',
    })
    // The module is looked up at the click and not here, so the header can be built before the
    // module exists.
    header.bind(header.EVENTS.EXPORT_ASSIGNMENT, () => this.module.exportAssignment())
    return header
  }

  override _constructModule(): BuilderModule {
    return new ScoringModule()
  }

  override _fetchEntity({ id, params }: EntityRoute) {
    // Params ['a', 'b'] select 'b', and ['a'] selects nothing in particular. This is set before
    // the fetch starts, so the module has it when the tracker arrives.
    this.module.defaultSelectionItemId = params.length === 2 ? params[1] : null
    return fetchTracker(id)
  }
}

class AssignmentScoringHeader extends LegacyBuilderHeader {
  override get EVENTS() {
    return { ...super.EVENTS, EXPORT_ASSIGNMENT: 'export:assignment' }
  }

  override _headerActions(): ReactNode {
    const text = this.lang.class.assignments.export
    const exportAll = () => this.trigger(this.EVENTS.EXPORT_ASSIGNMENT)
    // Disabled as long as the header's `_canAct` is false.
    return <Button icon="p-icon-download" text={text} disabled={!this._canAct} action={exportAll} />
  }
}
