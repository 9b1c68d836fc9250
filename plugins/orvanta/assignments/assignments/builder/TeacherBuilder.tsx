/*
 * Lets a teacher edit one assignment as a tree of nodes with a panel for the chosen node.
 * `toNodes` turns the assignment into the tree, `_constructRightPanel` picks the panel, and
 * `getTools` names the tools that go with it. They share `entity`: instructions and rubric are
 * stored on their own and then merged into a fresh `entity` object, while the properties go
 * through `updateEntity`. Attaching, replacing and deleting a rubric all end in `setRubric`, which
 * may ask before it stores anything.
 */
import { confirm } from '#drive/details/questions.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { DriveItemService } from '#drive/services/DriveItemService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { outliveDeletion } from '#foundation/rest/outliveDeletion.ts'
import type { Assignment, AssignmentResource } from '#tenant-server/contract/assignments.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { ConfirmOptions } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'
import { ask } from '#ui-kit/modals/ask.tsx'
import type { BuilderPanel } from '../../frame/BuilderModule.tsx'
import { PlannerEventForm } from '../../planner/PlannerEventForm.tsx'
import type { Rubric } from '../../rubrics/model/Rubric.ts'
import { nameRatedWork } from '../../rubrics/nameRatedWork.ts'
import { RubricTable } from '../../rubrics/table/RubricTable.tsx'
import { Sheet } from '../Sheet.tsx'
import { AssignmentService } from '../services/AssignmentService.ts'
import { AssignmentTrackerService } from '../services/AssignmentTrackerService.ts'
import { AssignmentBuilder } from './AssignmentBuilder.ts'
import { type AssignmentNode, AssignmentTree, iconOfType, NODE_TYPES, toFolderNodes } from './AssignmentTree.tsx'
import { InstructionsPanel } from './InstructionsPanel.tsx'
import type { AssignmentDetailsToolbar, DetailsTools } from './toolbars.tsx'

/**
 * The id that `toNodes` gives the top node. `getTools` compares with it, and in
 * `_constructRightPanel` a node with this id falls through to the property form.
 */
const ROOT = 'properties'

/** A teacher's assignment: its properties, instructions, rubric and resources. */
export class TeacherBuilder extends AssignmentBuilder<Assignment> {
  override init(options: object): void {
    // The options are spread last, so a `defaultSelectionItemId` from the caller wins over the
    // instructions node.
    super.init({ defaultSelectionItemId: NODE_TYPES.TEACHER_INSTRUCTION, ...options })
  }

  get canEdit(): boolean {
    // False until the assignment has an id. The methods below that read `entity!.id!` count on
    // one.
    return Boolean(this.entity?.id)
  }

  get folderId(): string {
    return this.entity!.categoryObjectId!
  }

  createTree(): AssignmentTree {
    const editableFolder = {
      id: NODE_TYPES.TEACHER_RESOURCE,
      name: lang.assignment.builder.options.teacherResourcesNodeLabel,
    }
    return new AssignmentTree({ editableFolder, _toNodes: toNodes })
  }

  addDriveItem({ id }: ListedItem): Promise<AssignmentResource> {
    // The id of the chosen drive item goes first and that of the assignment second.
    return outliveDeletion(this.entity?.id, () => AssignmentService.addResource(id, this.entity!.id!))
  }

  override createEntity(record: object, parentId?: string) {
    return AssignmentService.createAssignment(record, parentId)
  }

  override async updateEntity(_record: object, changes: object): Promise<Assignment> {
    // The id is spread last, so nothing in `changes` can point the update at another item. What
    // this call returns is not used: the assignment is fetched again in full, and that is what the
    // caller gets.
    await DriveItemService.updateItemDetail({ ...changes, id: this.entity!.id })
    return AssignmentService.getFullyLoadedAssignment(this.entity!.id!)
  }

  override _constructRightPanelToolbar(): AssignmentDetailsToolbar {
    const toolbar = super._constructRightPanelToolbar()
    toolbar.bind(toolbar.EVENTS.RESET_FORM, () => this.askToReset())
    toolbar.bind(toolbar.EVENTS.ATTACH_RUBRIC, () => this.chooseRubric())
    toolbar.bind(toolbar.EVENTS.DELETE_RUBRIC, () => this._onDeleteRubricClick())
    toolbar.bind(toolbar.EVENTS.PREVIEW_RUBRIC, () => this.previewRubric())
    return toolbar
  }

  override getTools(): DetailsTools {
    const id = this.selectedNode?.id
    // A key that is present offers the tool, and its value says whether it can be used. Here the
    // reset button stays visible but is disabled while nothing is unsaved.
    if (id === ROOT || id === NODE_TYPES.TEACHER_INSTRUCTION) return { RESET_FORM: this.isUnsaved }
    if (id !== NODE_TYPES.RUBRIC) return super.getTools()
    // Without a rubric the spread adds nothing and only attaching is offered. With one, preview
    // stays disabled until `shownItem` is there, and the presence of `DELETE_RUBRIC` also makes
    // the toolbar label the first tool as replacing.
    return {
      ATTACH_RUBRIC: true,
      ...(this.entity?.rubric && { PREVIEW_RUBRIC: Boolean(this.shownItem), DELETE_RUBRIC: true }),
    }
  }

  override _constructRightPanel(node: AssignmentNode): BuilderPanel {
    const { instructions, rubric } = this.entity!
    // Attached resources come first, because the checks below compare only the ids of the fixed
    // nodes. What matches none of them gets the property form.
    if (node.resource) return this.createResourcePanel(node.resource)
    if (node.id === NODE_TYPES.TEACHER_INSTRUCTION) {
      const panel = new InstructionsPanel({
        assignmentId: this.entity!.id,
        instructions,
        // Passes on both the new text and the text that was loaded. The assignment's id is read
        // when the store runs, not when the panel is built.
        store: (written: string, loaded: string) =>
          outliveDeletion(this.entity?.id, () => AssignmentService.saveInstructions(this.entity!.id!, written, loaded)),
      })
      // Takes only the instructions from the answer. Replacing the whole `entity` would also
      // replace the rubric and resources held here.
      panel.bind(panel.EVENTS.INSTRUCTIONS_SAVED, (saved: Assignment) => {
        this.entity = { ...this.entity, instructions: saved.instructions }
      })
      return panel
    }
    // With no rubric the chooser opens at once over the empty state. A choice ends in `setRubric`,
    // which builds this panel again and then finds the rubric.
    if (node.id === NODE_TYPES.RUBRIC) {
      if (rubric) return this.createResourcePanel(rubric, { showPreviewInDetail: false })
      this.chooseRubric()
      return new LegacyView({ _tplContent: () => <RubricEmptyState /> })
    }
    // The node has to carry the assignment before the property panel is built from it.
    node.schemaData = this.entity
    return Object.assign(this._constructPropertyPanel(node, 'ASSIGNMENT'), {
      _fixedTitle: lang.assignment.builder.properties,
    })
  }

  /** Saves first. */
  async deliverToClass(selectedClass: object): Promise<void> {
    // Also saves an assignment without an id when nothing is marked as unsaved. A save that
    // reports failure ends the delivery here. The form below reads `this.entity` only after this
    // line, so it gets the saved assignment.
    if ((this.isUnsaved || !this.entity?.id) && !(await this.save())) return
    const { deliver, event } = lang.drive.details.actions
    const form = new PlannerEventForm({
      selectedResource: this.entity,
      selectedClass,
      eventFormEditTitle: event.label.editAssignmentDelivery,
      eventPrimaryActionTxt: deliver,
    })
    await this.prompt(form)
  }

  _onDeleteRubricClick(): Promise<void> {
    const texts = lang.assignment.builder
    // Deleting takes the same path as attaching. As the new points are 0, only points of the
    // present rubric can lead to the question.
    return this.setRubric('', 0, {
      title: texts.activeRubricDeleteTitle,
      msg: texts.activeRubricDeleteMsg,
      yesText: texts.activeRubricDeleteOkLabel,
      noText: texts.activeRubricDeleteCancelLabel,
    })
  }

  private chooseRubric(): void {
    const texts = lang.assignment.builder
    const settings = { title: texts.tools.attachRubric, objectTypes: ['RUBRIC'], providers: [], allowUpload: false }
    this._onResourceClick(settings, async ({ id, objectId, driveEntry }) => {
      // Choosing the rubric that is already attached does nothing. The comparison uses `objectId`,
      // while storing uses the item's `id`.
      if (objectId === this.entity?.rubric?.objectId) return
      // Missing points become NaN, and NaN > 0 is false, so such a rubric counts as one without
      // points.
      await this.setRubric(id, Number(driveEntry?.maxPoints), {
        title: texts.attachRubricConfirmationTitle,
        msg: texts.attachRubricConfirmationMsg,
        yesText: texts.attachRubricConfirmationOkLabel,
        noText: texts.attachRubricConfirmationCancelLabel,
      })
    })
  }

  /** Asks first where points are at stake in a delivery that is open. */
  private async setRubric(rubricId: string, maxPoints: number, question: ConfirmOptions): Promise<void> {
    const { id, rubric: before } = this.entity!
    try {
      // The count is requested only if the old or the new rubric has points. Going from 20 points
      // to 0 asks the server, going from 0 to 0 does not, and then no question is shown.
      const isAtStake =
        (maxPoints > 0 || (before?.maxPoints ?? 0) > 0) &&
        (await AssignmentTrackerService.getActiveAssignmentCount(id!)) > 0
      if (isAtStake) {
        const msg = question.msg + (await nameRatedWork(id!))
        if (!(await confirm({ ...question, msg, width: 650 }))) return
      }
      // `entity` changes only once the server has answered, so a refusal or a declined question
      // leaves the old rubric in place.
      const rubric = await outliveDeletion(id, () => AssignmentService.saveRubric(this.folderId, rubricId))
      this.entity = { ...this.entity, rubric }
    } catch (error) {
      return showRefusal(error, lang.assignment.builder.rubricSaveErrorMessage)
    }
    // The teacher may have selected another node during the question or the request. The panel is
    // rebuilt only if the rubric node is still selected.
    if (this.selectedNode?.id === NODE_TYPES.RUBRIC) this.showRightPanel(this._constructRightPanel(this.selectedNode))
  }

  private previewRubric(): void {
    // `shownItem` may be asserted because `getTools` keeps the preview tool disabled without it.
    const { name, driveEntry } = this.shownItem!
    ask({
      title: name,
      wrapperCls: 'ov-rubric-dialog',
      body: <RubricTable rubric={driveEntry as Rubric} visibleViews={['teacher', 'student']} />,
      answers: [{ id: 'close', text: lang.elementModal.closeLabel }],
    })
  }
}

function toNodes({ id, resources }: Assignment): object[] {
  const { properties, options } = lang.assignment.builder
  const items = [
    { id: NODE_TYPES.TEACHER_INSTRUCTION, name: options.teacherInstructionsNodeLabel, icon: 'p-icon-qt-essay' },
    { id: NODE_TYPES.RUBRIC, name: options.rubricNodeLabel, icon: iconOfType('RUBRIC') },
    ...toFolderNodes(NODE_TYPES.TEACHER_RESOURCE, options.teacherResourcesNodeLabel, resources),
  ]
  // An assignment without an id gets the top node alone, with no instructions, rubric or resources
  // beneath it.
  return [{ id: ROOT, name: properties, icon: iconOfType('ASSIGNMENT'), expanded: true, items: id ? items : [] }]
}

function RubricEmptyState() {
  const { assignmentRubricTitle, rubricEmptyState } = lang.assignment.builder
  return (
    <Sheet title={assignmentRubricTitle}>
      <EmptyState wrapperCls="p-icon-table" title={rubricEmptyState.title} description={rubricEmptyState.message} />
    </Sheet>
  )
}
