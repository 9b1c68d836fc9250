/*
 * Lays out the modal as a header and a body, and holds the flag that switches between its two
 * views, changingClass. That flag picks the title and the left button, makes the connections inert
 * and shows the list in a SlideOver. The connections stay mounted beneath the list, so what they
 * hold survives a visit to it. Both views come in as ready nodes; this code moves the focus on the
 * way back and after a class is connected.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { lang } from '#foundation/locale/lang.ts'
import { ModalLayout } from '#ui-kit/modals/ModalLayout.tsx'
import { OVOCMHeaderAction } from './blocks/actions.tsx'
import {
  OVOCMHeader,
  OVOCMHeaderActionsContainer,
  OVOCMHeaderTitle,
  OVOCMHeaderTitleClassInfo,
} from './blocks/header.tsx'
import { SlideOver } from './blocks/SlideOver.tsx'

interface ContentProps {
  nameOfClass: string
  subjectId?: string
  /** None without a class. */
  classId?: string | null
  showChangeClassButton?: boolean
  ConnectionsUI: ReactNode
  ChangeClassUI: ReactNode
  onCloseClick?: () => unknown
}

/** The modal's header and body: the connections, and over them on request the list of classes. */
export function OVOCMContent(props: ContentProps) {
  const {
    nameOfClass,
    subjectId,
    classId,
    showChangeClassButton = false,
    ConnectionsUI,
    ChangeClassUI,
    onCloseClick,
  } = props
  const [changingClass, setChangingClass] = useState(false)
  const connections = useRef<HTMLElement>(null)
  const wayBack = useRef<HTMLDivElement>(null)
  const { connectedClassHeader, changeClassHeader, shared, connectionLabel, changeClassLabel } = lang.elementOpenClass
  const handleGoBackClick = () => {
    // Has to be committed before the focus call: while changingClass is true the section is inert,
    // and an inert element can't take the focus.
    flushSync(() => setChangingClass(false))
    connections.current?.focus({ preventScroll: true })
  }
  // A chosen class is what the list was opened for: Enter leads on to its code.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each class that is connected
  useEffect(() => {
    // On mount changingClass is false, so nothing is focused. Were changingClass a dependency,
    // merely opening the list would also pull the focus out of it to this button.
    if (changingClass) wayBack.current?.querySelector('button')?.focus()
  }, [classId])
  // An empty, null or missing classId makes the change button the main one. Without
  // showChangeClassButton this is false: nothing is drawn and the list can't be opened.
  const action = changingClass ? (
    <OVOCMHeaderAction
      {...changeClassHeader.buttons.back}
      variantCls="--link"
      iconCls="p-icon-chevron-left"
      onClick={handleGoBackClick}
    />
  ) : (
    showChangeClassButton && (
      <OVOCMHeaderAction
        {...connectedClassHeader.buttons.changeClass}
        iconCls="p-icon-exchange"
        isMain={!classId}
        onClick={() => setChangingClass(true)}
      />
    )
  )
  const header = (
    <OVOCMHeader
      ActionsLeft={<OVOCMHeaderActionsContainer ref={wayBack}>{action}</OVOCMHeaderActionsContainer>}
      Title={
        changingClass ? (
          <OVOCMHeaderTitle title={changeClassHeader.title} />
        ) : (
          <OVOCMHeaderTitleClassInfo nameOfClass={nameOfClass} subjectId={subjectId} />
        )
      }
      ActionsRight={
        <OVOCMHeaderActionsContainer>
          <OVOCMHeaderAction
            {...shared.buttons.close}
            variantCls="--clean"
            iconCls="p-icon-times"
            onClick={onCloseClick}
          />
        </OVOCMHeaderActionsContainer>
      }
    />
  )
  const body = (
    <div className="ov-ocm-content__body">
      <section ref={connections} aria-label={connectionLabel} tabIndex={-1} inert={changingClass}>
        {ConnectionsUI}
      </section>
      <SlideOver isShown={changingClass} label={changeClassLabel}>
        {ChangeClassUI}
      </SlideOver>
    </div>
  )
  return <ModalLayout wrapperCls="ov-ocm-content" Header={header} Body={body} />
}
