import { lang } from '#foundation/locale/lang.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import { type Answer, ask, type OpenQuestion } from '#ui-kit/modals/ask.tsx'

type Action = () => unknown

export interface ActivityWarningOptions {
  /** May hold markup. */
  msg?: string
  saveText?: string
  noSaveText?: string
  save?: Action
  no?: Action
  /** Escape does this too. */
  cancel?: Action
}

export interface LeaveOptions extends ActivityWarningOptions {
  cancelText?: string
  saveAsText?: string
  /** Hides "Save as". */
  isIWB?: boolean
  hideSave?: boolean
  saveAs?: Action
}

/** The questions to a teacher who leaves the presenter. An answer's id is the name of its action. */
export const PresenterConfirmations = {
  show(options: LeaveOptions = {}): OpenQuestion {
    const texts = lang.lesson.presenter.confirmation
    return showConfirmation(texts.title, options.msg ?? texts.msg, options, [
      { id: 'cancel', text: options.cancelText ?? texts.cancelText },
      { id: 'no', text: options.noSaveText ?? texts.noText, wrapperCls: 'yes caution' },
      ...(options.isIWB ? [] : [{ id: 'saveAs', text: options.saveAsText ?? texts.saveAsText, wrapperCls: 'no' }]),
      // What throws work away is never the button that a hurried hand finds.
      ...(options.hideSave
        ? []
        : [{ id: 'save', text: options.saveText ?? texts.saveText, buttonType: 1 as const, wrapperCls: 'no' }]),
    ])
  },

  showActivityInProgressWarning(options: ActivityWarningOptions = {}): OpenQuestion {
    const texts = lang.lesson.presenter.activityProgressConfirmation
    return showConfirmation(texts.title, options.msg ?? texts.msg, options, [
      { id: 'no', text: options.noSaveText ?? texts.noText, wrapperCls: 'yes' },
      { id: 'save', text: options.saveText ?? texts.saveText, buttonType: 1, wrapperCls: 'no caution' },
    ])
  },
}

function showConfirmation(title: string, msg: string, actions: LeaveOptions, answers: Answer[]): OpenQuestion {
  // Where there is no button to cancel with, a finger needs the cross.
  const closable = !answers.some(({ id }) => id === 'cancel')
  const question = ask({ title, body: <SanitizedHtml isBlock text={msg} />, answers, closable })
  void question.answer.then((id) => actions[(id ?? 'cancel') as 'save' | 'saveAs' | 'no' | 'cancel']?.())
  return question
}
