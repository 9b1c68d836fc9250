/*
 * Draws each entry of WALLPAPERS as SVG text and has sharp write it as a JPEG file where the
 * entry's url points. Small helpers return markup, and a drawing joins them from back to front.
 * Chance comes from one shared seed that every call of between moves on, so the order of calls is
 * part of the picture: an added or moved call changes all that is drawn after it.
 */
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { WALLPAPERS } from '#drive/services/BackgroundProvider.ts'
import { root } from './folders.mjs'

/** Draws the drive's built-in wallpapers. They are kept in the repository: run this after changing a drawing. */

const [WIDTH, HEIGHT] = [1600, 900]

/** The same numbers in every run. */
let seed = 1
/**
 * Each number follows from the one before. The product stays below 2^53 and is therefore exact.
 * The seed must not be 0, as it would stay 0. Rounding to two decimals keeps the SVG short, and
 * can yield the upper limit itself.
 */
function between(low: number, high: number): number {
  seed = (seed * 48271) % 2147483647
  return Math.round((low + (seed / 2147483647) * (high - low)) * 100) / 100
}

const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')
/**
 * Starts one column left of the picture and ends beyond its right and lower edges, so that shifted
 * or turned pieces leave no gap. A step of 160 gives 12 columns from -160 to 1600 and 7 rows from
 * 0 to 960.
 */
const grid = (step: number, draw: (x: number, y: number, row: number) => string, stepY = step) =>
  times(Math.ceil(HEIGHT / stepY) + 1, (row) =>
    times(Math.ceil(WIDTH / step) + 2, (column) => draw((column - 1) * step, row * stepY, row)),
  )
/**
 * The 0.01 keeps the index inside the list: four colours give 3.99 at most, hence index 3, where a
 * full 4 would find nothing.
 */
const pick = (colors: string) => colors.split(' ')[Math.floor(between(0, colors.split(' ').length - 0.01))]
const [anyX, anyY] = [() => between(0, WIDTH), () => between(0, HEIGHT)]

/**
 * Covers the whole canvas, so it has to come first in a drawing. With one colour both ends of the
 * gradient are alike.
 */
const sky = (top: string, bottom = top) =>
  `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>
   <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>`
const dot = (x: number, y: number, radius: number, fill?: string, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" opacity="${opacity}"/>`
const shape = (path: string, fill?: string, opacity = 1) => `<path d="${path}" fill="${fill}" opacity="${opacity}"/>`
const line = (path: string, color: string | undefined, width: number, opacity = 1) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" opacity="${opacity}"/>`
/**
 * SVG applies these from right to left: the drawing is scaled and turned around its own (0, 0),
 * and only then moved.
 */
const placed = (x: number, y: number, turn: number, scale: number, drawing: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${drawing}</g>`

/**
 * One control point lies above the start and one below, for a positive sway; a negative one turns
 * the wave over. wave(480, 60) begins at 480, bends by way of 420 and 540, and ends at 450.
 */
const wave = (y: number, sway: number) => `M0 ${y}C500 ${y - sway} 1000 ${y + sway} ${WIDTH} ${y - sway / 2}`
/**
 * The wave is closed along the lower edge, so a hill hides what was drawn before it there: far
 * hills come first.
 */
const hill = (y: number, sway: number, fill?: string, opacity?: number) =>
  shape(`${wave(y, sway)}V${HEIGHT}H0Z`, fill, opacity)
/**
 * A shadow slightly lower, the pale body, and a glint to the upper left. At radius 30 the shadow
 * lies 5 lower, and the glint has radius 7.5.
 */
const drop = (x: number, y: number, radius: number) =>
  dot(x, y + radius / 6, radius, '#000', 0.12) +
  dot(x, y, radius, '#fff', 0.35) +
  dot(x - radius / 3, y - radius / 3, radius / 4, '#fff', 0.9)
/**
 * The foot is 14 wide around x, and the tip leans by chance to between 47 left and 43 right of it.
 */
const blade = (x: number, y: number, height: number, colors: string) =>
  shape(
    `M${x - 7} ${y}q4 ${-height / 2} ${between(-40, 50)} ${-height}Q${x + 8} ${y - height / 2} ${x + 7} ${y}Z`,
    pick(colors),
  )
/**
 * The caller picks the colour once, so that all six petals share it.
 */
const flower = (color?: string) =>
  times(6, (petal) => placed(0, 0, petal * 60, 1, `<ellipse cy="-30" rx="17" ry="28" fill="${color}"/>`)) +
  dot(0, 0, 14, '#f6b93b')
/**
 * 28 rays of 12.86 degrees make a full turn. Each has its own length and ends in a spark at
 * distance 110.
 */
const burst = (color?: string) =>
  times(28, (ray) =>
    placed(
      0,
      0,
      ray * 12.86,
      1,
      line(`M0 ${between(15, 40)}V${between(75, 100)}`, color, 2, 0.8) + dot(0, 110, 2.5, color),
    ),
  )
const stars = (count: number) => times(count, () => dot(anyX(), anyY(), between(0.5, 2), '#fff', between(0.3, 1)))

/** Rough coasts, as pairs of longitude and latitude. */
const LANDS = [
  '-168 66 -156 71 -125 70 -95 72 -82 68 -94 59 -80 52 -77 62 -65 59 -56 51 -70 43 -81 31 -80 25 -85 30 -97 28 -96 19 -88 21 -83 10 -78 8 -86 11 -105 19 -114 30 -124 40 -124 49 -140 60 -162 56',
  '-78 8 -71 12 -52 5 -35 -6 -41 -22 -57 -37 -66 -47 -69 -55 -75 -50 -71 -19 -81 -5',
  '-72 78 -35 83 -20 78 -23 70 -44 60 -53 67',
  '-17 15 -6 36 10 37 20 31 32 31 43 12 51 11 39 -5 40 -15 33 -27 20 -35 12 -18 13 -8 9 4 -8 4',
  '-9 37 -9 43 -1 44 -4 48 9 54 21 55 28 60 22 65 16 56 5 60 24 71 42 67 68 70 104 77 140 72 178 68 178 63 157 52 156 61 137 54 141 49 128 39 127 35 119 39 122 30 107 20 109 12 101 13 103 2 97 16 91 22 80 15 77 8 72 21 57 26 48 30 59 22 44 13 34 29 36 36 27 37 23 40 13 45 3 43 -2 37',
  '114 -22 131 -12 140 -17 143 -11 153 -27 149 -38 140 -38 131 -31 115 -34',
  '-6 50 1 51 -3 58 -6 57',
  '130 32 141 36 143 44 139 39',
  '44 -24 44 -17 50 -13 47 -25',
  '96 5 106 -6 103 -5',
  '109 0 117 6 116 -4',
  '131 -1 146 -5 150 -10 138 -8',
  '167 -46 174 -36 178 -38 170 -46',
]

/**
 * Functions, not finished texts: each must run after the loop below has set the seed for it. The
 * keys are the names in WALLPAPERS, and a name without a drawing stops the script.
 */
const DRAWINGS: Record<string, () => string> = {
  'drop water': () => sky('#9fd8f2', '#3c9bd0') + times(130, () => drop(anyX(), anyY(), between(5, 30))),
  // Odd rows are moved by half a step, so flowers stand between those above. anyX serves as the
  // angle here: up to 1600 degrees, several full turns.
  flowers: () =>
    sky('#fff6f0') +
    grid(200, (x, y, row) =>
      placed(
        x + (row % 2) * 100 + between(-25, 25),
        y + between(-25, 25),
        anyX(),
        between(0.6, 1.1),
        flower(pick('#f7b2c4 #f9d38c #c9b8f0 #f6a08d')),
      ),
    ),
  'road field': () =>
    sky('#86c5f0', '#fff') +
    dot(1300, 170, 80, '#fff3c4') +
    hill(480, 60, '#a9cf6b') +
    hill(590, -90, '#e6c85a') +
    hill(760, 80, '#78b34e') +
    shape('M790 478Q800 640 520 900H1120Q860 640 815 478Z', '#6b6f78') +
    times(5, (dash) =>
      line(`M${806 + dash * 3} ${510 + dash * dash * 14 + dash * 34}v${10 + dash * 10}`, '#fff', 3 + dash * 2),
    ),
  'abstract green': () =>
    sky('#e6f7d9', '#b5e39b') +
    times(7, (index) => hill(250 + index * 95, between(-260, 260), pick('#2e9b57 #7cc75b #14846b'), 0.22)),
  'abstract lines': () =>
    sky('#f7f8fc') +
    times(60, (index) => line(wave(420 + index * 7, 420 - index * 13), `hsl(${200 + index * 2} 70% 58%)`, 1.6, 0.6)),
  fireworks: () =>
    sky('#0a0f2e', '#2a1a4d') +
    stars(120) +
    times(9, (index) =>
      placed(
        120 + index * 170,
        between(140, 700),
        0,
        between(0.8, 1.9),
        burst(pick('#ffd166 #ef6f9b #6fe3ff #a6f28b')),
      ),
    ),
  // The rings, with radii from 10 to 153, are almost transparent and add up to a core that is
  // brightest in the middle.
  galaxy: () =>
    sky('#05061a', '#171040') +
    stars(500) +
    times(14, (ring) => dot(800, 450, 10 + ring * 11, '#fff3d6', 0.05)) +
    times(2600, (index) => {
      // The angle is also the distance from the centre, 95 for each radian, which winds the stars
      // into a spiral. Every second star is turned by half a circle and forms the other arm.
      const angle = between(0, 7)
      const [x, y] = [Math.cos, Math.sin].map(
        (part) => part(angle + (index % 2) * Math.PI) * angle * 95 + between(-45, 45),
      )
      // Halving y makes the disc look tilted.
      return dot(800 + x!, 450 + y! / 2, between(0.6, 2.6), pick('#fff #b9a7ff #8fd0ff'), between(0.2, 0.9))
    }),
  'geometric orange': () =>
    sky('#f79d3c') +
    grid(
      160,
      (x, y) =>
        shape(`M${x} ${y}h160v160Z`, pick('#f9ae54 #f68b2c #fbc076 #ef7b22')) +
        shape(`M${x} ${y}v160h160Z`, pick('#f9ae54 #f68b2c #f79d3c')),
    ),
  grass: () =>
    sky('#bfe4fa', '#fff') +
    times(900, () => blade(anyX(), HEIGHT, between(70, 260), '#4f9e3a #6dbb4a #8fd05f #3b8531')),
  'green grass': () =>
    sky('#4c9a3a') +
    grid(
      22,
      (x, y) => blade(x + between(-12, 12), y + between(30, 90), between(60, 120), '#4f9e3a #5fae43 #72bd50 #418c34'),
      60,
    ),
  // String.fromCharCode drops the fraction, so 65 to 90.9 gives the letters A to Z, with Z as
  // likely as the others.
  letters: () =>
    sky('#fdfaf3') +
    grid(130, (x, y) =>
      placed(
        x + between(-20, 20),
        y + between(-20, 20),
        between(-30, 30),
        between(0.7, 1.3),
        `<text font-family="sans-serif" font-weight="700" font-size="80" opacity=".35" fill="${pick('#e2674a #1b8a85 #f0a72e #6b5690 #2f6fed')}">${String.fromCharCode(between(65, 90.9))}</text>`,
      ),
    ),
  'red boxes': () =>
    sky('#8f1d22') +
    grid(100, (x, y) => shape(`M${x + 4} ${y + 4}h92v92h-92Z`, pick('#c62f36 #d8444a #b3262d #e15d5d'))),
  'seamless paper': () =>
    sky('#f6f1e4') +
    times(3500, () =>
      line(`M${anyX()} ${anyY()}l${between(-12, 12)} ${between(-12, 12)}`, pick('#d9cfb6 #fff'), 1, 0.45),
    ),
  'silver bricks': () =>
    sky('#9a9ea6') +
    grid(
      160,
      (x, y, row) => shape(`M${x + 3 + (row % 2) * 80} ${y + 3}h154v69h-154Z`, pick('#d7dae0 #c9cdd4 #e3e5ea #bfc3cb')),
      75,
    ),
  // The rays widen from 70 to 190 and fan out: the first leans 170 to the left, the last 370 to
  // the right. The sand comes last, as it covers the feet of the plants.
  underwater: () =>
    sky('#4fc3e8', '#0a4f86') +
    times(7, (ray) => shape(`M${300 + ray * 170} 0h70l${ray * 90 - 170} ${HEIGHT}h-190Z`, '#fff', 0.06)) +
    times(50, () => drop(anyX(), anyY(), between(3, 14))) +
    times(70, () => blade(anyX(), HEIGHT, between(120, 330), '#0f7a6c #16937b #0b5f5f')) +
    hill(860, 40, '#d9c48f'),
  'water leaf': () =>
    sky('#58b04a', '#2c7f3a') +
    line('M-20 800Q700 520 1620 60', '#a9df86', 16) +
    times(9, (vein) =>
      placed(
        80 + vein * 180,
        760 - vein * vein * 1.6 - vein * 69,
        0,
        1,
        line('M0 0Q40 -300 -60 -700M0 0Q300 90 620 480', '#93d174', 5, 0.8),
      ),
    ) +
    times(70, () => drop(anyX(), anyY(), between(6, 34))),
  'world map': () =>
    sky('#d6ecf8') +
    grid(133.3, (x, y) => line(`M${x} ${y}h134M${x} ${y}v134`, '#fff', 1.5)) +
    LANDS.map(
      (coast) =>
        `<polygon points="${coast}" transform="translate(780 530) scale(4.4 -5.4)" fill="#9cc98a" stroke="#9cc98a" stroke-width="1.5" stroke-linejoin="round"/>`,
    ).join(''),
}

for (const { url, name } of WALLPAPERS) {
  const file = join(root, 'plugins/orvanta/public', url)
  // Starting anew for each picture keeps it independent of the others: adding a wallpaper or
  // changing one drawing leaves the rest as they were. Names of equal length share a start, as
  // "flowers" and "letters" do with 55434.
  seed = 1 + name.length * 7919
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">${DRAWINGS[name]!()}</svg>`
  await mkdir(dirname(file), { recursive: true })
  await sharp(Buffer.from(drawing)).jpeg({ quality: 72, mozjpeg: true }).toFile(file)
}
