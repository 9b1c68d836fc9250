import { action, observable } from 'mobx'

const collapseObj = observable({
  answerOps: true,
  categorization: true,
  feedback: true,
  passages: false,
  questionText: true,
  scoring: true,
})

export type SectionKey = keyof typeof collapseObj

/** Which sections of a question's form are open. The next question opens with them as they were left. */
export const PanelCollapseState = {
  collapseObj,
  setItemState: action((key: SectionKey, isOpen: boolean) => {
    collapseObj[key] = isOpen
  }),
}
