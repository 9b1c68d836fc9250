import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { LessonToolGroups, type LessonToolProps } from './LessonToolGroups.tsx'

const NAVIGATION = ['ToolCarousel', 'ToolNavPrevious', 'ToolNavNext']
const DRAWING = [
  'ToolQuickText',
  'ToolShapes',
  'ToolPen',
  'ToolEraser',
  'ToolBox',
  'ToolComponentProperties',
  'ToolFill',
]

/** In local mode there is no connection panel, so the bar has the switch for names. */
export function LessonPresenterToolBar({ isLocalApp, ...props }: LessonToolProps & { isLocalApp?: boolean }) {
  const hasZoom = useMediaQuery('(min-width:1100px)') || !isLocalApp
  const groups = [
    ['ToolMenu', ...NAVIGATION],
    ['ToolSelector', isLocalApp && 'ToolTextRecognitionSelector', ...DRAWING],
    [hasZoom && 'ToolZoom', hasZoom && 'ToolZoomReset', 'ToolUndo', 'ToolRedo'],
    [isLocalApp && 'ToolToggleNames'],
  ]
  return <LessonToolGroups {...props} groups={groups} />
}

export function LessonPresenterPreviewToolBar(props: LessonToolProps) {
  return <LessonToolGroups {...props} groups={[['ToolExit', ...NAVIGATION], ['ToolToggleNames']]} />
}
