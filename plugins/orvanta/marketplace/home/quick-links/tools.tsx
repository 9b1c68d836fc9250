import { lang } from '#foundation/locale/lang.ts'
import { QuickLink } from './QuickLink.tsx'

export interface ToolQuickLinkProps {
  disabled?: boolean
  size?: number
}

export interface BuilderQuickLinkProps extends ToolQuickLinkProps {
  /** The folder that gets what is created. */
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

/** Leads to the classes, where a teacher opens one and polls it. */
export function QuickPollQuickLink({ disabled, size }: ToolQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--poll"
      iconCls="p-icon-poll"
      text={lang.homepage.quickLinks.poll}
      linkHREF="/class"
      disabled={disabled}
      sizeBase={size}
    />
  )
}

export function CreateLessonQuickLink({ disabled, size }: ToolQuickLinkProps) {
  return (
    <QuickLink
      variantCls="--lesson"
      iconCls="p-icon-resource-icon-lesson"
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
  return folderId && !disabled ? `${route}/directory/${folderId}` : undefined
}
