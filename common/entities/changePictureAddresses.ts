/*
 * Passes the picture addresses in a question or passage through a function from the caller and
 * stores the results in the same objects. A question's addresses sit in plain `resourceUrl`
 * members, in `img` tags within its HTML texts, and in a drawing's picture or the background
 * style.
 */
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { Passage, Question } from './AssessmentDocument.ts'

type Change = (address: string) => string

/**
 * The blank before `src` keeps `data-src` from matching, and `\2` ends the address at the quote
 * that opened it.
 */
const PICTURE = /(<img\b[^<>]*?\ssrc=)(["'])(.*?)\2/gi

/** Gives every picture of a question the address that `change` finds for its present one. */
export function changePictureAddresses(question: Question, change: Change): void {
  const { metadata, activityOptions = [] } = question
  for (const holder of [metadata, ...activityOptions.map((option) => option.metadata)])
    if (holder?.resourceUrl) holder.resourceUrl = change(holder.resourceUrl)
  changeInHtml(question, ['instructions', 'correctFeedback', 'incorrectFeedback'], change)
  changeInHtml(metadata, ['clozeText'], change)
  for (const option of activityOptions) changeInHtml(option, ['optionText', 'feedback'], change)
  const [drawing] = activityOptions
  // The first option's text is here either a bare address or HTML. HTML contains "<" and was
  // already dealt with by `changeInHtml`.
  if (question.activityType?.id === QUESTION_TYPES.CREATIVE_RESPONSE.id) {
    if (drawing?.optionText && !drawing.optionText.includes('<')) drawing.optionText = change(bare(drawing.optionText))
    return
  }
  const background = metadata?.styles?.backgroundImage
  if (!background) return
  const address = change(bare(background))
  if (address !== bare(background)) metadata.styles!.backgroundImage = `url(${address})`
}

export function changePassagePictures(passage: Passage, change: Change): void {
  changeInHtml(passage, ['passageText'], change)
}

/**
 * Both `url("a.png")` and `a.png` give `a.png`.
 */
function bare(style: string): string {
  return /^url\((["']?)(.*)\1\)$/.exec(style)?.[2] ?? style
}

/** Without a page, for the school's server writes such files too. */
function changeInHtml<Field extends string>(
  record: { [Name in Field]?: string } | null | undefined,
  fields: Field[],
  change: Change,
): void {
  const changeSource = (tag: string, start: string, _quote: string, source: string) => {
    // In HTML `a?x=1&amp;y=2` stands for `a?x=1&y=2`, so `change` gets the latter.
    const address = source.replaceAll('&amp;', '&')
    const changed = change(address)
    return changed === address ? tag : `${start}"${changed.replaceAll('&', '&amp;')}"`
  }
  for (const field of fields) {
    if (record?.[field]) record[field] = record[field].replace(PICTURE, changeSource)
  }
}
