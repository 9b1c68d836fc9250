import { lazy, Suspense, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { QuickLink } from './QuickLink.tsx'

const SessionModal = lazy(async () => ({
  default: (await import('#presenter/open-class/SessionModalWithStore.tsx')).SessionModalWithStore,
}))

export interface ToolQuickLinkProps {
  disabled?: boolean
  size?: number
}

export interface BuilderQuickLinkProps extends ToolQuickLinkProps {
  /** The folder that gets what is created. Without one the builder takes the top of the user's drive. */
  driveFolderID: string
}

export function InstantWhiteboardQuickLink({ disabled, size }: ToolQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--whiteboard"
      iconCls="p-icon-whiteboard"
      text={lang.homepage.quickLinks.whiteboard}
      linkHREF="/presenter/instantwhiteboard"
      disabled={disabled}
      sizeBase={size}
    />
  )
}

/** Opens the class session's modal, where the teacher picks a class and a kind of poll. */
export function QuickPollQuickLink({ disabled, size }: ToolQuickLinkProps) {
  const [showSessionModal, setShowSessionModal] = useState(false)
  return (
    <>
      <QuickLink
        variantCls="--poll"
        iconCls="p-icon-poll"
        text={lang.homepage.quickLinks.poll}
        disabled={disabled}
        sizeBase={size}
        onClick={() => setShowSessionModal(true)}
      />
      {/* Beside the tile: inside it, every click in the modal would also be one on the tile. */}
      <Suspense>
        {showSessionModal && <SessionModal active isQuickPoll onExit={() => setShowSessionModal(false)} />}
      </Suspense>
    </>
  )
}

export function CreateLessonQuickLink({ disabled, size }: ToolQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--lesson"
      iconCls="p-icon-list-alt"
      text={lang.homepage.quickLinks.lesson}
      linkHREF="/planner/"
      disabled={disabled}
      sizeBase={size}
    />
  )
}

export function CreateActivityQuickLink({ disabled, size, driveFolderID }: BuilderQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--activity"
      iconCls="p-icon-puzzle-piece"
      text={lang.homepage.quickLinks.activity}
      linkHREF={toBuilder('/edit-activity', driveFolderID, disabled)}
      disabled={disabled}
      sizeBase={size}
    />
  )
}

export function CreateAssessmentQuickLink({ disabled, size, driveFolderID }: BuilderQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--assessment"
      iconCls="p-icon-resource-icon-assessment"
      text={lang.homepage.quickLinks.assessment}
      linkHREF={toBuilder('/assessment-builder', driveFolderID, disabled)}
      disabled={disabled}
      sizeBase={size}
    />
  )
}

function toBuilder(route: string, folderId: string, disabled = false): string | undefined {
  return disabled ? undefined : `${route}/directory/${folderId}`
}
