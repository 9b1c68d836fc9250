/** By lesson: the card at which its teacher went to its questions or to present it. The builder opens there afterwards. */
export const cardsLeft = new Map<string, string>()
