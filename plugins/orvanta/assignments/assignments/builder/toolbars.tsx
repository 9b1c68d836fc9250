/*
 * Defines the two toolbars of the assignment builder, one above the tree and one above the panel.
 * Neither acts by itself: a click triggers an event, and whoever has bound that event does the
 * work. What is shown is worked out at each render from functions put on the toolbar, `canAdd` and
 * `getTools`.
 */
import type { ReactNode } from 'react'
import { ToolbarView } from '#ui-kit/legacy/menus/ToolbarView.ts'
import { type Tool, ToolsBar } from '../ToolsBar.tsx'

/** Above the tree: what can be added to it. */
export class AssignmentResourcesToolbar extends ToolbarView {
  /**
   * `declare` adds a type and no field. A real field could reset to undefined what was set on the
   * instance while the base class was being constructed.
   */
  declare canAdd: () => boolean
  declare isResponse?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, RESOURCE_CLICK: 'resource:click', ADD_LESSON: 'add:lesson', ADD_NOTEBOOK: 'add:notebook' }
  }

  override _tplContent(): ReactNode {
    const { RESOURCE_CLICK, ADD_LESSON, ADD_NOTEBOOK } = this.EVENTS
    const { addResource, addLesson, addNotebook } = this.lang.assignment.builder.tools
    // Only the tool for adding a resource shows its text; the others show their icon alone.
    const tool = (event: string, icon: string, text: string): Tool => ({
      ...{ icon, text, isIconOnly: event !== RESOURCE_CLICK },
      onClick: () => this.trigger(event),
    })
    // Without the permission the first entry is false instead of a tool. The whole list is used
    // only in a response.
    const forStudents = [
      this.hasPermission('LESSON_ACCESS') && tool(ADD_LESSON, 'resource-icon-lesson', addLesson),
      tool(ADD_NOTEBOOK, 'resource-icon-notebook', addNotebook),
    ]
    return (
      this.canAdd() && (
        <ToolsBar start={[tool(RESOURCE_CLICK, 'plus', addResource)]} end={this.isResponse ? forStudents : []} />
      )
    )
  }
}

/**
 * The keys serve as tool names in `DetailsTools` and the values as event names, so a new tool
 * needs its entry here first.
 */
const DETAILS_EVENTS = {
  DELETE_RESOURCE: 'resource:delete',
  DOWNLOAD_TO_MY_COMPUTER: 'download:computer',
  DOWNLOAD_TO_MY_DRIVE: 'download:drive',
  DOWNLOAD_TO_MY_ASSIGNMENT: 'download:assignment',
  MOVE_UP: 'item:move:up',
  MOVE_DOWN: 'item:move:down',
  RESET_FORM: 'details:reset',
  DELETE_RUBRIC: 'rubric:delete',
  ATTACH_RUBRIC: 'rubric:attach',
  PREVIEW_RUBRIC: 'rubric:preview',
  SHOW_RESPONSE: 'response:show',
}

/** The tools that are offered, by their events, and whether each can be used. */
export type DetailsTools = Partial<Record<keyof typeof DETAILS_EVENTS, boolean>>

/** Above the panel: what can be done with the selected node. */
export class AssignmentDetailsToolbar extends ToolbarView {
  declare getTools: () => DetailsTools

  override get EVENTS() {
    return { ...super.EVENTS, ...DETAILS_EVENTS }
  }

  override _tplContent(): ReactNode {
    const texts = this.lang.assignment.builder.tools
    const { actions } = this.lang.drive.details
    const { groupResponseNodeLabel } = this.lang.assignment.builder.options
    const { upBtnTT, downBtnTT } = this.lang.assignment.builder.tools
    const { resetBtnTT } = this.lang.builder.edit
    const offered = this.getTools()
    // Undefined leaves a tool out, and false shows it disabled. For { RESET_FORM: false } the
    // reset button is drawn but can't be used, and the other calls give false. A tool that is
    // offered but has no call below is not drawn.
    const tool = (name: keyof DetailsTools, icon: string, text: string, isIconOnly = false) =>
      offered[name] !== undefined && {
        icon,
        text,
        isIconOnly,
        isMain: name === 'SHOW_RESPONSE',
        disabled: !offered[name],
        repeats: name === 'MOVE_UP' || name === 'MOVE_DOWN',
        // Triggers the event that `EVENTS` exposes under the same key, so a binding to
        // `EVENTS.MOVE_UP` hears the click on that tool.
        onClick: () => this.trigger(DETAILS_EVENTS[name]),
      }
    return (
      <ToolsBar
        start={[
          tool('ATTACH_RUBRIC', 'table', offered.DELETE_RUBRIC ? texts.replaceRubric : texts.attachRubric),
          tool('PREVIEW_RUBRIC', 'eye', actions.preview),
          tool('DOWNLOAD_TO_MY_ASSIGNMENT', 'copy', texts.toMyAssignment),
        ]}
        end={[
          tool('SHOW_RESPONSE', 'pencil', groupResponseNodeLabel),
          tool('RESET_FORM', 'rotate-left', resetBtnTT),
          tool('DOWNLOAD_TO_MY_COMPUTER', 'download', actions.download, true),
          tool('DOWNLOAD_TO_MY_DRIVE', 'folder', actions.add, true),
          tool('MOVE_UP', 'caret-up', upBtnTT, true),
          tool('MOVE_DOWN', 'caret-down', downBtnTT, true),
          tool('DELETE_RESOURCE', 'trash-o', texts.remove, true),
          tool('DELETE_RUBRIC', 'trash-o', texts.remove, true),
        ]}
      />
    )
  }
}
