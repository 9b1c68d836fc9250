import { Component, type ComponentType, createElement, type ReactNode, type Ref } from 'react'
import type { LayerProps } from './ViewProps.ts'

/** Each layer's class with its key and own properties, the lowest layer first. */
export class Layers extends Map<ComponentType<never>, { key: string }> {
  add<Props extends object>(
    key: string,
    Layer: ComponentType<Props>,
    props: NoInfer<Omit<Props, keyof LayerProps>>,
  ): void {
    this.set(Layer as ComponentType<never>, { ...props, key })
  }
}

export interface CardLayerContainerProps extends LayerProps {
  layers: Layers
  offsetX: number
  offsetY: number
  sheetRef: Ref<HTMLDivElement>
  /** The background. */
  children?: ReactNode
}

/** The card itself, as large as it is seen. Its layers lie in it one above the other, from its top left corner. */
export class CardLayerContainer extends Component<CardLayerContainerProps> {
  private readonly instances = new Map<string, unknown>()

  getLayer<Layer>(key: string): Layer | undefined {
    return this.instances.get(key) as Layer | undefined
  }

  removeLayerKey(key: string): void {
    this.instances.delete(key)
  }

  override render(): ReactNode {
    const { layers, offsetX, offsetY, sheetRef, children, ...shared } = this.props
    const { width, height, scaleFactor } = shared
    const style = { left: offsetX, top: offsetY, width: width * scaleFactor, height: height * scaleFactor }
    return (
      <div ref={sheetRef} className="ov-card-sheet" style={style}>
        {children}
        {[...layers].map(([Layer, props]) => {
          const ref = (layer: unknown) => {
            this.instances.set(props.key, layer)
            return () => this.removeLayerKey(props.key)
          }
          // `add` has checked that these are the layer's properties.
          return createElement(Layer as ComponentType<{ ref: unknown }>, { ...shared, ...props, ref })
        })}
      </div>
    )
  }
}
