/*
 * Renders two toolbars for the nodes of a tree: one adds and moves members, the other resets or
 * deletes the selected node. Both get the setup in init, and the selected node with its container
 * through checkToolbarStatus, and read these fields whenever they render. Nothing in the tree is
 * changed here: a click, or a choice in the add menu, goes out as an event for a listener to act
 * on.
 */
import type { MouseEvent, ReactNode } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { ToolbarView } from '#ui-kit/legacy/menus/ToolbarView.ts'
import { AddMenu } from './AddMenu.ts'
import type { BuilderSetup } from './BuilderSetup.ts'
import type { PackNode } from './PackTree.tsx'

/** A toolbar whose tools work on the selected node. */
class NodeToolbar extends ToolbarView {
  declare setup: BuilderSetup
  declare node?: PackNode
  declare container?: PackNode

  override init({ setup, ...options }: { setup: BuilderSetup }): void {
    super.init(options)
    this.setup = setup
  }

  override checkToolbarStatus(node?: PackNode, container?: PackNode): void {
    // Both fields are written even when undefined, so a call without arguments clears the earlier
    // selection.
    Object.assign(this, { node, container })
  }

  /** Stored, and not the top of the tree. */
  protected get isMember(): boolean {
    return Boolean(this.node?.id && this.container?.id)
  }
}

/** Adds and moves members. */
export class PackTreeToolbar extends NodeToolbar {
  declare private menu: AddMenu

  override get EVENTS() {
    return { ...super.EVENTS, ACTION_SELECTED: 'action:selected', MOVE_UP: 'item:move:up', MOVE_DOWN: 'item:move:down' }
  }

  override init(options: { setup: BuilderSetup }): void {
    super.init(options)
    // The menu needs the setup, which super.init has just stored, so it can't be made any earlier.
    this.menu = new AddMenu(this.setup.actionList(), (chosen) => this.trigger(this.EVENTS.ACTION_SELECTED, chosen))
    this.untilDestroyed(() => this.menu.destroy())
  }

  override _tplContent(): ReactNode {
    const { addBtnLbl, upBtnTT, downBtnTT } = this.setup.texts().tool
    const { node, container, isMember } = this
    // `end` is the index at which a move has nowhere to go: 0 for up, -1 for down, so a sole
    // member has both disabled. The node is compared by identity and has to be the very object
    // that the container holds.
    const mover = (icon: string, label: string, event: string, end: number) => (
      <IconButton
        icon={icon}
        label={label}
        disabled={!isMember || container?.items.at(end) === node}
        repeats
        onClick={() => this.trigger(event, { treeItem: node })}
      />
    )
    // The button is disabled unless isMember holds, so there is a node by the time this runs.
    const handleAdd = ({ currentTarget }: MouseEvent) => this.menu.open(node!, currentTarget)
    return (
      <div className="toolbar-inner ov-pack-toolbar">
        <Button icon="p-icon-plus" text={addBtnLbl} disabled={!isMember} action={handleAdd} />
        <div className="toolbar-section">
          {mover('p-icon-caret-up', upBtnTT, this.EVENTS.MOVE_UP, 0)}
          {mover('p-icon-caret-down', downBtnTT, this.EVENTS.MOVE_DOWN, -1)}
        </div>
      </div>
    )
  }
}

/** Resets the form on show, and deletes members. */
export class PackDetailsToolbar extends NodeToolbar {
  override get EVENTS() {
    return { ...super.EVENTS, DELETE: 'details:delete', RESET: 'details:reset' }
  }

  override _tplContent(): ReactNode {
    const { node, setup } = this
    return (
      <div className="toolbar-inner ov-pack-toolbar mod-end">
        <Button
          buttonType={3}
          icon="p-icon-rotate-left"
          text={this.lang.badge.builder.toolbar.properties.reset}
          disabled={!node || !setup.canReset(node)}
          action={() => this.trigger(this.EVENTS.RESET, { item: node })}
        />
        <Button
          buttonType={3}
          icon="p-icon-trash-o"
          text={setup.texts().deleteItem.yesText}
          disabled={!this.isMember}
          action={() => this.trigger(this.EVENTS.DELETE, { item: node })}
        />
      </div>
    )
  }
}
