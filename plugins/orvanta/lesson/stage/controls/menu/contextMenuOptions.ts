/*
 * Builds the list of actions that a component's menu shows, from the component, the interaction
 * mode, the selection and whether the builder is on. Editing a pivot, editing points and cropping
 * each replace the whole menu by one way out, and an activity gets deletion alone. For the rest a
 * flat list is made in which each option may carry a permission; it is filtered first and nested
 * into submenus afterwards. That order matters, since a head whose options were all filtered out
 * is recognised by its empty list of children.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { TextUtils } from '#foundation/utils/TextUtils.ts'
import { MenuItemFilter, SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { COMPONENT_ACTION_TYPES as ACTION } from '../../../commands/COMPONENT_ACTION_TYPES.ts'
import { isGroup } from '../../../commands/groupComponents.ts'
import type { Component } from '../../../model/Component.ts'
import { INTERACTION_MODES, type InteractionMode } from '../../card/modes.ts'
import { ShapePaths } from '../../geometry/ShapePaths.ts'
import { POLYGONAL_CLOSED_SHAPE_TYPES } from '../../geometry/shapeTypes.ts'
import { isApple, shortcutText } from '../../keyboard/shortcuts.ts'
import { restrictorsOf } from '../cardInteractions.ts'

export interface MenuOption {
  text: string
  icon?: string
  action?: string
  shortcut?: string
  /** Shown only when true. */
  permission?: boolean
  /** Makes it the head of the submenu of that name. */
  name?: string
  /** Puts it into the submenu of that name. */
  group?: string
  /**
   * Present on the head of a submenu, where it may be empty while the menu is being nested, and
   * absent on a plain option.
   */
  children?: MenuOption[]
}

export interface MenuSubject {
  model: Component
  interactionMode?: InteractionMode
  /**
   * Left out, it counts as false, which hides cropping, configuring, links, anchors and builder
   * actions.
   */
  inBuilder?: boolean
  /**
   * Left out, it counts as an empty selection, and the menu is then that of a single component.
   */
  selectedComponents?: readonly Component[]
}

/** What the menu offers for a component now, in its submenus. */
export function getOptions(subject: MenuSubject): MenuOption[] {
  const texts = lang.core.cardComponent
  const { model, interactionMode } = subject
  if (interactionMode === INTERACTION_MODES.EDIT_ORIGIN) {
    return [{ text: texts.contextMenuOptionStopEditingPivot, action: ACTION.STOP_EDITING_PIVOT }]
  }
  if (interactionMode === INTERACTION_MODES.EDIT_POINTS) {
    return [{ text: texts.contextMenuOptionStopEditingPoints, action: ACTION.STOP_EDITING_POINTS }]
  }
  // Cropping is left by the same action that the full menu offers to begin it; the two modes above
  // have stop actions of their own.
  if (interactionMode === INTERACTION_MODES.CROP_IMAGE) {
    return [{ text: texts.contextMenuOptionStopCropping, action: ACTION.CROP_IMAGE }]
  }
  // Two type values stand for an activity, and both must be caught here, before the general
  // options are built.
  const isActivity = model.type === COMPONENT_TYPE.LEARNINGACTIVITY || model.type === COMPONENT_TYPE.LEARNING_ACTIVITY
  return isActivity ? [deleteOption()] : intoSubmenus(MenuItemFilter.filter(contextMenuOptions(subject), model))
}

/**
 * Nests a flat list by name and group. A head must come before its options: an option whose group
 * has no head yet lands at the top level. So a head named 'order', two options of that group and a
 * deletion become two entries, the first with two children.
 */
export function intoSubmenus(options: readonly MenuOption[]): MenuOption[] {
  const submenus = new Map<string | undefined, MenuOption[]>()
  const top: MenuOption[] = []
  for (const option of options) {
    // Ungrouped options look up undefined, which is not a key since a head needs a non-empty name,
    // and so go to the top. A second head of the same name is dropped, and its options join the
    // first.
    if (!option.name) (submenus.get(option.group) ?? top).push(option)
    else if (!submenus.has(option.name)) {
      // The map and the head share this one array, so options pushed later through the map appear
      // under the head that is already in place.
      const children: MenuOption[] = []
      submenus.set(option.name, children)
      top.push({ text: option.text, icon: option.icon, children })
    }
  }
  // A plain option has no children at all, and undefined differs from 0, so it stays; what goes is
  // a head with an empty list.
  return top.filter(({ children }) => children?.length !== 0)
}

/**
 * The full list before filtering, in the order in which it is shown. What doesn't apply is still
 * in it, with a false permission. A submenu's options follow its head directly, as the nesting
 * needs.
 */
function contextMenuOptions({ model, inBuilder = false, selectedComponents = [] }: MenuSubject): MenuOption[] {
  const texts = lang.core.cardComponent
  const count = selectedComponents.length
  // An empty selection counts as single too, so the options for one component remain when nothing
  // is reported as selected.
  const isSingle = count <= 1
  const isShape = model.type === COMPONENT_TYPE.SHAPE
  const isLink = model.type === COMPONENT_TYPE.EMBEDDABLE || model.type === COMPONENT_TYPE.WEBPAGE
  // Not every shape has vertices to edit: a circle is refused here, whereas closed polygonal types
  // pass.
  const hasPoints = isShape && POLYGONAL_CLOSED_SHAPE_TYPES.includes(ShapePaths.getShapeType(model))
  const canCrop = inBuilder && model.type === COMPONENT_TYPE.IMAGE
  const limits = restrictorsOf(model)
  const anchorTexts = lang.card.components.menu.anchor
  // An option that switches something shows a tick instead of its own icon while that is on.
  const mark = (isOn: boolean | undefined, icon: string) => (isOn ? 'check' : icon)
  // The permission goes to the options, not to the head, which is dropped later if none of them
  // remains. An option's own permission is spread after the group's and replaces it rather than
  // adding to it. With two components selected, aligning is allowed by the group while
  // distributing, which asks for more than two, is not. An own permission must therefore be at
  // least as strict as the group's.
  const submenu = (name: string, text: string, icon: string, permission: boolean, options: MenuOption[]) => [
    { name, text, icon: `p-icon-${icon}` },
    ...options.map((option) => ({ permission, ...option, group: name })),
  ]

  return [
    { ...option(ACTION.DUPLICATE, texts.contextMenuOptionDuplicate, 'duplicate'), shortcut: shortcutText('D') },
    { ...option(ACTION.GROUP, texts.contextMenuOptionGroup, 'group', !isSingle), shortcut: shortcutText('G') },
    {
      ...option(ACTION.UNGROUP, texts.contextMenuOptionUngroup, 'ungroup', isSingle && isGroup(model)),
      shortcut: shortcutText('G', true),
    },
    option(ACTION.CROP_IMAGE, texts.contextMenuOptionCrop, 'crop', canCrop),
    option(ACTION.EDIT_POINTS, texts.contextMenuOptionEditPoints, 'edit-points', hasPoints),
    option(
      ACTION.CONFIGURE,
      texts.contextMenuOptionConfigure,
      'gear',
      inBuilder && model.type === COMPONENT_TYPE.EMBEDDABLE,
    ),
    option(
      ACTION.DISPLAY_LINK,
      model.blob.isLink ? texts.contextMenuOptionDisplayPage : texts.contextMenuOptionDisplayLink,
      'chain',
      inBuilder && isLink && Boolean(model.blob.url),
    ),
    ...submenu('order', texts.contextMenuOptionOrder, 'layers', true, [
      option(ACTION.BRING_TO_FRONT, texts.contextMenuOptionBringToFront, 'angle-double-up'),
      option(ACTION.BRING_FORWARDS, texts.contextMenuOptionBringForwards, 'caret-up'),
      option(ACTION.SEND_BACKWARDS, texts.contextMenuOptionSendBackwards, 'caret-down'),
      option(ACTION.SEND_TO_BACK, texts.contextMenuOptionSendToBack, 'angle-double-down'),
    ]),
    ...submenu('rotate', texts.contextMenuOptionRotate, 'rotate-left', true, [
      option(ACTION.ROTATE_CLOCKWISE, texts.contextMenuOptionRotateClockwise, 'rotate-right'),
      option(ACTION.ROTATE_COUNTER_CLOCKWISE, texts.contextMenuOptionRotateCounterClockwise, 'rotate-left'),
      option(ACTION.FLIP_HORIZONTAL, texts.contextMenuOptionFlipHorizontal, 'arrows-h'),
      option(ACTION.FLIP_VERTICAL, texts.contextMenuOptionFlipVertical, 'arrows-v'),
      option(
        ACTION.EDIT_ORIGIN,
        texts.contextMenuOptionEditPivot,
        'map-marker',
        !isGroup(model) && !ShapePaths.isOpenShape(model),
      ),
    ]),
    ...submenu('align', texts.contextMenuOptionAlign, 'align-horizontal-left', !isSingle, [
      option(ACTION.ALIGN_HORIZONTAL_LEFT, texts.contextMenuOptionAlignLeft, 'align-horizontal-left'),
      option(ACTION.ALIGN_HORIZONTAL_CENTER, texts.contextMenuOptionAlignCenter, 'align-horizontal-center'),
      option(ACTION.ALIGN_HORIZONTAL_RIGHT, texts.contextMenuOptionAlignRight, 'align-horizontal-right'),
      option(ACTION.ALIGN_VERTICAL_TOP, texts.contextMenuOptionAlignTop, 'align-vertical-top'),
      option(ACTION.ALIGN_VERTICAL_MIDDLE, texts.contextMenuOptionAlignMiddle, 'align-vertical-middle'),
      option(ACTION.ALIGN_VERTICAL_BOTTOM, texts.contextMenuOptionAlignBottom, 'align-vertical-bottom'),
      option(ACTION.DISTRIBUTE_HORIZONTAL, texts.contextMenuOptionDistributeHorizontal, 'arrows-h', count > 2),
      option(ACTION.DISTRIBUTE_VERTICAL, texts.contextMenuOptionDistributeVertical, 'arrows-v', count > 2),
    ]),
    ...submenu('anchor', texts.contextMenuOptionAnchor, 'anchor', inBuilder, [
      option(ACTION.ANCHOR, anchorTexts.all, mark(limits.anchor, 'anchor')),
      option(ACTION.ANCHOR_MOVE, anchorTexts.move, mark(limits.anchorMove, 'anchor-move')),
      option(ACTION.ANCHOR_RESIZE, anchorTexts.resize, mark(limits.anchorResize, 'anchor-resize')),
      option(ACTION.ANCHOR_ROTATE, anchorTexts.rotate, mark(limits.anchorRotate, 'anchor-rotate')),
    ]),
    option(
      CLONE_ON_DRAG,
      texts.contextMenuOptionCloneOnDrag,
      mark(Boolean(model.blob.actions?.builder?.cloneOnDrag), 'linestyle-star'),
      inBuilder && isSingle,
    ),
    option(ACTION.ACTIONS, texts.contextMenuOptionActions, 'gears', inBuilder && isSingle),
    { text: SEPARATOR },
    deleteOption(),
  ]
}

/** The menu's own action: it gives or takes the one builder action that needs no panel. */
export const CLONE_ON_DRAG = 'toggleCloneOnDrag'

/** Texts may hold entities, such as that of the degree sign. */
function option(action: string, text: string, icon: string, permission?: boolean): MenuOption {
  // The permission key is left out when none is given. Were it present as undefined, it would
  // overwrite the group's permission when a submenu spreads the option over it.
  return {
    action,
    text: TextUtils.get(text),
    icon: `p-icon-${icon}`,
    ...(permission !== undefined && { permission }),
  }
}

/**
 * Carries no permission, as it is offered for activities and all other components alike. The
 * shortcut's text is chosen at each call by platform.
 */
function deleteOption(): MenuOption {
  const text = lang.core.cardComponent.contextMenuOptionDelete
  return { ...option(ACTION.REMOVE, text, 'trash-o'), shortcut: isApple() ? '⌫' : 'Backspace' }
}
