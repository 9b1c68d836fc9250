/*
 * Lists the notebooks of one class, page by page, and offers a button that begins a new one there.
 * Rows come from `ClassService`, are brought into the drive's form and then go through the base
 * list's own processing. The button stands above a filled list or inside the empty state, and the
 * same permission check governs both places.
 */
import type { ReactNode } from 'react'
import { BUILDER_ROUTES } from '#drive/builderRoutes.ts'
import { ResourceListView } from '#drive/list/ResourceListView.tsx'
import { sanitizeResource } from '#drive/services/sanitizeResource.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { ListReply, ReadRequest } from '#ui-kit/legacy/lists/ListSource.ts'
import { ClassService } from '../../class-page/services/ClassService.ts'

/** The user's own notebooks of one class. */
export class ClassNotebookList extends ResourceListView {
  declare sectionId: string

  /**
   * The defaults stand before `options`, so whatever the caller passes wins.
   */
  override init(options: object): void {
    super.init({ sectionId: '', showControl: false, ...options })
  }

  override async fetchListData({ data: { page = 1, pageSize = 30 } }: ReadRequest): Promise<ListReply> {
    try {
      // Pages count from 1 in the request and from 0 in the service: page 3 is asked for as 2.
      const answer = await ClassService.getNotebooks(this.sectionId, page - 1, pageSize)
      const data = answer.data.map((row) => sanitizeResource({ ...row }, undefined, SOURCE_TYPES.USER_DRIVE))
      // `data` has to follow the spread, or the raw rows of `answer` would replace the prepared
      // ones.
      return this._processListNode({ ...answer, data })
    } catch (error) {
      // The error is kept on the view and also thrown on, so the caller still learns that the load
      // failed.
      this.failure = error
      throw error
    }
  }

  override _getEmptyContentTemplate(): ReactNode {
    const { title, description } = this.lang.notebook.empty
    return (
      <EmptyState wrapperCls="p-icon-resource-icon-notebook" title={title} description={description}>
        {this.renderNewButton()}
      </EmptyState>
    )
  }

  override _tplContent(): ReactNode {
    return (
      <>
        {this.source.items.length > 0 && <div className="ov-class-notebooks__controls">{this.renderNewButton()}</div>}
        {super._tplContent()}
      </>
    )
  }

  private renderNewButton(): ReactNode {
    // The school keeps this student from taking notes. Those of before can still be read.
    if (UserStore.isStudent() && !UserStore.hasPermission('NOTES_ACCESS')) return null
    // `NotebookBuilderPage` reads `class` from the address and files the new notebook under that
    // class.
    const begin = () => AppRouter.navigate(`${BUILDER_ROUTES.NOTEBOOK}directory/class=${this.sectionId}`)
    return <Button icon="p-icon-plus" text={this.lang.notebook.builder.menu.newNoteBook} action={begin} />
  }
}
