import { diffIndices } from 'node-diff3'

const isWord = (piece = '') => /^[^\s<&]/.test(piece)

/** Pieces that were replaced: where they began, where they ended, and what came in their place. */
interface Change {
  start: number
  end: number
  added: string[]
}

/**
 * How long joining texts may keep others waiting: a third of a second in a page, where only its user waits, and 50 ms at
 * the school. Comparing takes as long as there are pairs of equal pieces, which few different words, written often, have
 * without end.
 */
export class Patience {
  private left: number

  constructor(place: 'page' | 'school' = 'page') {
    this.left = place === 'page' ? 3_000_000 : 1_000_000
  }

  /** Whether it lasts for so much more work. */
  lasts(work: number): boolean {
    if (work > this.left) return false
    this.left -= work
    return true
  }

  /** Whether it lasts for comparing a list with others. */
  lastsToCompare(from: string[], ...others: string[][]): boolean {
    const pieces = others.flat()
    const steps = (from.length * pieces.length) / 50
    // Counting the pairs of long lists takes a while, too.
    if (steps > this.left) return false
    const counts = new Map<string, number>()
    for (const piece of from) counts.set(piece, (counts.get(piece) ?? 0) + 1)
    return this.lasts(pieces.reduce((sum, piece) => sum + (counts.get(piece) ?? 0), steps))
  }
}

/**
 * Takes the change from `written` to `wanted` over into a text that somebody else has changed since it was written.
 * Where both changed the same words, theirs stay. Nothing when that would break the text's HTML, or takes too long.
 */
export function joinText(written: string, wanted: string, present: string, patience: Patience): string | undefined {
  const pieces = toPieces(written)
  const changes = compareBoth(pieces, toPieces(wanted), toPieces(present), patience)
  if (!changes) return undefined
  const [own, theirs] = changes
  const untouched = takeUntouched(pieces, own, toPieces(present))
  if (untouched) return toText(untouched)
  const isClash = ({ start, end, added }: Change) =>
    added.length > 0 &&
    theirs.some((one) => (one.start < end && start < one.end) || (one.start === start && isSame(one.added, added)))
  return toText(applyAll(pieces, [...own.filter((change) => !isClash(change)), ...theirs]))
}

/** Two words with what stands between them. One alone may stand there for another reason. */
const LEAST_RUN = 3

/**
 * Where every piece that goes still stands in one run, and once, it goes from there. Comparing could take a word of theirs
 * for one of ours, as in "by bus by tram".
 */
function takeUntouched(written: string[], own: Change[], present: string[]): string[] | undefined {
  let text = present
  for (const { start, end, added } of own) {
    const run = written.slice(start, end)
    if (run.length < LEAST_RUN) return undefined
    const isAt = (place: number) => run.every((piece, at) => text[place + at] === piece)
    const places = text.flatMap((piece, place) => (piece === run[0] && isAt(place) ? place : []))
    if (places.length !== 1) return undefined
    text = [...text.slice(0, places[0]), ...added, ...text.slice(places[0]! + run.length)]
  }
  return text
}

/** Of taking a text apart into its words, and of writing such a piece into another text, as `Patience` counts it. */
const WORK_OF_LETTER = 3
const WORK_OF_PIECE = 10

/**
 * The same for two texts of equal weight. Where both have put something else for a few words, both stand there. Nothing where
 * they have changed more of the same, or it takes too long.
 */
export function joinWhole(written: string, wanted: string, present: string, patience: Patience): string | undefined {
  if (!patience.lasts((written.length + wanted.length + present.length) * WORK_OF_LETTER)) return undefined
  const joined = joinPieces(toPieces(written), toPieces(wanted), toPieces(present), patience, keepBoth)
  return joined && toText(joined)
}

/** Both sides' changes of a list, or nothing where they clash. What both have added counts once. */
export function joinPieces(
  written: string[],
  wanted: string[],
  present: string[],
  patience: Patience,
  settle: (pieces: string[], one: Change, other: Change) => Change | undefined = () => undefined,
): string[] | undefined {
  const changes = compareBoth(written, wanted, present, patience)
  if (!changes) return undefined
  const [own, theirs] = changes
  const isHeld = (change: Change, changes: Change[]) => changes.some((one) => holds(one, change, patience))
  const missing = own.filter((change) => !isHeld(change, theirs))
  const others = theirs.filter((change) => !isHeld(change, missing))
  const isClash = (one: Change, other: Change) =>
    one.start < other.end &&
    other.start < one.end &&
    one.added.length + other.added.length > 0 &&
    !isBeside(written, one, other) &&
    !isBeside(written, other, one)
  const clashes = missing.flatMap((own) => others.flatMap((one) => (isClash(one, own) ? [[one, own] as const] : [])))
  const [clash, ...more] = clashes
  if (!clash) return applyAll(written, [...others, ...missing])
  const free = [...others, ...missing].filter((change) => !clash.includes(change))
  const settled = more.length === 0 && settle(written, ...clash)
  // Changes with nothing but spaces between them belong together.
  const isApart = ({ start, end }: Change, one: Change) =>
    written.slice(one.end, start).some(isWord) || written.slice(end, one.start).some(isWord)
  return settled && free.every((one) => isApart(settled, one)) ? applyAll(written, [...free, settled]) : undefined
}

/** Pieces of three words. */
const FEW = 5

/** What each side has put for the same few words, one behind the other, if most of the text is something else. */
function keepBoth(pieces: string[], one: Change, other: Change): Change | undefined {
  const [start, end] = [Math.min(one.start, other.start), Math.max(one.end, other.end)]
  const versions = [one, other].map((change) => [
    ...pieces.slice(start, change.start),
    ...change.added,
    ...pieces.slice(change.end, end),
  ])
  const isOfWords = (list: string[]) => list.length <= FEW && !list.some((piece) => piece.startsWith('<'))
  if (![pieces.slice(start, end), ...versions].every(isOfWords)) return undefined
  if (![one, other].every(({ added }) => added.some(isWord))) return undefined
  const added = versions.flat()
  const countWords = (list: string[]) => list.filter(isWord).length
  const isPart = countWords([...pieces.slice(0, start), ...pieces.slice(end)]) >= countWords(added)
  return isPart ? { start, end, added } : undefined
}

/** Whether one side has only added something at the edge of what the other has only deleted: a space may lie between. */
function isBeside(pieces: string[], { start: place, end }: Change, deleted: Change): boolean {
  const isSpace = (from: number, to: number) => pieces.slice(from, to).every((piece) => !piece.trim())
  return place === end && deleted.added.length === 0 && (isSpace(deleted.start, place) || isSpace(place, deleted.end))
}

/** How each side has changed what was written, or nothing when that takes too long. */
function compareBoth(
  written: string[],
  wanted: string[],
  present: string[],
  patience: Patience,
): [own: Change[], theirs: Change[]] | undefined {
  const changes = patience.lastsToCompare(written, wanted, present)
    ? [listChanges(written, wanted), listChanges(written, present)]
    : [listFewChanges(written, wanted, patience), listFewChanges(written, present, patience)]
  const [own, theirs] = changes
  if (!own || !theirs) return undefined
  // Each change is held against the other side's, and against every piece.
  return patience.lasts((own.length + theirs.length) * written.length) ? [own, theirs] : undefined
}

/** Whether one text has the other within it. One that merely goes on from the other is always found. */
export function hasWithin(longer: string, shorter: string, patience: Patience): boolean {
  if (longer.startsWith(shorter) || longer.endsWith(shorter)) return true
  const places = longer.length - shorter.length
  return places > 0 && patience.lasts((places * shorter.length) / 250) && longer.includes(shorter)
}

/** Whether one change of the same place goes on from the other, or has kept what the other has deleted. */
function holds(longer: Change, shorter: Change, patience: Patience): boolean {
  const listOf = ({ added }: Change) => added.map((piece) => `\0${piece}\0`).join('')
  const isSamePlace = longer.start === shorter.start && longer.end === shorter.end
  const lasts = () => patience.lasts((longer.added.length + shorter.added.length) * WORK_OF_PIECE)
  return isSamePlace && lasts() && hasWithin(listOf(longer), listOf(shorter), patience)
}

function applyAll(pieces: string[], changes: Change[]): string[] {
  // What was put before a piece stays before what has replaced it.
  const inOrder = changes.toSorted((a, b) => a.end - b.end)
  return [...pieces, ''].flatMap((piece, at) => [
    ...inOrder.flatMap(({ start, added }) => (start === at ? added : [])),
    ...(changes.some(({ start, end }) => start <= at && at < end) ? [] : [piece]),
  ])
}

function listChanges(from: string[], to: string[]): Change[] {
  return diffIndices(from, to).map(({ buffer1: [start, length], buffer2Content: added }) => {
    return { start, end: start + length, added }
  })
}

/**
 * Compares only what lies between the first and the last change: whoever types in a long paragraph changes little of it.
 * Of words that stand there twice it may take the other for the new one.
 */
function listFewChanges(from: string[], to: string[], patience: Patience): Change[] | undefined {
  const shorter = Math.min(from.length, to.length)
  let before = 0
  while (before < shorter && from[before] === to[before]) before++
  let after = 0
  while (after < shorter - before && from.at(-1 - after) === to.at(-1 - after)) after++
  // Most pairs would be of spaces.
  const withWord = (piece: string, at: number, pieces: string[]) => (piece === ' ' ? `${pieces[at - 1]} ` : piece)
  const [was, became] = [from, to].map((all) => all.map(withWord).slice(before, all.length - after))
  if (!patience.lastsToCompare(was!, became!)) return undefined
  return diffIndices(was!, became!).map(({ buffer1: [start, length], buffer2: [first, added] }) => {
    const place = before + start
    return { start: place, end: place + length, added: to.slice(before + first, before + first + added) }
  })
}

const isSame = (one: string[], other: string[]) => one.join('') === other.join('')

/** Tags, words, and what stands between them. */
function toPieces(html: string): string[] {
  return html.match(/<[^<>]*>|&\w+;|\s+|[^\s<&]+|./g) ?? []
}

/** Nothing if the pieces are no whole HTML. */
function toText(pieces: string[]): string | undefined {
  if (!isBalanced(pieces)) return undefined
  // Each side may have removed the space on its own side of a word.
  return pieces.map((piece, at) => (isWord(piece) && isWord(pieces[at - 1]) ? ` ${piece}` : piece)).join('')
}

function isBalanced(pieces: string[]): boolean {
  const open: string[] = []
  for (const piece of pieces) {
    const [, slash, name = ''] = /^<(\/?)([\w-]+)/.exec(piece) ?? []
    if (!name || /^(br|img|hr|col|input|source)$/i.test(name)) continue
    if (!slash) open.push(name)
    else if (open.pop() !== name) return false
  }
  return open.length === 0
}
