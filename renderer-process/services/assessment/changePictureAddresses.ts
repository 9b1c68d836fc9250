import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { Question } from './AssessmentDocument.ts'

/** Gives every picture of a question the address that `change` finds for its present one. */
export function changePictureAddresses(question: Question, change: (address: string) => string): void {
  const { metadata, activityOptions = [] } = question
  for (const holder of [metadata, ...activityOptions.map((option) => option.metadata)])
    if (holder?.resourceUrl) holder.resourceUrl = change(holder.resourceUrl)
  if (question.instructions) question.instructions = changeInHtml(question.instructions, change)
  const [drawing] = activityOptions
  if (question.activityType?.id === QUESTION_TYPES.CREATIVE_RESPONSE.id) {
    if (drawing?.optionText) drawing.optionText = change(bare(drawing.optionText))
    return
  }
  const background = metadata?.styles?.backgroundImage
  if (!background) return
  const address = change(bare(background))
  if (address !== bare(background)) metadata.styles!.backgroundImage = `url(${address})`
}

function bare(style: string): string {
  return /^url\((.*)\)$/.exec(style)?.[1] ?? style
}

function changeInHtml(html: string, change: (address: string) => string): string {
  // A document of its own, so that no picture is fetched and no script runs.
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const pictures = body.querySelectorAll('img[src]')
  if (pictures.length === 0) return html
  for (const picture of pictures) picture.setAttribute('src', change(picture.getAttribute('src')!))
  return body.innerHTML
}
