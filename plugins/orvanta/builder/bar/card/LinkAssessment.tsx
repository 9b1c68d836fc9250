/*
 * Gives a dropdown with two ways to a lesson's questions: one reports the import tool's name to
 * the bar through `onClick`, the other goes to the assessment builder's page. It is left out of
 * the local app.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { isTeacherCard } from '#lesson/model/cardKinds.ts'
import { cardsLeft } from '#lesson/model/cardsLeft.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { defineTool } from '../base/defineTool.ts'
import { ToolMenuItem } from '../base/dropdownParts.tsx'
import type { ToolButtonProps } from '../base/ToolItem.tsx'

/** The ways to the questions of a lesson. */
export class LinkAssessment extends defineTool(
  DropdownToolItem,
  'LinkAssessment',
  {
    iconCls: 'p-icon-resource-icon-assessment',
    text: lang.tools.assessment,
    dropdownWrapperCls: 'assessment-dropdown',
  },
  ({ isLocalApp }) => !isLocalApp,
) {
  override getButtonProps(): ToolButtonProps {
    // The value given here wins over the base's, so the property `disabled` has to be asked again
    // beside the kind of card.
    return { disabled: this.props.disabled || !isTeacherCard(this.props.selectedCard) }
  }

  /**
   * The second entry reads as editing once at least one card has an `activityCount` above zero,
   * and as creating otherwise; both lead to the same page.
   */
  override renderOptions(): ReactNode {
    const { lesson, selectedCard, onClick } = this.props
    const { addLBA, editLBA, createLBA } = lang.tools
    return (
      <>
        <ToolMenuItem iconCls="p-icon-plus" text={addLBA} onClick={() => onClick?.(TOOL_NAME.IMPORT_LBA)} />
        <ToolMenuItem
          iconCls="p-icon-edit"
          text={lesson?.cards.some(({ activityCount }) => activityCount) ? editLBA : createLBA}
          onClick={() => {
            // Notes the card under its lesson before the route changes; without a lesson id or a
            // selected card nothing is noted.
            if (lesson?.id && selectedCard) cardsLeft.set(lesson.id, selectedCard.id)
            AppRouter.navigate(`#/assessment-builder/lesson/${lesson?.id}`)
          }}
        />
      </>
    )
  }
}
