/*
 * Draws landscapes and interiors as strings of SVG markup on a canvas of 1600 by 900 units. The
 * functions return fragments and keep no state between calls, so a caller builds a picture by
 * joining them, and SVG paints later fragments over earlier ones. Land and water give only their
 * upper edge and are closed along the bottom by filledDown or ground. Many places and sizes come
 * from between, so the numbers passed in set the limits of a layer rather than every coordinate.
 */
import { between, box, dot, line, oval, shape, times } from './svg.ts'

/** The layers from which the backgrounds are put together. */

export const [WIDTH, HEIGHT] = [1600, 900]

const PARTY = ['#f05b5b', '#ffc93c', '#2dc195', '#3dbfed', '#a88be0', '#ff9447']
/**
 * The remainder wraps round the six colours, so party(7) gives the second one. The index must be a
 * whole number from zero up.
 */
const party = (index: number) => PARTY[index % PARTY.length]!
/**
 * The edge must run from the left side to the right, because the path goes on straight down from
 * its end, back along the bottom to x 0 and up to its start.
 */
const filledDown = (edge: string, fill: string) => shape(`${edge}V${HEIGHT}H0Z`, fill)
/** Somewhere left or right of the calm middle. */
const aside = (index: number) => (index % 2 ? between(20, 360) : between(1240, 1580))

/**
 * The box finds its gradient by the id, so a drawing should hold one sky. The lower colour is
 * reached at 0.8, which leaves everything below y 720 flat.
 */
export const sky = (top: string, bottom: string) =>
  `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset=".8" stop-color="${bottom}"/></linearGradient>` +
  box(0, 0, WIDTH, HEIGHT, 'url(#sky)')

/**
 * The largest, faintest disc goes first. A radius of 64 gives halos of 121.6 and 89.6 around the
 * solid disc.
 */
export const sun = (x: number, y: number, color = '#ffe066', radius = 64) =>
  dot(x, y, radius * 1.9, color, 0.18) + dot(x, y, radius * 1.4, color, 0.28) + dot(x, y, radius, color)

/**
 * Opacity sits on the group, not on its three shapes, so their overlaps don't show as darker
 * patches.
 */
export const cloud = (x: number, y: number, scale = 1, fill = '#fff') =>
  `<g transform="translate(${x} ${y}) scale(${scale})" opacity=".85">${box(-100, 0, 210, 50, fill, 25)}${dot(-30, 4, 42, fill)}${dot(34, -2, 52, fill)}</g>`

export const clouds = (fill = '#fff') =>
  cloud(between(180, 380), between(110, 190), 1, fill) +
  cloud(between(620, 980), between(60, 100), 0.6, fill) +
  cloud(between(1130, 1300), between(170, 240), 0.8, fill)

export const specks = (count: number, bottom: number, color = '#fff', largest = 3) =>
  times(count, () => dot(between(0, WIDTH), between(0, bottom), between(1, largest), color, between(3, 9) / 10))

/**
 * A positive sway lifts the left and lowers the right, and a negative one does the reverse:
 * hills(620, 110) starts at 565, is pulled towards 510 and then 730, and ends near 583.
 */
export const hills = (y: number, sway: number, fill: string) =>
  filledDown(`M0 ${y - sway / 2}C500 ${y - sway} 1000 ${y + sway} ${WIDTH} ${y - sway / 3}`, fill)

/**
 * The floor lies at x 800. S mirrors the control point before it, from 380 to 1220, so both slopes
 * meet there without a kink.
 */
export const valley = (y: number, depth: number, fill: string) =>
  filledDown(`M0 ${y - depth}C260 ${y - depth} 380 ${y} 800 ${y}S1340 ${y - depth} ${WIDTH} ${y - depth * 0.9}`, fill)

export const ground = (y: number, fill: string) => box(0, y, WIDTH, HEIGHT - y, fill)

export function waves(y: number, fill: string, length = 200): string {
  // One crest and one trough: t mirrors the control point of q, so the second half bends
  // downwards.
  const crest = `q${length / 4} -${length / 9} ${length / 2} 0t${length / 2} 0`
  // Two spare waves make up for the start, which lies up to one length left of the canvas. At
  // length 260, repeat cuts 8.15 to 8 waves, or 2080 units, which still reach at least 1820.
  return filledDown(`M${-between(0, length)} ${y}${crest.repeat(WIDTH / length + 2)}`, fill)
}

export function peak(x: number, y: number, height: number, fill: string, cap?: string): string {
  const [top, half, c] = [y - height, height * 0.95, height * 0.26]
  // The first stroke follows the right slope, 0.95 across for 1 down, and the zigzag ends at the
  // same depth on the left slope, so the cap stays within the mountain.
  const snow = `M${x} ${top}l${c * 0.95} ${c}l${-c * 0.5} ${-c * 0.18}l${-c * 0.4} ${c * 0.34}l${-c * 0.42} ${-c * 0.34}l${-c * 0.58} ${c * 0.18}Z`
  const shade = shape(`M${x} ${top}L${x + half} ${y}H${x + half * 0.2}Z`, '#123', 0.08)
  return shape(`M${x - half} ${y}L${x} ${top}L${x + half} ${y}Z`, fill) + (cap ? shape(snow, cap) : '') + shade
}

/** High at the sides, low in the middle. */
export const range = (y: number, height: number, fill: string, cap?: string) =>
  [640, 980, 360, 1260, 90, 1520]
    .map((x) => peak(x + between(-50, 50), y, height * (0.35 + Math.abs(x - 800) / 1100), fill, cap))
    .join('')

/**
 * Dots stand one size apart with a radius of 0.75 size, so neighbours overlap, and the ground
 * fills in below them.
 */
export const bushes = (y: number, size: number, fill: string) =>
  times(Math.ceil(WIDTH / size) + 1, (i) => dot(i * size, y + between(-size / 3, size / 4), size * 0.75, fill)) +
  ground(y, fill)

/**
 * The leaves hang lower towards the sides: with size 150 the dot at x 0 reaches down to about 159,
 * the one at x 750 to about 52.
 */
export const canopy = (size: number, fill: string) =>
  times(Math.ceil(WIDTH / size) + 1, (i) => dot(i * size, Math.abs(i * size - 800) / 7 - size / 2, size * 0.8, fill))

export const pines = (y: number, height: number, fill: string) =>
  times(Math.ceil((WIDTH / height) * 3), (i) => {
    const x = (i * height) / 3 + between(-12, 12)
    // Trees grow away from the centre. For a height of 300 this gives 120 at x 800 and 360 at x 0,
    // plus up to 24.
    const h = height * (0.4 + Math.abs(x - 800) / 1000) + between(0, 24)
    const w = h / 4
    // Two tiers, with the foot at y and the tip at y - h. The sideways steps cancel out, so both
    // halves match.
    return shape(
      `M${x} ${y - h}l${w * 0.7} ${h / 2}h${-w * 0.3}l${w * 0.7} ${h / 2}h${-w * 2.2}l${w * 0.7} ${-h / 2}h${-w * 0.3}Z`,
      fill,
    )
  }) + ground(y - 1, fill)

export const tree = (x: number, y: number, size: number, leaves: string, fruit?: string) =>
  box(x - size * 0.06, y - size * 0.55, size * 0.12, size * 0.55, '#8a5a3b', size * 0.03) +
  dot(x - size * 0.2, y - size * 0.6, size * 0.24, leaves) +
  dot(x + size * 0.2, y - size * 0.6, size * 0.24, leaves) +
  dot(x, y - size * 0.76, size * 0.28, leaves) +
  times(fruit ? 7 : 0, (i) =>
    dot(x + (i - 3) * size * 0.1, y - size * (0.56 + ((i * 3) % 4) * 0.085), size * 0.03, fruit!),
  )

/**
 * Trunk and branch end at 0.85 and 0.83 of the size, inside the lower oval, which is drawn later
 * and hides their ends.
 */
export const acacia = (x: number, y: number, size: number, fill: string) =>
  line(
    `M${x} ${y}q8 ${-size / 2} ${-size / 5} ${-size * 0.85}M${x} ${y - size / 3}l${size / 4} ${-size / 2}`,
    '#7a4a28',
    size / 18,
  ) +
  oval(x, y - size * 0.88, size * 0.58, size * 0.1, fill) +
  oval(x + size * 0.06, y - size * 0.98, size * 0.36, size * 0.09, fill)

export const trunks = (fill: string, places: number[]) =>
  places.map((x) => box(x, 0, between(34, 62), 790, fill)).join('')

export const vines = (color: string) =>
  times(8, (i) => line(`M${aside(i)} 0q30 90 0 170t0 ${between(40, 190)}`, color, 8))

export const tufts = (top: number, color: string) =>
  times(22, () => line(`M${between(0, WIDTH)} ${between(top, 890)}l-8 -15m8 15v-21m0 21l8 -15`, color, 4))

export const stalks = (color: string, height: number) =>
  times(12, (i) => {
    // Picked once per stalk, because both halves of the curve need the same h to climb exactly
    // that far from y 910, just below the canvas.
    const h = between(height / 2, height)
    return line(`M${aside(i)} 910q-30 ${-h / 4} 0 ${-h / 2}t0 ${-h / 2}`, color, 14)
  })

export const rays = (color = '#fff') =>
  times(5, (i) => shape(`M${200 + i * 290} 0h${between(50, 110)}l${(i - 2) * 110 + 70} 800h-190Z`, color, 0.07))

export const bubbles = () => times(18, (i) => dot(aside(i), between(40, 620), between(5, 17), '#fff', 0.3))

export const craters = (top: number, fill: string) =>
  times(10, (i) => oval(80 + i * 160 + between(-40, 40), between(top, 885), between(26, 64), between(8, 15), fill))

export const fence = (y: number, color: string) =>
  box(0, y - 58, WIDTH, 10, color) +
  box(0, y - 28, WIDTH, 10, color) +
  times(33, (i) => shape(`M${i * 50} ${y}v-68l10 -12l10 12v68Z`, color))

export const skyline = (y: number, height: number, fill: string, lights?: string) =>
  times(14, (i) => {
    const x = i * 118 - 20
    const h = Math.round(height * (0.3 + Math.abs(x - 760) / 1100)) + between(0, 60)
    // Three panes to a row, and only rows that fit: a house 178 high gets 3 rows, so 9 panes.
    const panes = times(lights ? Math.floor((h - 30) / 44) * 3 : 0, (pane) =>
      box(x + 15 + (pane % 3) * 29, y - h + 18 + Math.floor(pane / 3) * 44, 17, 24, lights!, 3),
    )
    return box(x, y - h, 106, h, fill, 5) + panes
  })

export const road = (y: number, fill: string, marks: string) =>
  ground(y, fill) + line(`M0 ${(y + HEIGHT) / 2}H${WIDTH}`, marks, 8, 'stroke-dasharray="70 60"')

export const rails = (y: number) =>
  box(0, y - 4, WIDTH, 44, '#b9ab98') +
  times(34, (i) => box(i * 48, y + 6, 28, 20, '#7a5238', 3)) +
  box(0, y, WIDTH, 9, '#59616e')

/**
 * The gaps spread towards the viewer: the ninth runs straight down at x 800, while the first goes
 * from 0 to -240.
 */
export const planks = (y: number, fill: string, gaps: string) =>
  ground(y, fill) + times(17, (i) => line(`M${i * 100} ${y + 2}L${i * 130 - 240} ${HEIGHT}`, gaps, 3))

export const bunting = (y: number) =>
  times(2, (side) => {
    // The same curve as the string's q400 160 800 0, so flags hang exactly on it. Halfway, it sags
    // by 80.
    const at = (t: number) => `${side * 800 + t * 800} ${y + 320 * t * (1 - t)}`
    const flags = times(11, (i) => shape(`M${at((i + 0.1) / 11)}L${at((i + 0.9) / 11)}l-29 52Z`, party(i + side)))
    return flags + line(`M${at(0)}q400 160 800 0`, '#fff', 4)
  })

export const curtains = (fill: string, folds: string) =>
  times(2, (side) => {
    const cloth = shape('M0 0H270C250 260 170 430 70 520C110 620 120 720 120 790H0Z', fill)
    const lines = line('M90 0C90 220 70 400 30 510M180 0C170 240 120 410 52 515M40 550L56 780', folds, 7)
    const band = box(-10, 506, 96, 26, '#ffc93c', 13)
    // The second curtain is the first one mirrored, x becoming 1600 - x, so its inner edge at 270
    // lands on 1330.
    return `<g${side ? ` transform="translate(${WIDTH}) scale(-1 1)"` : ''}>${cloth}${lines}${band}</g>`
  }) + times(17, (i) => dot(i * 100, 0, 58, folds))

export const stripes = (fill: string) => times(8, (i) => shape(`M800 -500L${i * 400 - 700} ${HEIGHT}h200Z`, fill))

/**
 * All arcs share the centre 800, 800. Radii shrink by 32 while strokes are 33 wide, and this
 * overlap of one closes the seams.
 */
export const rainbow = () =>
  ['#f47c7c', '#ffad5c', '#ffe066', '#7ed99a', '#6cc6f5', '#a88be0']
    .map((color, i) => line(`M${60 + i * 32} 800a${740 - i * 32} ${740 - i * 32} 0 0 1 ${1480 - i * 64} 0`, color, 33))
    .join('')

/**
 * Four rows of 46 heads, odd rows shifted by half a space: i = 50 is row 1, column 4, so x is 162.
 */
export const stands = (y: number, fill: string) =>
  box(0, y - 190, WIDTH, 190, fill) +
  times(4 * 46, (i) =>
    dot(
      (i % 46) * 36 + (Math.floor(i / 46) % 2) * 18,
      y - 160 + Math.floor(i / 46) * 38,
      11,
      party(between(0, 5)),
      0.55,
    ),
  ) +
  box(0, y - 24, WIDTH, 24, '#fff')

export const floodlight = (x: number) =>
  box(x - 6, 170, 12, 320, '#7d8aa0') +
  box(x - 64, 110, 128, 76, '#5d6a82', 10) +
  times(6, (i) => dot(x - 38 + (i % 3) * 38, 131 + Math.floor(i / 3) * 34, 13, '#fff6c9'))

export const shelf = (x: number, y: number, width: number, fill = '#a9744a') =>
  box(x, y, width, 18, fill, 5) + shape(`M${x + 30} ${y + 18}h26l-26 32ZM${x + width - 30} ${y + 18}h-26l26 32Z`, fill)

export const bookcase = (x: number) =>
  box(x, 70, 290, 700, '#8a5a3b', 10) +
  times(5, (row) => {
    const y = 205 + row * 135
    const books = times(9, (i) => {
      const h = between(72, 106)
      return box(x + 22 + i * 27.5, y - h, 24, h, party(between(0, 5)), 3)
    })
    return box(x + 16, y - 118, 258, 118, '#5e3b26') + books
  })

export const windowPane = (x: number, y: number, width: number, height: number) =>
  box(x, y, width, height, '#c9ecff', 12, 'stroke="#fff" stroke-width="16"') +
  line(`M${x + width / 2} ${y}v${height}M${x} ${y + height / 2}h${width}`, '#fff', 10)

export const wallTiles = (top: number, bottom: number, fill: string) =>
  box(0, top, WIDTH, bottom - top, fill) +
  line(
    times(21, (i) => `M${i * 80} ${top}V${bottom}`) +
      times(Math.ceil((bottom - top) / 80), (i) => `M0 ${top + i * 80}H${WIDTH}`),
    '#fff',
    3,
  )

/**
 * Doors run from y + 44 to y + 244, so with y at 770 the canvas cuts them off. The worktop comes
 * last to cover the upper edge.
 */
export const counter = (y: number, top: string, doors: string) =>
  ground(y, doors) +
  times(
    8,
    (i) =>
      box(i * 200 + 12, y + 44, 176, 200, '#fff', 8, 'opacity=".25"') + box(i * 200 + 70, y + 62, 60, 9, '#fff', 4),
  ) +
  box(0, y, WIDTH, 28, top)

export const splashes = () =>
  times(12, (i) => {
    const [x, y, size] = [aside(i), between(40, 560), between(18, 40)]
    // Drop 0 is the large blob and the other five are a third of its size. i >> 1 gives each left
    // and right pair one colour.
    return times(6, (drop) =>
      dot(x + between(-size, size), y + between(-size, size), drop ? size / 3 : size, party(i >> 1)),
    )
  })

export const barn = (x: number, y: number) =>
  shape(`M${x - 120} ${y}v-150l40 -70l80 -40l80 40l40 70v150Z`, '#d6503f') +
  line(`M${x - 130} ${y - 140}l48 -84l82 -42l82 42l48 84`, '#7c3027', 16) +
  line(`M${x - 52} ${y - 4}v-104h104v104Zl104 -104m-104 0l104 104`, '#fff', 8) +
  dot(x, y - 175, 20, '#fff')

/**
 * The walls lean in by 4 for every 58 upwards, and the red bands use the same slope to stay flush
 * with them.
 */
export const lighthouse = (x: number, y: number) =>
  shape(`M${x - 52} ${y}l20 -290h64l20 290Z`, '#fff') +
  shape(`M${x - 48} ${y - 58}l4 -58h88l4 58ZM${x - 40} ${y - 174}l4 -58h72l4 58Z`, '#e2504a') +
  box(x - 26, y - 340, 52, 50, '#ffe066') +
  shape(`M${x - 42} ${y - 338}l42 -42l42 42ZM${x - 46} ${y - 298}h92v12h-92Z`, '#3c4a63')

export const tower = (x: number, y: number) =>
  box(x - 26, y - 270, 52, 270, '#e9eef5') +
  shape(`M${x - 56} ${y - 270}l-22 -70h156l-22 70Z`, '#5aa9d6') +
  box(x - 88, y - 356, 176, 20, '#4c5b75', 8) +
  box(x - 64, y - 276, 128, 16, '#4c5b75', 6)

export const volcano = (x: number, y: number) =>
  cloud(x + 30, y - 560, 1.1, '#a8929a') +
  shape(
    `M${x - 440} ${y}Q${x - 160} ${y - 180} ${x - 70} ${y - 450}h140Q${x + 160} ${y - 180} ${x + 440} ${y}Z`,
    '#6b4a52',
  ) +
  shape(`M${x - 70} ${y - 450}h140l34 90q-26 24 -44 -14q-4 120 -34 110t-22 -100q-18 50 -40 4q-30 60 -68 0Z`, '#ff7a3d')
