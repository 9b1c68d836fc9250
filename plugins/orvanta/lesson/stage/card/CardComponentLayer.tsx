/*
 * Draws a layer's components in the order of `composition`, each inside a memoised shell that puts
 * a moving copy in place of the stored model and has a placeholder for a view that fails. A
 * subclass names its types in `members` and calls `renderLayer`, which also remembers the one view
 * that `requestScreenshot` will later ask.
 */
import { createRef, memo, Component as ReactComponent, type ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import type { Component } from '../../model/Component.ts'
import { seeksRoom } from '../../model/newPicture.ts'
import { useMovingCopy } from '../controls/MovingComponents.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { ComponentTypeRegistry, type ViewElementProps } from './ComponentTypeRegistry.tsx'
import { Fallible } from './Fallible.tsx'
import type { LayerProps, Photographable, ViewSettings } from './ViewProps.ts'

export interface ComponentLayerProps extends LayerProps {
  composition: readonly Component[]
  settings: ViewSettings
  selectedComponents?: readonly Component[]
}

const NEED_THEIR_CARD: string[] = [COMPONENT_TYPE.GROUP, COMPONENT_TYPE.TOOL]

/** Base of the layers whose components are drawn by their views. */
export abstract class CardComponentLayer<Props = object> extends ReactComponent<ComponentLayerProps & Props> {
  /** The types of component that the layer holds. */
  static readonly members: readonly string[] = []

  /**
   * Lowest ordinal first; a component without one counts as 0.
   */
  static orderMembers(a: Component, b: Component): number {
    return (a.ordinal ?? 0) - (b.ordinal ?? 0)
  }

  private readonly photographed = createRef<Photographable>()

  /**
   * Resolves at once if no component was chosen or its view takes no screenshots.
   */
  requestScreenshot(): Promise<unknown> {
    return this.photographed.current?.requestScreenshot?.() ?? Promise.resolve()
  }

  /** Views work in card pixels; the layer is scaled as a whole, so that lines break alike at every size. */
  protected renderLayer(name: string, isPhotographed: (component: Component) => boolean): ReactNode {
    const { composition, settings, model, selectedComponents = [], width, height, scaleFactor } = this.props
    // Of several matches the last in drawing order is taken.
    const photographed = composition.findLast(isPhotographed)
    // The others go without the card: it would be a changed prop for their memoised shells
    // whenever the card changes, and redraw them for nothing.
    const needsItsCard = (component: Component) => NEED_THEIR_CARD.includes(component.type) || seeksRoom(component)
    const selectedId = selectedComponents.length === 1 ? selectedComponents[0]?.id : undefined
    // The layer's scale thins lines too: at 0.4, 1 / 0.4 = 2.5 is rounded up to 3px, which shows
    // as 1.2 pixels and so not less than one.
    const finestLine = `${Math.ceil(1 / scaleFactor)}px`
    const style = { width, height, transform: `scale(${scaleFactor})`, '--ov-finest-line': finestLine }
    return (
      <div className="ov-card-layer" data-layer={name} style={style}>
        {composition.map((component, index) => (
          <LayerComponent
            key={component.id ?? index}
            {...settings}
            model={component}
            isSelected={component.id === selectedId}
            cardModel={needsItsCard(component) ? model : undefined}
            ref={component === photographed ? this.photographed : undefined}
          />
        ))}
      </div>
    )
  }
}

const LayerComponent = memo(function LayerComponent(props: ViewElementProps) {
  const model = useMovingCopy(props.model)
  const renderPlaceholder = () => (
    <div className="ov-component" data-component-id={model.id} style={transformOf(model).viewStyles}>
      <MissingContent />
    </div>
  )
  return (
    <Fallible record={props.model} fallback={renderPlaceholder}>
      <RegisteredView {...props} model={model} />
    </Fallible>
  )
})

/**
 * A component of its own, so that the look-up by type runs beneath `Fallible` and not in the shell
 * that renders it.
 */
const RegisteredView = (props: ViewElementProps) => ComponentTypeRegistry.create(props.model.type, props)
