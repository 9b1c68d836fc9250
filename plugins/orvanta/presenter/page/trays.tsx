/*
 * Lays out the builder's lesson tools as two bars for presenting, a full one and a short one for
 * previews. The owner's props go unchanged to each tool, and both bars share the same group for
 * moving between cards.
 */
import * as Tools from '#builder/lesson-tools/lessonTools.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'

const { ToolBar, ToolGroup } = Tools

/**
 * Everything else is mandatory, so a forgotten handler fails to compile. The full bar adds onOpen
 * back as required.
 */
type TrayProps = Required<Omit<Tools.LessonToolProps, 'onExport' | 'onOpen'>>

interface PresenterTrayProps extends TrayProps {
  isLocalApp?: boolean
  onOpen(): unknown
}

/** In local mode there is no connection panel, so the bar has the switch for names. */
export function LessonPresenterToolBar({ isLocalApp, ...props }: PresenterTrayProps) {
  // The hook stands first because it must run on every render. At 1000 px the zoom tools are
  // missing in the local app but present elsewhere; from 1100 px on they show in both.
  const hasZoom = useMediaQuery('(min-width:1100px)') || !isLocalApp
  return (
    <ToolBar stackedBelow={1100}>
      <ToolGroup>
        <Tools.ToolMenu {...props} />
        <Navigation {...props} />
      </ToolGroup>
      <ToolGroup>
        <Tools.ToolSelector {...props} />
        {isLocalApp && <Tools.ToolTextRecognitionSelector {...props} />}
        <Tools.ToolQuickText {...props} />
        <Tools.ToolShapes {...props} />
        <Tools.ToolPen {...props} />
        <Tools.ToolEraser {...props} />
        <Tools.ToolBox {...props} />
        <Tools.ToolComponentProperties {...props} />
        <Tools.ToolFill {...props} />
      </ToolGroup>
      <ToolGroup>
        {hasZoom && <Tools.ToolZoom {...props} />}
        {hasZoom && <Tools.ToolZoomReset {...props} />}
        <Tools.ToolUndo {...props} />
        <Tools.ToolRedo {...props} />
      </ToolGroup>
      <ToolGroup>{isLocalApp && <Tools.ToolToggleNames {...props} />}</ToolGroup>
    </ToolBar>
  )
}

/**
 * Has no tools for editing, and offers the switch for names whether or not the app is local.
 */
export function LessonPresenterPreviewToolBar(props: TrayProps) {
  return (
    <ToolBar>
      <ToolGroup>
        <Tools.ToolExit {...props} />
        <Navigation {...props} />
      </ToolGroup>
      <ToolGroup>
        <Tools.ToolToggleNames {...props} />
      </ToolGroup>
    </ToolBar>
  )
}

function Navigation(props: TrayProps) {
  return (
    <>
      <Tools.ToolCarousel {...props} />
      <Tools.ToolNavPrevious {...props} />
      <Tools.ToolNavNext {...props} />
    </>
  )
}
