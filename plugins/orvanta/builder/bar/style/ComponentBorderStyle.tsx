/*
 * Sets the dash pattern of the selected shapes. A choice is first stored as the last border style,
 * which new shapes take, and then handed to the bar by `changeStyles`. `DashPatterns` knows
 * nothing of the selection, so `PropertySections` can show the same list.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { DropdownSection, ToolChoices } from '../base/dropdownParts.tsx'
import { changeStyles, DASH_PATTERNS, ofType, onlyStyles, whenAll } from './restyle.ts'

export class ComponentBorderStyle extends DropdownToolItem {
  static override toolName = 'ComponentBorderStyle'
  static override shouldDisplay = whenAll(ofType(COMPONENT_TYPE.SHAPE))
  static override defaultProps = {
    ...DropdownToolItem.defaultProps,
    iconCls: 'p-icon-border-dash',
    text: lang.tools.component.borderStyle,
  }
  static readonly possibleValues = DASH_PATTERNS

  static get currentValue(): string {
    return LessonToolStore.lastShapeComponentBorderStyle
  }

  override renderDropdownContent(): ReactNode {
    const handleChoose = (strokeDashArray: string) => {
      LessonToolStore.setLastShapeComponentBorderStyle(strokeDashArray)
      changeStyles(this.props, { strokeDashArray })
    }
    // With several shapes selected `onlyStyles` gives nothing, so no single shape's pattern is
    // passed as the chosen one.
    return <DashPatterns chosen={onlyStyles(this.props)?.strokeDashArray ?? ''} onChoose={handleChoose} />
  }
}

/**
 * The picture is a real stroke with the pattern itself: "5 5" shows 5 px drawn and 5 px left out,
 * and "0" a solid line, as SVG ignores dashes that add up to nothing.
 */
export function DashPatterns({ chosen, onChoose }: { chosen: string; onChoose: (pattern: string) => unknown }) {
  // Texts are matched by position, so `dashPatterns` in the locale needs as many entries as
  // `DASH_PATTERNS`, in the same order.
  const choices = DASH_PATTERNS.map((value, index) => ({
    value,
    text: lang.lessonBuilder.dashPatterns[index]!,
    picture: (
      <svg width="100%" height={10} aria-hidden="true">
        <line x1={0} y1={5} x2="100%" y2={5} stroke="currentColor" strokeWidth={5} strokeDasharray={value} />
      </svg>
    ),
  }))
  return (
    <DropdownSection title={lang.tools.component.borderStyle}>
      <ToolChoices<string> className="stroke-style-menu" {...{ choices, chosen, onChoose }} />
    </DropdownSection>
  )
}
