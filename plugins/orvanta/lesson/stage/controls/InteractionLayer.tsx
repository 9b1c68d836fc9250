/*
 * Draws an SVG over one card with the handles, frames and outlines of its components, and hands
 * presses and keys to a StageInteraction that is created once and kept while the layer is mounted.
 * Each render gives that object the newest props, then reads the selection, the components and the
 * editing mode from it. Components outside the frame get controls in the select mode or the
 * stage-wide one; the selection's frame comes after them and so lies above. A press on a frame
 * handle goes through pressFrame, which chooses between dragging the handle and pressing what lies
 * beneath.
 */
import './controls.css'
import { observer } from 'mobx-react-lite'
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { isGroup } from '../../commands/groupComponents.ts'
import type { Component } from '../../model/Component.ts'
import { getCardSize } from '../../model/cardSizes.ts'
import { INTERACTION_MODES, type InteractionMode } from '../card/modes.ts'
import { SvgLayer } from '../card/SvgLayer.tsx'
import { ANCHOR_COLOR } from './anchors/InteractionAnchor.tsx'
import { ComponentControls } from './ComponentControls.tsx'
import { isAdding } from './createPointerEvents.ts'
import { DragMarksView } from './DragMarksView.tsx'
import { controlBox } from './frames.ts'
import { type Control, InteractionControlFactory } from './InteractionControlFactory.ts'
import type { ControlProps, DragStart } from './interaction.ts'
import { listenToKeys } from './listenToKeys.ts'
import { componentIdOf, isForFingers, listenToPresses } from './listenToPresses.ts'
import { MovingComponentsContext } from './MovingComponents.ts'
import { runMenuAction } from './menu/runMenuAction.ts'
import { translate } from './moves/translate.ts'
import { ClickThroughSelectionControl } from './SelectionControl.tsx'
import { StageInteraction, type StageInteractionProps } from './StageInteraction.ts'
import { SELECTION_ID, selectionFrame } from './selection.ts'

const { SELECT, TRANSFORM, FILL, ACTION } = INTERACTION_MODES

/** The controls of a card's components, and what dragging them does. It serves one card only. */
export const InteractionLayer = observer(function InteractionLayer(props: StageInteractionProps) {
  const { model: card, composition, mode, scaleFactor, selectedByUser, annotateEnable } = props
  const moving = useContext(MovingComponentsContext)
  const [interaction] = useState(() => new StageInteraction(props, moving))
  // The listeners below are attached once, so without this they would go on using the first
  // render's card, scale and selection. It must also come before the selection is read further
  // down.
  interaction.props = props
  const layer = useRef<SVGSVGElement>(null)
  useLayoutEffect(() => {
    const stopListening = listenToPresses(
      layer.current!.closest('.card') ?? layer.current!,
      layer.current!,
      interaction,
    )
    const stopListeningToKeys = listenToKeys(interaction, layer.current!)
    return () => {
      stopListening()
      stopListeningToKeys()
      // A drag cut short by unmounting would otherwise leave its moved copies in the shared
      // MovingComponents, and the views would keep drawing them.
      interaction.cancel()
    }
  }, [interaction])

  const drawn = new Set(composition.map(({ id }) => id))
  // Only these two modes apply to the whole stage. While one lasts, the selection counts as empty
  // here, although interaction.selected still holds it; any other value falls back to SELECT or
  // TRANSFORM below.
  const stageMode =
    props.interactionMode === FILL || props.interactionMode === ACTION ? props.interactionMode : undefined
  const selected = stageMode ? [] : interaction.selected.filter(({ id }) => drawn.has(id))
  const frame = selectionFrame(selected, interaction.components)
  const editingMode = useEditingMode(interaction, frame)

  const shared: Omit<ControlProps, 'model'> = {
    ...getCardSize(card),
    cardModel: card,
    scaleFactor,
    inBuilder: interaction.inBuilder,
    selectedComponents: selected,
    selectedByUser,
    actionDecorations: props.actionDecorations,
    contextMenuEnable: props.contextMenuEnable,
    menuRequest: interaction.menuRequest,
    onComponentEvent: props.onComponentEvent,
    onCardEvent: props.onCardEvent,
    onActionSelectComponent: props.onActionSelectComponent,
    onDoubleClick: (event, model) => interaction.editText(model, event),
    onSelectionDidCreate: (_, { press, anchorProps }, [model]) =>
      interaction.pressComponent(model!, press, anchorProps),
  }

  function controlsOf(model: Component, interactionMode: InteractionMode): Control[] {
    const isHeld = Boolean(selectedByUser?.[model.id])
    const controls = InteractionControlFactory.create(model, mode, interactionMode, { isHeld })
    // ClickThroughSelectionControl draws nothing. Without it the list may become empty, and then
    // the component gets no controls element at all.
    return controls.filter((control) => control !== ClickThroughSelectionControl)
  }

  function renderControls(model: Component, interactionMode: InteractionMode) {
    const controls = controlsOf(model, interactionMode)
    if (controls.length === 0) return null
    const onModeChange = (next?: InteractionMode) =>
      interaction.setEditing(next && next !== interactionMode ? { id: model.id, mode: next } : undefined)
    const onContextMenuAction = (action: string) => {
      // The frame of several components is no record of the card, so its action has to be spread
      // over the selected ids. The records are then taken from the card itself, in the card's
      // order, not from the copies adjusted for display.
      const ids = (model === frame ? selected : [model]).map(({ id }) => id)
      const components = card.components.filter(({ id }) => ids.includes(id))
      runMenuAction(action, { src: { ...props, onModeChange }, card, components })
    }
    const onDragStart = (_: Event, dragStart: DragStart) =>
      model === frame
        ? pressFrame(interaction, dragStart)
        : interaction.pressComponent(model, dragStart.press, dragStart.anchorProps)
    // A co-editor's component lets presses through only when something this page may press lies
    // over it. Among the others, all but groups let them through.
    const own = {
      model,
      interactionMode,
      onModeChange,
      onContextMenuAction,
      onDragStart,
      onStep: interaction.stepAnchor,
      clickThrough: selectedByUser?.[model.id] ? interaction.isCovered(model) : !isGroup(model),
    }
    return <ComponentControls key={model.id} {...shared} {...own} controls={controls} />
  }

  const others = interaction.components.filter((component) => drawn.has(component.id) && component !== frame)
  // Later SVG elements lie on top, so the lowest ordinal goes first and a missing one counts as 0.
  // The filter has made a new array, so sorting in place leaves the list cached by
  // StageInteraction as it was.
  others.sort((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
  const { width, height } = getCardSize(card)
  return (
    <SvgLayer
      ref={layer}
      layer="interaction-layer"
      className="ov-interaction-layer"
      width={width * scaleFactor}
      height={height * scaleFactor}
    >
      {!annotateEnable && [
        ...others.map((component) => renderControls(component, stageMode ?? SELECT)),
        ...(frame?.id === SELECTION_ID ? selected : []).map((member) => (
          <ComponentControls key={`${member.id}-outline`} {...shared} model={member} controls={OUTLINE} />
        )),
        frame && renderControls(frame, editingMode ?? TRANSFORM),
      ]}
      <DragMarksView interaction={interaction} scale={scaleFactor} />
    </SvgLayer>
  )
})

/** The mode in which the selected component is edited, until Escape or another selection ends it. */
function useEditingMode(interaction: StageInteraction, frame: Component | undefined): InteractionMode | undefined {
  const { editing } = interaction
  const isCurrent = editing?.id === frame?.id
  useEffect(() => {
    if (!editing) return
    const leave = () => interaction.setEditing(undefined)
    // Another selection has another frame id, and several components share SELECTION_ID, so either
    // ends the editing. The state is cleared in the effect, not during rendering; until then the
    // hook already returns undefined.
    if (!isCurrent) return leave()
    const handleKeyDown = ({ key }: KeyboardEvent) => key === 'Escape' && leave()
    document.addEventListener('keydown', handleKeyDown)
    return () => document.removeEventListener('keydown', handleKeyDown)
  }, [interaction, editing, isCurrent])
  return isCurrent ? editing?.mode : undefined
}

/**
 * A press on a frame's handle drags that. Inside the frame it is a press on the selected component beneath, if any; and the
 * handles of a low box cover its text, which a double press opens there too. A finger beside a handle leaves it to a neighbour.
 */
function pressFrame(interaction: StageInteraction, { press, anchorProps }: DragStart): void {
  const { clientX, clientY } = press.pointer
  const hit = document.elementsFromPoint(clientX, clientY)
  const isBeside = anchorProps?.yields && isForFingers(press.event.target as Element)
  // A shape's grip reaches beyond what is seen of it.
  const beneath = isBeside ? hit.filter((element) => !element.matches('.ov-shape__grip')) : hit
  // The hits come topmost first, so the first element with an id belongs to the uppermost
  // component at this point.
  const component = interaction.find(beneath.map(componentIdOf).find(Boolean))
  const whole = component && interaction.wholeOf(component)
  const isSelected = whole && interaction.selected.includes(whole)
  const isInside = anchorProps?.onInteractionMove === translate
  // Inside the frame, a press goes to the component if it adds to the selection or if the
  // component is selected already. On a handle, only a finger in the margin of a yielding anchor
  // gives way, and only to a selectable component that lies clear of the whole selection.
  const isMeant = isInside ? isAdding(press) || isSelected : isBeside && whole && interaction.isNeighbour(whole)
  // Without an anchor, pressComponent falls back to moving. Otherwise the handle is dragged, and a
  // selected component beneath is passed along so that a tap without a drag can still open its
  // text.
  if (whole && isMeant) interaction.pressComponent(component, press)
  else interaction.pressAnchor(press, anchorProps, isSelected ? component : undefined)
}

/** Marks one of several selected components. */
const OUTLINE: Control[] = [
  function Outline({ model, scaleFactor }) {
    const { w, h, svgTransformWithoutScale } = controlBox('Outline', model, scaleFactor)
    // With no fill, the inside of the outline takes no presses by SVG's default, so they reach
    // what lies under it.
    const look = { fill: 'none', stroke: ANCHOR_COLOR, strokeDasharray: '3 3' }
    return <rect {...look} width={w} height={h} transform={svgTransformWithoutScale} />
  },
]
