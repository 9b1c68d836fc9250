/** A card's ink up to some stroke, so that a redraw needn't begin at the first. */
export interface InkPicture {
  /** Names the card and the sizes that the picture is good for. */
  place: string
  /** The strokes that it shows, in order. */
  keys: readonly string[]
  canvas: HTMLCanvasElement
}

const MOST_A_CARD = 5
/** Of all cards together: about 130 MB. */
const MOST_PIXELS = 2 ** 25

/** Oldest first. They live in the page's memory only; a lesson never holds one. */
let pictures: (InkPicture & { cardId: string })[] = []

export function keepPicture(cardId: string, place: string, keys: readonly string[], source: HTMLCanvasElement): void {
  const canvas = Object.assign(document.createElement('canvas'), { width: source.width, height: source.height })
  canvas.getContext('2d')?.drawImage(source, 0, 0)
  pictures.push({ cardId, place, keys: [...keys], canvas })

  const surplus = pictures.filter((picture) => picture.cardId === cardId).slice(0, -MOST_A_CARD)
  pictures = pictures.filter((picture) => !surplus.includes(picture))
  const pixels = () => pictures.reduce((sum, { canvas }) => sum + canvas.width * canvas.height, 0)
  while (pictures.length > 1 && pixels() > MOST_PIXELS) pictures.shift()
}

/** After their contents were lost. */
export function forgetPictures(): void {
  pictures = []
}

/** The picture that shows the most of these strokes from the first on, and no other. */
export function findPicture(place: string, keys: readonly string[]): InkPicture | undefined {
  const usable = pictures.filter((picture) => picture.place === place && startsWith(keys, picture.keys))
  return usable.toSorted((a, b) => a.keys.length - b.keys.length).at(-1)
}

export function startsWith(keys: readonly string[], first: readonly string[]): boolean {
  return first.length <= keys.length && first.every((key, index) => key === keys[index])
}
