import { MEDIA_QUERIES } from '#foundation/components/MediaQuery.tsx'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { LessonToolGroups, type LessonToolProps } from '#presenter/page/LessonToolGroups.tsx'

const DRAWING = ['ToolQuickText', 'ToolShapes', 'ToolPen', 'ToolEraser', 'ToolComponentProperties']

export interface LessonLearnerToolbarProps extends LessonToolProps {
  includeCameraTool?: boolean
  isPoll?: boolean
  onExport?(): unknown
}

/** The tools with which a learner works on a card. On a phone a menu holds those that find no room. */
export default function LessonLearnerToolbar(props: LessonLearnerToolbarProps) {
  const isSmall = useMediaQuery(MEDIA_QUERIES.SMALL)
  const groups = isSmall
    ? [['ToolSelector', ...DRAWING, 'ToolLearnerMenu']]
    : [
        ['ToolSelector', props.includeCameraTool && 'ToolCamera', ...DRAWING],
        ['ToolUndo', 'ToolRedo', 'ToolCardReset'],
        ['ToolComponentDelete'],
      ]
  return (
    <div className="ov-lesson-learner-toolbar-wrapper">
      <div className={isSmall ? 'resolution-small' : 'resolution-large'}>
        <LessonToolGroups {...props} groups={groups} />
      </div>
    </div>
  )
}
