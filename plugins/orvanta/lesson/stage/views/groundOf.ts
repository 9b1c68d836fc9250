import { observable, runInAction } from 'mobx'
import type { NewCard } from '../../model/Lesson.ts'
import { backgroundAddress } from './addresses.ts'

const SAMPLE = 16

/** The mean colour of each picture that cards lie on, by its address, once it has come. There is none where it can't be read. */
const means = observable.map<string, string | undefined>()
const readings = new Map<string, Promise<void>>()

/** The colour that a card has on the whole, for text to stand out from. Whoever observes it hears when a picture has come. */
export function groundOf(card: NewCard, urlPrefix?: string): string | undefined {
  const picture = backgroundAddress(card, urlPrefix)
  if (picture && !means.has(picture)) void readPicture(picture)
  return (picture && means.get(picture)) || card.styles?.backgroundColor
}

/** Settles when `groundOf` knows the picture, or never will. */
export function readPicture(address: string): Promise<void> {
  const known = readings.get(address)
  if (known) return known
  const reading = meanOf(address)
    // It doesn't load, which its card shows, or it comes from another site, which may keep it from being read.
    .catch(() => undefined)
    .then((mean) => runInAction(() => void means.set(address, mean)))
  readings.set(address, reading)
  return reading
}

async function meanOf(address: string): Promise<string | undefined> {
  const image = new Image()
  image.src = address
  await image.decode()
  const context = Object.assign(document.createElement('canvas'), { width: SAMPLE, height: SAMPLE }).getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, 0, 0, SAMPLE, SAMPLE)
  const { data } = context.getImageData(0, 0, SAMPLE, SAMPLE)
  const sums = [0, 0, 0, 0]
  for (let at = 0; at < data.length; at += 4) {
    const alpha = data[at + 3]!
    for (const channel of [0, 1, 2]) sums[channel]! += data[at + channel]! * alpha
    sums[3]! += alpha
  }
  const [red, green, blue, alpha] = sums as [number, number, number, number]
  // Through a picture that is mostly clear, the card's colour is seen.
  const isClear = alpha < (255 * SAMPLE ** 2) / 2
  return isClear ? undefined : `rgb(${[red, green, blue].map((sum) => Math.round(sum / alpha)).join(',')})`
}
