import { BuilderPageBase, type EntityRoute } from '#assignments/frame/BuilderPage.tsx'
import { LegacyBuilderHeader } from '#builder/older/LegacyBuilderHeader.tsx'
import { HashState } from '#foundation/utils/HashState.ts'
import { type Notebook, NotebookModel } from '../model/NotebookModel.ts'
import { NotebookService } from '../model/NotebookService.ts'
import { NotebookBuilderModule } from './NotebookBuilderModule.ts'

/** The page on which a notebook's sections and pages are written and put in order. */
class NotebookBuilderPage extends BuilderPageBase {
  override _constructHeader(): LegacyBuilderHeader {
    const _builderHeader = this.lang.notebook.builder.headerLbl
    return this.header ?? new LegacyBuilderHeader({ headerClass: 'notebook-builder', _builderHeader })
  }

  override _constructModule() {
    return this.module ?? new NotebookBuilderModule()
  }

  override async _fetchEntity({ id }: EntityRoute): Promise<Notebook> {
    return NotebookModel.fromSchema(await NotebookService.fetchNotebookDetail(id))
  }

  /** A new one that is begun in a class belongs to it. A stored one opens at its first page, to be written on. */
  override _renderEntity(notebook?: Notebook): void {
    this.module.defaultSelectionItemId = notebook?.sectionNotes.flatMap(({ notes }) => notes)[0]?.id
    const classId = HashState.get('class', true)
    super._renderEntity(notebook ?? NotebookModel.fromSchema({ sections: classId ? [{ id: String(classId) }] : [] }))
  }
}

export default NotebookBuilderPage
