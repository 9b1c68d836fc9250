/**
 * Pictures from the wheel lie in the card itself. In a card's JSON, nothing of them needs another writing. The pattern asks for no
 * length: it would then look through the same characters again from each beginning of a picture in a short one.
 */
const PICTURE = /data:image\/[^"\\)]*/g
/** Characters from which on one is left out. */
const LONG = 1011
/** Stands for one of the card's pictures, by its place among them. */
const MARK = /given-picture:(\d+);/g

const listPictures = (card: string): string[] => (card.match(PICTURE) ?? []).filter(({ length }) => length >= LONG)

/** The characters that come back with each drawing. */
export const weighPictures = (card: string): number => listPictures(card).join('').length

/** A drawing without the pictures of the card on which it was made: a class would fill the disk with copies of one photo. */
export function leaveOutGiven(drawing: string, card: string): string {
  const places = new Map(listPictures(card).map((picture, place) => [picture, place]))
  // A mark that was sent would grow to a picture, and so would what is left around one that is taken out.
  return drawing.replaceAll(MARK, 'given-picture $1;').replaceAll(PICTURE, (picture) => {
    const place = places.get(picture)
    return place === undefined ? picture : `given-picture:${place};`
  })
}

/** The whole drawing again. */
export function layBackGiven(drawing: string, readCard: () => string): string {
  if (drawing.search(MARK) < 0) return drawing
  const pictures = listPictures(readCard())
  return drawing.replaceAll(MARK, (_, place) => pictures[place] ?? '')
}
