import { confirm } from '#drive/details/questions.tsx'
import { lang } from '#foundation/locale/lang.ts'

/** Asks before a post, a comment or an attachment is deleted for everybody. */
export function askToDelete(title?: string, msg?: string): Promise<boolean> {
  const { deleteConfirmation, deleteDescription, menuOptions } = lang.feedPost.activityFeedPostHeader
  return confirm({
    title: title ?? deleteConfirmation,
    msg: msg ?? deleteDescription,
    yesText: menuOptions.delete,
    noText: lang.elementModal.cancelLabel,
    isFinal: true,
  })
}
