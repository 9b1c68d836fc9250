import { action } from 'mobx'
import { LessonToolStore as store } from '#lesson/commands/lessonToolStores.ts'
import type { Component, ComponentStyles } from '#lesson/model/Component.ts'
import { blendStyles, lookOf } from '../bar/style/restyle.ts'

/** Takes the seven values of a look into the tool store. A colour that can't be read is kept as it is written. */
export const readLook = action((styles: ComponentStyles): void => {
  const look = lookOf(styles)
  store.setComponentFill(look.fill)
  store.setComponentFillOpacity(look.fillOpacity)
  store.setComponentBorder(look.border)
  store.setComponentBorderOpacity(look.borderOpacity)
  store.setComponentBorderWidth(look.borderWidth)
  store.setComponentBorderStyle(look.borderStyle)
  store.setComponentOpacity(look.opacity)
})

export function lookInStore(): ComponentStyles {
  return {
    fill: store.componentFill,
    fillOpacity: store.componentFillOpacity / 100,
    stroke: store.componentBorder,
    strokeOpacity: store.componentBorderOpacity / 100,
    strokeWidth: store.componentBorderWidth,
    strokeDashArray: store.componentBorderStyle,
    baseOpacity: store.componentOpacity / 100,
  }
}

/** A copy that has the look under the names of shapes and of boxes alike. */
export function withLook(component: Component, look: ComponentStyles): Component {
  const asBox = { backgroundColor: look.fill, borderColor: look.stroke, borderWidth: look.strokeWidth }
  return { ...component, styles: blendStyles({ ...component.styles, ...look, ...asBox, borderStyle: 'solid' }) }
}
