import { createRef, memo, Component as ReactComponent, type ReactNode, useEffect, useRef, useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import type { Component } from '../../model/Component.ts'
import { seeksRoom } from '../../model/newPicture.ts'
import { useMovingCopy } from '../controls/MovingComponents.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { attempt } from './attempt.ts'
import { ComponentTypeRegistry, type ViewElementProps } from './ComponentTypeRegistry.tsx'
import { drawInTurn } from './drawInTurn.ts'
import { Fallible } from './Fallible.tsx'
import type { LayerProps, Photographable, ViewSettings } from './ViewProps.ts'

export interface ComponentLayerProps extends LayerProps {
  composition: readonly Component[]
  settings: ViewSettings
  selectedComponents?: readonly Component[]
}

const NEED_THEIR_CARD: string[] = [COMPONENT_TYPE.GROUP, COMPONENT_TYPE.TOOL]

const MOST_AT_ONCE = 300
/** Of the rest. */
const MORE_AT_ONCE = 100
/** A calculator, or a game, is as much to draw as so many others. */
const INSTRUMENT = 10
const INSTRUMENTS: string[] = [COMPONENT_TYPE.TOOL, COMPONENT_TYPE.LEARNINGACTIVITY, COMPONENT_TYPE.LEARNING_ACTIVITY]

/** Base of the layers whose components are drawn by their views. */
export abstract class CardComponentLayer<Props = object> extends ReactComponent<ComponentLayerProps & Props> {
  /** The types of component that the layer holds. */
  static readonly members: readonly string[] = []

  static orderMembers(a: Component, b: Component): number {
    return (a.ordinal ?? 0) - (b.ordinal ?? 0)
  }

  private readonly photographed = createRef<Photographable>()

  requestScreenshot(): Promise<unknown> {
    return this.photographed.current?.requestScreenshot?.() ?? Promise.resolve()
  }

  /** Views work in card pixels; the layer is scaled as a whole, so that lines break alike at every size. */
  protected renderLayer(name: string, isPhotographed: (component: Component) => boolean): ReactNode {
    const { composition, settings, model, selectedComponents = [], width, height, scaleFactor } = this.props
    const photographed = composition.findLast(isPhotographed)
    const needsItsCard = (component: Component) => NEED_THEIR_CARD.includes(component.type) || seeksRoom(component)
    const selectedId = selectedComponents.length === 1 ? selectedComponents[0]?.id : undefined
    const finestLine = `${Math.ceil(1 / scaleFactor)}px`
    const style = { width, height, transform: `scale(${scaleFactor})`, '--ov-finest-line': finestLine }
    return (
      <div className="ov-card-layer" data-layer={name} style={style}>
        <Composition key={model.id} components={composition}>
          {(component, index) => (
            <LayerComponent
              key={component.id ?? index}
              {...settings}
              model={component}
              isSelected={component.id === selectedId}
              cardModel={needsItsCard(component) ? model : undefined}
              ref={component === photographed ? this.photographed : undefined}
            />
          )}
        </Composition>
      </div>
    )
  }
}

interface CompositionProps {
  components: readonly Component[]
  children(component: Component, index: number): ReactNode
}

/**
 * What goes beyond any ordinary card is drawn while the page can be used, so many at a time, and of many cards one after the other:
 * React would draw what is left of all in one go. An edit shows at once on what is drawn already.
 */
function Composition({ components, children }: CompositionProps) {
  const [work, setWork] = useState(MOST_AT_ONCE)
  const drawnCount = countWithin(work, components)
  const isUnfinished = drawnCount < components.length
  useEffect(() => (isUnfinished ? drawInTurn(() => setWork(work + MORE_AT_ONCE)) : undefined), [isUnfinished, work])
  return (
    <>
      {components.slice(0, drawnCount).map(children)}
      {isUnfinished && <span hidden data-unfinished />}
    </>
  )
}

function countWithin(work: number, components: readonly Component[]): number {
  let count = 0
  for (let left = work; left > 0 && count < components.length; count++)
    left -= INSTRUMENTS.includes(components[count]!.type) ? INSTRUMENT : 1
  return count
}

const LayerComponent = memo(function LayerComponent(props: ViewElementProps) {
  const model = useMovingCopy(props.model)
  const renderPlaceholder = () => (
    <div className="ov-component" data-component-id={model.id} style={transformOf(model).viewStyles}>
      <MissingContent />
    </div>
  )
  const failures = useRef(0)
  const handleFailure = (error: Error) => {
    failures.current++
    ErrorLog.error('Card -> draw', error)
    return renderPlaceholder()
  }
  return (
    <Fallible record={props.model} fallback={renderPlaceholder}>
      <RegisteredView key={failures.current} {...props} model={model} onFailure={handleFailure} />
    </Fallible>
  )
})

const RegisteredView = attempt((props: ViewElementProps) => {
  requireReadable(props.model)
  return ComponentTypeRegistry.create(props.model.type, props)
})

/** Fails on values of which no text can be made, as React otherwise does, with the styles and attributes that views make of them. */
function requireReadable({ styles, blob }: Component): void {
  const values = [styles, blob].flatMap((record) => Object.values(record)).filter(isObject)
  // The build would drop a plain `String(value)`.
  values.flatMap((value) => [value, ...Object.values(value).filter(isObject)]).join()
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null
