import { application } from '#common/shell/application.ts'
import { fileAddress } from '#common/shell/fileAddress.ts'
import type { Card } from '#common/shell/messages.ts'
import { mayLoadByItself } from '#foundation/richText/addresses.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { CardPictureService } from '#main-process/services/captures/cardPictures.ts'
import { host } from '../../host.ts'

export const UNSHARABLE_CARD_TYPES: ReadonlySet<unknown> = new Set(['POLL'])

/** They live in files that only this computer has. */
export const UNSHARABLE_COMPONENT_TYPES: ReadonlySet<unknown> = new Set([
  'document',
  'video',
  'audio',
  'learningActivity',
])

/** In characters of a data address. Beyond it a picture takes long to reach a class. */
const HEAVY_PICTURE = 400_000
/** For all pictures on a card. They come back with each student's drawing, and no message may have more than 4 MB. */
const MOST_ON_CARD = 1_500_000
const LONGEST_SIDE = 1920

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
    const url = await lighten(await embed(address))
    const { width, height } = await load(url)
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
  return address.startsWith(webApp) ? address.slice(webApp.length) : lighten(await cardPictures.read(address))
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
  const picture = await load(dataUrl)
  let shrunk = dataUrl
  // The fewer pixels there are, the more each of them takes.
  for (let scale = 1; shrunk.length > most; ) {
    scale *= 0.9 * Math.sqrt(most / shrunk.length)
    shrunk = draw(picture, scale)
  }
  return shrunk
}

/** A screen's worth of pixels is enough for a phone. Students' pages refuse some pictures, such as vector drawings, as they are. */
async function lighten(dataUrl: string): Promise<string> {
  const isShown = mayLoadByItself(dataUrl)
  if (isShown && dataUrl.length <= HEAVY_PICTURE) return dataUrl
  const picture = await load(dataUrl)
  const screen = LONGEST_SIDE / Math.max(picture.width, picture.height)
  const isVector = dataUrl.startsWith('data:image/svg')
  const lighter = draw(picture, isVector ? screen : Math.min(1, screen))
  return isShown && lighter.length >= dataUrl.length ? dataUrl : lighter
}

function draw(picture: HTMLImageElement, scale: number): string {
  const size = { width: Math.round(picture.width * scale), height: Math.round(picture.height * scale) }
  const canvas = Object.assign(document.createElement('canvas'), size)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, size.width, size.height)
  return canvas.toDataURL('image/webp', 0.8)
}

async function load(src: string): Promise<HTMLImageElement> {
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  return picture
}
