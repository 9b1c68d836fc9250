import { Suspense, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { QUICK_LINKS } from './QUICK_LINKS.ts'
import { QuickLink } from './QuickLink.tsx'

const SessionModal = lazyPart(async () => ({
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
    <QuickLink {...looksOf('whiteboard')} linkHREF={QUICK_LINKS.whiteboard.route} disabled={disabled} sizeBase={size} />
  )
}

/** Opens the class session's modal, where the teacher picks a class and a kind of poll. */
export function QuickPollQuickLink({ disabled, size }: ToolQuickLinkProps) {
  const [showSessionModal, setShowSessionModal] = useState(false)
  return (
    <>
      <QuickLink {...looksOf('poll')} disabled={disabled} sizeBase={size} onClick={() => setShowSessionModal(true)} />
      {/* Beside the tile: inside it, every click in the modal would also be one on the tile. */}
      <Suspense>
        {showSessionModal && <SessionModal active isQuickPoll onExit={() => setShowSessionModal(false)} />}
      </Suspense>
    </>
  )
}

export function CreateLessonQuickLink({ disabled, size }: ToolQuickLinkProps) {
  return <QuickLink {...looksOf('lesson')} linkHREF={QUICK_LINKS.lesson.route} disabled={disabled} sizeBase={size} />
}

export function CreateActivityQuickLink({ disabled, size, driveFolderID }: BuilderQuickLinkProps) {
  return (
    <QuickLink
      {...looksOf('activity')}
      linkHREF={disabled ? undefined : QUICK_LINKS.activity.route + driveFolderID}
      disabled={disabled}
      sizeBase={size}
    />
  )
}

export function CreateAssessmentQuickLink({ disabled, size, driveFolderID }: BuilderQuickLinkProps) {
  return (
    <QuickLink
      {...looksOf('assessment')}
      linkHREF={disabled ? undefined : QUICK_LINKS.assessment.route + driveFolderID}
      disabled={disabled}
      sizeBase={size}
    />
  )
}

const looksOf = (name: keyof typeof QUICK_LINKS) => ({
  variantCls: `--${name}`,
  iconCls: QUICK_LINKS[name].icon,
  text: lang.homepage.quickLinks[name],
})
