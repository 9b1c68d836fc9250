/*
 * Shows one section of settings at a time and reports each change as a few styles through
 * `onChange`, without altering the components. What is chosen by the user also becomes the look of
 * the next new shape, if a shape is among the components. The shown section is kept here or by the
 * owner.
 */
import { useState } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import type { Component, ComponentStyles } from '#lesson/model/Component.ts'
import { DropdownSection, ToolChoices, ToolSlider } from '../base/dropdownParts.tsx'
import { DashPatterns } from './ComponentBorderStyle.tsx'
import { LessonToolsColorPalette } from './LessonToolsColorPalette.tsx'
import { fillOf, lookOf, ofType, percentOf, strokeOf } from './restyle.ts'

interface PropertySectionsProps {
  components: readonly Component[]
  /** For an owner that keeps the shown section from one opening to the next. */
  section?: [shown: string, show: (section: string) => void]
  onChange: (styles: ComponentStyles, isAdjusting?: boolean) => unknown
}

/** Fill, border, dashes and opacity of components, one section at a time. They show the first component's values. */
export function PropertySections({ components, section, onChange }: PropertySectionsProps) {
  const texts = lang.lessonTools.toolComponentProperties
  const hasShape = components.some(ofType(COMPONENT_TYPE.SHAPE))
  // The order matters: without a shape the list is cut after the first two, so fill and border
  // have to lead it.
  const modes = [
    { value: 'fill', iconCls: 'p-icon-paint-bucket', text: texts.fillColor },
    { value: 'border', iconCls: 'p-icon-square-o', text: texts.borderColor },
    { value: 'dashes', iconCls: 'p-icon-border-dash', text: texts.borderStyle },
    { value: 'opacity', iconCls: 'p-icon-transparency-icon', text: texts.opacity },
  ].slice(0, hasShape ? 4 : 2)
  // Called even when the owner passes `section`, because React needs the same hooks in each
  // render.
  const ownSection = useState('fill')
  const [chosen, setChosen] = section ?? ownSection
  // The chosen section may not be on offer: after "dashes" for a shape, a text alone shows "fill".
  // `chosen` itself isn't reset, so "dashes" comes back with the next shape.
  const mode = modes.some(({ value }) => value === chosen) ? chosen : 'fill'
  const styles = components[0]?.styles ?? {}

  const change = (changes: ComponentStyles, isAdjusting = false) => {
    // Values passed while a slider is held are not remembered. The first component's styles fill
    // up the rest, since `rememberShapeStyles` writes the whole look and not just what changed.
    if (hasShape && !isAdjusting) rememberShapeStyles({ ...styles, ...changes })
    onChange(changes, isAdjusting)
  }
  // `name` is the style that a pick sets. The transparent swatch is offered when a text is among
  // the components.
  const palette = (title: string, name: 'fill' | 'stroke', color: string) => (
    <DropdownSection title={title}>
      <LessonToolsColorPalette
        selectedColor={color}
        disableTransparent={!components.some(ofType(COMPONENT_TYPE.TEXT))}
        onColorPick={(picked) => change({ [name]: picked })}
      />
    </DropdownSection>
  )
  // The same `name` is read and written, as a percentage on the slider and a fraction in the
  // styles: 25 is reported as 0.25.
  const opacity = (name: 'fillOpacity' | 'strokeOpacity' | 'baseOpacity') => (
    <ToolSlider
      title={texts.opacity}
      value={percentOf(styles[name])}
      onChange={(percent, isAdjusting) => change({ [name]: percent / 100 }, isAdjusting)}
    />
  )
  return (
    <>
      {mode === 'fill' && palette(texts.fillColor, 'fill', fillOf(styles))}
      {mode === 'fill' && opacity('fillOpacity')}
      {mode === 'border' && (
        <>
          {palette(texts.borderColor, 'stroke', strokeOf(styles))}
          <ToolSlider
            title={texts.borderWidth}
            max={20}
            valueSuffix="px"
            value={sharedWidth(components)}
            onChange={(strokeWidth, isAdjusting) => change({ strokeWidth }, isAdjusting)}
          />
          {opacity('strokeOpacity')}
        </>
      )}
      {mode === 'dashes' && (
        <DashPatterns
          chosen={styles.strokeDashArray ?? '0'}
          onChoose={(strokeDashArray) => change({ strokeDashArray })}
        />
      )}
      {mode === 'opacity' && opacity('baseOpacity')}
      <DropdownSection>
        <ToolChoices choices={modes} chosen={mode} onChoose={setChosen} />
      </DropdownSection>
    </>
  )
}

/** Makes a shape's look that of the next new shape. */
export function rememberShapeStyles(styles: ComponentStyles): void {
  // `lookOf` takes the alpha out of the colours and gives opacities in percent, the units of the
  // store. `lastShapeStyles` divides them by 100 and folds them in again for a new shape.
  const look = lookOf(styles)
  LessonToolStore.setLastShapeComponentFill(look.fill)
  LessonToolStore.setLastShapeComponentFillOpacity(look.fillOpacity)
  LessonToolStore.setLastShapeComponentBorder(look.border)
  LessonToolStore.setLastShapeComponentBorderOpacity(look.borderOpacity)
  LessonToolStore.setLastShapeComponentBorderWidth(look.borderWidth)
  LessonToolStore.setLastShapeComponentBorderStyle(look.borderStyle)
  LessonToolStore.setLastShapeComponentOpacity(look.opacity)
}

/** 0 where the components differ. */
function sharedWidth([first, ...others]: readonly Component[]): number {
  // If the first of several has no width it counts as 1, while the others are compared as they
  // are: 2 and 2 give 2, 2 and 3 give 0, and two without a width give 0, as undefined isn't 1.
  const width = first?.styles.strokeWidth ?? (others.length > 0 ? 1 : 0)
  return others.every(({ styles }) => styles.strokeWidth === width) ? width : 0
}
