/*
 * Supplies the parts of the modal's header: the bar itself, a container for buttons on either
 * side, and two titles, a plain one and one with the class's avatar. They hold no state and add
 * their own class ahead of the caller's wrapperCls.
 */
import clsx from 'clsx'
import { memo, type ReactNode, type Ref } from 'react'
import { ClassAvatar } from '#ui-kit/elements/avatars/ClassAvatar.tsx'
import { OpenClassPanelHeader, type OpenClassPanelHeaderProps } from '#ui-kit/layout/OpenClassPanelLayout.tsx'

/** The modal's own header: a panel's, in another dress. */
export function OVOCMHeader({ wrapperCls, ...parts }: OpenClassPanelHeaderProps) {
  return <OpenClassPanelHeader {...parts} wrapperCls={clsx('ov-ocm-header', wrapperCls)} />
}

interface ActionsContainerProps {
  ref?: Ref<HTMLDivElement>
  wrapperCls?: string
  children?: ReactNode
}

/**
 * The ref is handed to the div so that a parent can reach the buttons inside: OVOCMContent looks
 * up the way back through it to focus it.
 */
export function OVOCMHeaderActionsContainer({ ref, wrapperCls, children }: ActionsContainerProps) {
  return (
    <div ref={ref} className={clsx('ov-ocm-header-actions-container', wrapperCls)}>
      {children}
    </div>
  )
}

export const OVOCMHeaderTitle = memo(function OVOCMHeaderTitle(props: { wrapperCls?: string; title: string }) {
  return (
    <div className={clsx('ov-ocm-header-title', props.wrapperCls)}>
      <h2 className="ov-cut">{props.title}</h2>
    </div>
  )
})

interface ClassInfoProps {
  wrapperCls?: string
  nameOfClass: string
  subjectId?: string
}

export const OVOCMHeaderTitleClassInfo = memo(function OVOCMHeaderTitleClassInfo(props: ClassInfoProps) {
  // The heading carries the whole name as its title too, so it can be read on hover where the line
  // has no room for it.
  return (
    <div className={clsx('ov-ocm-header-title--class-info', props.wrapperCls)}>
      <ClassAvatar subjectId={props.subjectId} dimensionBase={44} />
      <h2 className="ov-cut" title={props.nameOfClass}>
        {props.nameOfClass}
      </h2>
    </div>
  )
})
