/*
 * Loads the assignment named in the route and shows it in a teacher's builder, below a header that
 * offers delivery. Permissions are looked at first in `open`: a student is sent on to the
 * response, and everybody else goes through the base class.
 */
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import type { Assignment } from '#tenant-server/contract/assignments.ts'
import type { BuilderModule } from '../../frame/BuilderModule.tsx'
import { BuilderPage, type EntityRoute } from '../../frame/BuilderPage.tsx'
import { AssignmentService } from '../services/AssignmentService.ts'
import { AssignmentBuilderHeader } from './AssignmentBuilderHeader.tsx'
import { TeacherBuilder } from './TeacherBuilder.tsx'

/** Where a teacher builds an assignment. A student who comes here is led to their response. */
export default class AssignmentBuilderPage extends BuilderPage {
  declare module: TeacherBuilder

  override _constructHeader(): AssignmentBuilderHeader {
    const header = new AssignmentBuilderHeader({ _builderHeader: this.lang.assignment.builder.headerLbl })
    // The module is looked up when a class is chosen, so the header can be made before there is
    // one.
    header.bind(header.EVENTS.DELIVER_TO_CLASS, ({ selectedClass }: { selectedClass: object }) =>
      this.module.deliverToClass(selectedClass),
    )
    return header
  }

  override _constructModule(): BuilderModule {
    return new TeacherBuilder()
  }

  override async open(): Promise<void> {
    // Whoever has both permissions counts as a teacher.
    const isStudent =
      !this.hasPermission('TEACHER_ASSIGNMENT_ACCESS') && this.hasPermission('STUDENT_ASSIGNMENT_ACCESS')
    const [id] = this.params
    // For 'plants' this leads to the response route ending in '/plants', and without an id to '/'.
    // Nothing is fetched here for a student.
    if (isStudent) AppRouter.replace(id ? `/${ROUTES.ASSIGNMENT_RESPONSE}/${id}` : '/')
    else await super.open()
  }

  override _fetchEntity({ id }: EntityRoute): Promise<Assignment> {
    return AssignmentService.getFullyLoadedAssignment(id)
  }

  /**
   * Called without an assignment, it draws an empty one, which has no id.
   */
  override _renderEntity(assignment: Assignment = { objectType: 'ASSIGNMENT' }): void {
    super._renderEntity(assignment)
  }
}
