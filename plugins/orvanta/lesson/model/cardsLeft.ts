/** By lesson: the card at which its teacher went to its questions. They open there, and so does the lesson afterwards. */
export const cardsLeft = new Map<string, string>()
