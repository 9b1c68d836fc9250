import './lesson-tools.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'
import { ScrollEnds } from '#ui-kit/layout/ScrollEnds.tsx'

/** What a bar hands to all its tools alike. Each takes what it needs. */
export interface LessonToolProps extends EditHandlers {
  onNavigate?: (direction: 'next' | 'previous') => unknown
  onOpen?: () => unknown
  onExit?: () => unknown
  onExport?: () => unknown
}

/** The properties of a tool that can't do without some of them. */
export type Needs<Names extends keyof LessonToolProps> = LessonToolProps & Required<Pick<LessonToolProps, Names>>

interface HolderProps {
  wrapperCls?: string
  children?: ReactNode
}

/** On a page below that width, which is a phone's if none is given, a caret stands over its tool. */
export function ToolBar({ stackedBelow = 650, wrapperCls, children }: HolderProps & { stackedBelow?: number }) {
  const isStacked = useMediaQuery(`(max-width: ${stackedBelow - 0.1}px)`)
  return (
    <div className={clsx('ov-lesson-tools-toolbar', isStacked && 'mod-stacked', wrapperCls)}>
      {children}
      <ScrollEnds />
    </div>
  )
}

export function ToolGroup({ wrapperCls, children }: HolderProps) {
  return <div className={clsx('ov-lesson-tools-group', wrapperCls)}>{children}</div>
}
