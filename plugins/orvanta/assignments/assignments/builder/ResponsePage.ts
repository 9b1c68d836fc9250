/*
 * Opens a student's response by its id and connects the header with the module that holds the
 * text. The header's submit event goes to the module, and the module's state flows back to the
 * header through autoruns that end with the page. Loading guards against an answer that a save has
 * overtaken, and shows what this browser still keeps if the response is gone.
 */
import { autorun } from 'mobx'
import { explain } from '#foundation/notices/showRefusal.ts'
import type { StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { showLeftText } from '#ui-kit/modals/showLeftText.tsx'
import type { BuilderModule } from '../../frame/BuilderModule.tsx'
import { BuilderPage, type EntityRoute } from '../../frame/BuilderPage.tsx'
import { StudentAssignmentService } from '../services/StudentAssignmentService.ts'
import { AssignmentBuilderHeader } from './AssignmentBuilderHeader.tsx'
import { isGone, ResponseBuilder, savedTextOf, withTitle } from './ResponseBuilder.tsx'
import { findLeftText } from './ResponseDraft.ts'

/** Where a student works on an assignment, and turns it in. */
export default class ResponsePage extends BuilderPage {
  /**
   * With declare no field is emitted, which could otherwise overwrite what the base class has set.
   */
  declare header: AssignmentBuilderHeader
  declare module: ResponseBuilder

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

  override _constructHeader(): AssignmentBuilderHeader {
    const header = new AssignmentBuilderHeader({
      _builderHeader: this.lang.assignment.responder.headerLbl,
      isResponse: true,
      // It answers teachers' questions.
      helpKeyword: '',
    })
    // The module is looked up only when the event comes, so it needn't exist yet.
    header.bind(header.EVENTS.SUBMIT_ASSIGNMENT, () => this.module.submit())
    return header
  }

  override _constructModule(): BuilderModule {
    return new ResponseBuilder()
  }

  override afterRender(): void {
    super.afterRender()
    this.untilDestroyed(autorun(() => this.header.enableSubmit(this.module.canEdit)))
    this.untilDestroyed(autorun(() => this.header.set('isBegun', this.module.isBegun)))
  }

  override async _fetchEntity({ id }: Pick<EntityRoute, 'id'>): Promise<StudentAssignment> {
    // Taken before the request, to tell afterwards whether a save has arrived in between.
    const savedText = savedTextOf(id)
    try {
      const response = withTitle(await StudentAssignmentService.openResponse(id))
      // If 'Buds' was saved during the read, the response may still say 'Roots', so it is read
      // again.
      return savedText === savedTextOf(id) ? response : this._fetchEntity({ id })
    } catch (refusal) {
      const text = isGone(refusal) && findLeftText(id)
      if (text) showLeftText(text, explain(refusal, ''))
      // Passed on even after the text has been shown, as there is no response to open.
      throw refusal
    }
  }
}
