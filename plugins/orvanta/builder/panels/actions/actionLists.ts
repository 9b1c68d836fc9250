/*
 * Ties each way of picking components to the codec functions that read and change the matching
 * list of an action, and works out from that table which lists an action type has and how the
 * stage outlines the components. pickModesOf filters the table by kind, listedComponents reads
 * through it, and updateDecorations joins the two for the components on a card.
 */
import type { BuilderAction, Component, ComponentModels } from '#lesson/model/Component.ts'
import { type BuilderActionType, ComponentActionsCodec as Codec } from '#lesson/model/ComponentActionsCodec.ts'

export type PickMode = 'show' | 'hide' | 'reorder' | 'drag'

interface ActionList {
  kind: BuilderActionType
  read: (action: BuilderAction) => ComponentModels
  add: (action: BuilderAction, component: Component) => void
  remove: (action: BuilderAction, component: Component) => void
  outline: Outline
}

interface Outline {
  stroke: string
  fill: string
  strokeDasharray: string
}

const outline = (stroke: string, fill = 'transparent', strokeDasharray = 'none'): Outline => ({
  stroke,
  fill,
  strokeDasharray,
})

export const OUTLINES = {
  edited: outline('#0066FF'),
  listed: outline('rgb(46, 204, 113)', 'rgba(46, 204, 113, 0.3)'),
  hidden: outline('rgb(231, 76, 60)', 'rgba(231, 76, 60, 0.3)'),
  pickable: outline('rgb(152, 152, 152)', 'transparent', '10, 10'),
}

/** The lists of components that actions hold, by the mode in which each is picked. */
export const ACTION_LISTS: Record<PickMode, ActionList> = {
  show: {
    kind: 'SHOW_AND_HIDE',
    read: Codec.getShowOnSelectComponentModels,
    add: Codec.addShowOnSelectComponentModel,
    remove: Codec.removeShowOnSelectComponentModel,
    outline: OUTLINES.listed,
  },
  hide: {
    kind: 'SHOW_AND_HIDE',
    read: Codec.getHideOnSelectComponentModels,
    add: Codec.addHideOnSelectComponentModel,
    remove: Codec.removeHideOnSelectComponentModel,
    outline: OUTLINES.hidden,
  },
  reorder: {
    kind: 'REORDER',
    read: Codec.getReorderComponentModels,
    add: Codec.addReorderComponentModel,
    remove: Codec.removeReorderComponentModel,
    outline: OUTLINES.listed,
  },
  drag: {
    kind: 'DRAG_AND_DROP',
    read: Codec.getDragAndDropComponentModels,
    add: Codec.addDragAndDropComponentModel,
    remove: Codec.removeDragAndDropComponentModel,
    outline: OUTLINES.listed,
  },
}

/**
 * SHOW_AND_HIDE gives show and hide, in the order of the table; a type without a list, such as
 * GO_TO_CARD, gives an empty array.
 */
export function pickModesOf(kind: BuilderActionType): PickMode[] {
  return (Object.keys(ACTION_LISTS) as PickMode[]).filter((mode) => ACTION_LISTS[mode].kind === kind)
}

export function listedComponents(mode: PickMode, action: BuilderAction, onCard: readonly Component[]): Component[] {
  return Codec.getChosenComponents(ACTION_LISTS[mode].read(action), onCard)
}

interface Editing {
  actionType: BuilderActionType
  action: BuilderAction
  pickMode: PickMode | ''
}

/** How the stage outlines the edited component, those in its action, and those that can still be picked. */
export function updateDecorations(
  { actionType, action, pickMode }: Editing,
  editedId: string,
  onCard: readonly Component[],
) {
  // The edited component's outline is set first, so a list that holds it, or a pick mode that is
  // on, replaces it below.
  const decorations: Record<string, Outline | string> = { [editedId]: OUTLINES.edited }
  // A later mode wins. A component in both lists ends with the outline for hidden, and while hide
  // is being picked, one that is only in the show list ends as pickable.
  for (const mode of pickModesOf(actionType)) {
    const listed = listedComponents(mode, action, onCard)
    for (const component of onCard) {
      // Compared by identity, so the listed components must be the very objects of onCard, not
      // copies.
      if (listed.includes(component)) decorations[component.id] = ACTION_LISTS[mode].outline
      else if (mode === pickMode) decorations[component.id] = OUTLINES.pickable
    }
  }
  // The mode travels in the same record as the outlines, which is why its values may also be
  // strings.
  return { ...decorations, pickMode }
}
