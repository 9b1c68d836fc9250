/** Names the lists that belong to a field somewhere else on the page. Apart from `ChoiceList`, whose library no menu needs. */
export const CHOICE_LIST = 'ov-choice-list'
