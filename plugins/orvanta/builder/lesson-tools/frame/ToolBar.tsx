import './lesson-tools.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'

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

export function ToolBar({ wrapperCls, children }: HolderProps) {
  return <div className={clsx('ov-lesson-tools-toolbar', wrapperCls)}>{children}</div>
}

export function ToolGroup({ wrapperCls, children }: HolderProps) {
  return <div className={clsx('ov-lesson-tools-group', wrapperCls)}>{children}</div>
}
