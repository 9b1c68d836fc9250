// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'
import type { ReactNode } from 'react'
import { ComponentClear } from '#builder/bar/card/ComponentClear.tsx'
import { Selector } from '#builder/bar/card/Selector.ts'
import type { ToolLayout } from '#builder/bar/layouts.ts'
import { Eraser, Pen } from '#builder/bar/pen/penItems.ts'
import { ComponentProperty } from '#builder/bar/style/ComponentProperty.tsx'
import { Text } from '#builder/bar/text/Text.ts'
import { TextMath } from '#builder/bar/text/TextMath.tsx'
import { History, PresenterToolbar } from '#presenter/page/toolbar/PresenterToolbar.tsx'
import { CardReset, ComponentDelete, LearnerCamera } from './learnerTools.ts'

/**
 * The outer arrays are sections and the inner ones groups: four groups in the first section, and
 * the history by itself in the second. The order here is the one handed to
 * `renderToolbarSections`.
 */
const TOOLS: ToolLayout = [
  [
    [Selector, LearnerCamera, Pen],
    [Eraser, Text, TextMath],
    [ComponentProperty],
    [ComponentClear, ComponentDelete, CardReset],
  ],
  [History],
]

/** The builder's tools that a learner may use on a card. */
export default class LearnerToolbar extends PresenterToolbar {
  override render(): ReactNode {
    // A layout from the props replaces `TOOLS` as a whole and isn't merged with it. The default
    // steps in only for `undefined`, so `null` would be passed on as it is.
    const { wrapperCls, tools = TOOLS } = this.props
    return (
      <div className={clsx(wrapperCls, 'ov-tools-bar learner-toolbar mod-space-between')}>
        <div className="toolbar-inner">{this.renderToolbarSections(tools)}</div>
      </div>
    )
  }
}
