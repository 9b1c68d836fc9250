/*
 * Carries out an action chosen in a component's menu. Most go on to the editing service together
 * with the request; the switch for cloning on drag is handled here, by writing the component's
 * builder action and sending the resulting changes as an edit.
 */
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { ComponentEditingService, type EditRequest } from '../../../commands/ComponentEditingService.ts'
import { type EditHandlers, sendEdit } from '../../../commands/sendEdit.ts'
import { ComponentActionsCodec } from '../../../model/ComponentActionsCodec.ts'
import { CLONE_ON_DRAG } from './contextMenuOptions.ts'

/** Carries out what was chosen in a component's menu. */
export function runMenuAction(action: string, request: EditRequest & { src: EditHandlers }): void {
  if (action === CLONE_ON_DRAG) toggleCloneOnDrag(request)
  else ComponentEditingService.callAction({ ...request, action })
}

/**
 * Acts on the first component of the request and does nothing without one.
 */
function toggleCloneOnDrag({ src, card, components: [component] = [] }: EditRequest & { src: EditHandlers }): void {
  if (!component) return
  const { BUILDER_ACTION, write } = ComponentActionsCodec
  // The state is read from the component itself, so choosing the same action again undoes it.
  const isOn = Boolean(component.blob.actions?.builder?.cloneOnDrag)
  const written = isOn
    ? write(BUILDER_ACTION.NONE, {}, undefined, card, component)
    : write(BUILDER_ACTION.CLONE_ON_DRAG, { cloneOnDrag: { enabled: true } }, undefined, card, component)
  // The codec answers with a list of components and their changes, so all of them go out in one
  // batch.
  const components = written.map(({ componentModel, changes }) => ({
    component: componentModel,
    changes: { blob: changes },
  }))
  void sendEdit(src.onComponentEvent, {
    src,
    type: COMPONENT_EVENT.BATCH_UPDATE,
    data: { cardId: card.id, components },
  })
}
