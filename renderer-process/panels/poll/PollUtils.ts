import { application } from '#common/shell/application.ts'
import { fileAddress } from '#common/shell/fileAddress.ts'
import type { Card } from '#common/shell/messages.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { CardPictureService } from '#main-process/services/captures/cardPictures.ts'
import { host } from '../../host.ts'
import { drawPicture, lightenPicture, loadPicture } from '../../utils/lightenPicture.ts'

export const UNSHARABLE_CARD_TYPES: ReadonlySet<unknown> = new Set(['POLL'])

/** They live in files that only this computer has. */
export const UNSHARABLE_COMPONENT_TYPES: ReadonlySet<unknown> = new Set([
  'document',
  'video',
  'audio',
  'learningActivity',
])

/** For all pictures on a card. They come back with each student's drawing, and no message may have more than 4 MB. */
const MOST_ON_CARD = 1_500_000

const cardPictures = host.service<CardPictureService>('card-pictures')

/** The cards that the wheel sends to students, alone or with a poll. */
export const PollUtils = {
  UNSHARABLE_CARD_TYPES,
  UNSHARABLE_COMPONENT_TYPES,

  isCardShareable(card?: Card | false | null): boolean {
    if (!card || UNSHARABLE_CARD_TYPES.has(card.type)) return false
    return !(card as NewCard).components?.some(({ type }) => UNSHARABLE_COMPONENT_TYPES.has(type))
  },

  /** A copy that holds its pictures itself. Rejects when one can't be read, or isn't a lesson's or a capture. */
  async convertLocalImagesToBase64(card?: Card): Promise<Card> {
    const copy: NewCard = JSON.parse(JSON.stringify(card ?? {}))
    const pictures = (copy.components ?? []).flatMap(({ type, blob }) =>
      type === 'image' && blob?.url ? (blob as { url: string }) : [],
    )
    // One after the other, as a photo takes the room of all its pixels.
    for (const picture of pictures) picture.url = await embed(picture.url)
    await embedBackground(copy)
    await fitTogether(pictures)
    return copy
  },

  /** A card that shows nothing but a picture, given by its data or file address. */
  async createPictureCard(address: string): Promise<Card> {
    const url = await lightenPicture(await embed(address))
    const { width, height } = await loadPicture(url)
    const styles = { top: 0, left: 0, width: '100%', height: '100%' }
    // By their ids, a student's page that is loaded again knows on what was drawn.
    const picture = { id: generateHouseId(), type: 'image', blob: { url }, styles }
    return { id: generateHouseId(), type: 'STANDALONE', styles: { width, height }, components: [picture] }
  },
}

async function embedBackground(card: NewCard): Promise<void> {
  const [, styled] = /^(?:url\(["']?)?(file:.*?)(?:["']?\))?$/.exec(card.styles?.backgroundImage ?? '') ?? []
  const local =
    typeof card._bgLocalPath === 'string' && card._bgLocalPath.startsWith('file://') ? card._bgLocalPath : styled
  if (!local) return
  card._bgLocalPath = await embed(local)
  card.styles = { ...card.styles, backgroundImage: `url(${card._bgLocalPath})` }
}

async function embed(address: string): Promise<string> {
  if (!address.startsWith('file://')) return address
  // The students' pages have the web application's own pictures too.
  const webApp = fileAddress(`${application().info.paths.app}/plugins/orvanta/`)
  return address.startsWith(webApp) ? address.slice(webApp.length) : lightenPicture(await cardPictures.read(address))
}

/** The more pictures a card has, the smaller each is shown. What a light one leaves of its share, the heavier ones get. */
async function fitTogether(pictures: { url: string }[]): Promise<void> {
  let room = MOST_ON_CARD
  let others = pictures.length
  for (const picture of pictures.toSorted((one, other) => one.url.length - other.url.length)) {
    picture.url = await shrink(picture.url, room / others--)
    room -= picture.url.length
  }
}

async function shrink(dataUrl: string, most: number): Promise<string> {
  if (dataUrl.length <= most) return dataUrl
  const picture = await loadPicture(dataUrl)
  let shrunk = dataUrl
  // The fewer pixels there are, the more each of them takes.
  for (let scale = 1; shrunk.length > most; ) {
    scale *= 0.9 * Math.sqrt(most / shrunk.length)
    shrunk = drawPicture(picture, scale)
  }
  return shrunk
}
