/*
 * Works out what a press on an attachment and the entries of its menu do, by its kind and by
 * whether the reader is a teacher. Nothing runs here: the result holds closures that call the
 * parent's handlers, navigate or open a window, and AttachmentListItem ties them to its button and
 * menu. The preview modal uses mayCopy too, so both rest their offer of a copy on the same
 * conditions.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import type { Attachment } from '../model/feedRecords.ts'
import { ATTACHMENT_STATUSES, kindOf } from './AttachmentConst.ts'

type Handler = (attachment: Attachment) => unknown

export interface AttachmentHandlers {
  onAttachmentDelete?: Handler
  onAttachmentDownload?: Handler
  onAddToResources?: Handler
  onAssignmentModalOpen?: Handler
  onActivityModalOpen?: Handler
  /** For a picture, a film, a sound, a lesson and a poll. */
  onPreviewModalOpen?: Handler
}

export interface MenuOption {
  text: string
  icon: string
  action: () => unknown
}

interface AttachmentActions {
  /** What a press on its row does. */
  open?: () => unknown
  /**
   * Empty when the menu has nothing to offer.
   */
  options: MenuOption[]
}

export function mayCopy({ deleted, isProtected, status }: Attachment): boolean {
  return !deleted && !isProtected && status !== ATTACHMENT_STATUSES.ADD_TO_RESOURCES_COMPLETE
}

/** What the reader of a post can do with one of its attachments. */
export function attachmentActions(
  item: Attachment,
  isTeacher: boolean,
  handlers: AttachmentHandlers,
): AttachmentActions {
  const texts = lang.feedAttachment.attachmentListItem
  const option = (text: string, icon: string, action: () => unknown) => ({ text, icon: `p-icon-${icon}`, action })
  // The handler is looked up at the press, and nothing happens if the parent gave none.
  const tell = (name: keyof AttachmentHandlers) => () => handlers[name]?.(item)
  // The item's id ends the path unless something else is given: route 'x' and id 12 lead to /x/12.
  const goTo =
    (route: string, rest = item.id) =>
    () =>
      AppRouter.navigate(`/${route}/${rest}`)
  // A list of one or none, so that the menus below can spread it without a check.
  const copy = mayCopy(item) ? [option(texts.addToResources, 'plus', tell('onAddToResources'))] : []
  const download = option(texts.download, 'download', tell('onAttachmentDownload'))
  const preview = tell('onPreviewModalOpen')
  // Stands ahead of the switch, so a deleted attachment of whatever kind gets neither a press nor
  // a menu.
  if (item.deleted) return { options: [] }

  switch (kindOf(item)) {
    case 'LESSON': {
      const open = option(texts.openLesson, 'resource-icon-lesson', goTo(ROUTES.LESSON_VIEWER))
      return { open: preview, options: [option(texts.previewLesson, 'eye', preview), open, ...copy] }
    }
    case 'LEARNINGACTIVITY': {
      const play = tell('onActivityModalOpen')
      const open = option(texts.openActivity, 'puzzle-piece', goTo(ROUTES.ACTIVITY_PLAYER))
      return { open: play, options: [option(texts.previewActivity, 'eye', play), open, ...copy] }
    }
    case 'POLL_CARD': {
      // The results lie under the tracker: trackerId 7 and id 12 give 7/poll/12 after the route.
      const toResults = goTo(ROUTES.POLL_HISTORY_VIEWER, `${item.trackerId}/poll/${item.id}`)
      return { open: isTeacher ? toResults : preview, options: [] }
    }
    case 'ASSESSMENT':
    case 'ASSESSMENT_TRACKER':
      // Without open the row is no button for readers who aren't teachers, whereas an assignment
      // opens a modal for them.
      return { open: isTeacher ? goTo(ROUTES.RESULT_VIEWER) : undefined, options: [] }
    case 'ASSIGNMENT':
    case 'ASSIGNMENT_TRACKER':
      return { open: isTeacher ? goTo(ROUTES.SCORE_ASSIGNMENT) : tell('onAssignmentModalOpen'), options: [] }
    case 'URL':
      // With noopener the opened page gets no handle on this window, and noreferrer keeps back the
      // address it was opened from.
      return { open: () => window.open(item.url, '_blank', 'noopener,noreferrer'), options: copy }
    case 'IMAGE':
    case 'VIDEO':
    case 'AUDIO':
      return { open: preview, options: [download, ...copy] }
    default:
      // Any other kind is treated as a file, so a press does the same as the download entry.
      return { open: download.action, options: [download, ...copy] }
  }
}
