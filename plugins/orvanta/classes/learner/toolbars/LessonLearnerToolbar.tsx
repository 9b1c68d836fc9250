/*
 * Draws a learner's card tools in one of two layouts, chosen by the width of the screen, and hands
 * its own props on to each tool. When the card is a question, an effect picks the pen in the
 * shared `LessonToolStore` after drawing. It does so again only when `isQuestion` changes, so a
 * tool that the learner picks later stays.
 */
import { useEffect } from 'react'
import * as Tools from '#builder/lesson-tools/lessonTools.ts'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { LessonToolStore } from '#lesson/commands/lessonToolStores.ts'
import type { LearnerToolbarProps } from '#lesson/stage/card/LearnerCardView.tsx'

const { ToolBar, ToolGroup } = Tools

/** The tools with which a learner works on a card. On a phone they take two rows, and a menu holds the rest. */
export default function LessonLearnerToolbar(props: LearnerToolbarProps & Tools.LessonToolProps) {
  const { isQuestion } = props
  // A change of width redraws the bar. On a small screen the camera, undo and redo move to the
  // second row, while card reset and delete give way to the menu. A tool added to one layout has
  // to be placed in the other too.
  const isSmall = useMediaQuery(MEDIA_QUERIES.SMALL)
  // The first stroke should count.
  useEffect(() => void (isQuestion && LessonToolStore.setToolName('Pen')), [isQuestion])
  return (
    <div className="ov-lesson-learner-toolbar-wrapper">
      <div className={isSmall ? 'resolution-small' : 'resolution-large'}>
        <ToolBar>
          <ToolGroup>
            <Tools.ToolSelector {...props} />
            {!isSmall && props.includeCameraTool && <Tools.ToolCamera {...props} />}
            <Tools.ToolQuickText {...props} />
            <Tools.ToolShapes {...props} />
            <Tools.ToolPen {...props} />
            <Tools.ToolEraser {...props} />
            <Tools.ToolComponentProperties {...props} />
            {isSmall && <Tools.ToolLearnerMenu {...props} />}
          </ToolGroup>
          {!isSmall && (
            <>
              <ToolGroup>
                <Tools.ToolUndo {...props} />
                <Tools.ToolRedo {...props} />
                <Tools.ToolCardReset {...props} />
              </ToolGroup>
              <ToolGroup>
                <Tools.ToolComponentDelete {...props} />
              </ToolGroup>
            </>
          )}
        </ToolBar>
        {isSmall && (
          <ToolBar>
            {props.includeCameraTool && <Tools.ToolPhoneCamera {...props} />}
            <Tools.ToolUndo {...props} />
            <Tools.ToolRedo {...props} />
          </ToolBar>
        )}
      </div>
    </div>
  )
}
