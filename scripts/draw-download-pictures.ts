/*
 * Puts SVG texts together from small helpers and has sharp turn each into a PNG or JPEG file in
 * the public folder. The helpers return markup, so joining their results with "+" paints the later
 * ones over the earlier. Icons are cut out of the application's own style sheet, and a changed
 * icon shows here after another run.
 */
import { mkdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { root } from './folders.mjs'

/** Draws the pictures of the download pages and of a shared product. They are kept in the repository. */

const [DARK, LEAD, PALE, TEAL, ORANGE, AMBER] = ['#3e2e57', '#6b568e', '#e3dbf3', '#1b8a85', '#e2674a', '#f0a72e']
const ICONS = await readFile(join(root, 'plugins/orvanta/ui-kit/styles/icons.css'), 'utf8')

/** One of the application's icons around a point. */
function icon(name: string, x: number, y: number, size: number, color: string): string {
  // The icon's rule must stand on one line with its picture as a data address in double quotes.
  // The character after the name may not be a hyphen, so that "user" wouldn't find "user-group". A
  // name that isn't in the style sheet throws here.
  const data = new RegExp(`\\.p-icon-${name}\\b[^-][^\\n]*?svg\\+xml,([^"]+)"`).exec(ICONS)![1]!
  const place = `<svg x="${x - size / 2}" y="${y - size / 2}" width="${size}" height="${size}"`
  // The drawing is percent-encoded in the style sheet. Its strokes get the wanted colour, except
  // those set to "none", which must stay invisible. Then the first svg tag gets its place: size
  // 120 around (690, 500) begins at (630, 440).
  return decodeURIComponent(data)
    .replace(/stroke='(?!none)[^']*'/g, `stroke='${color}'`)
    .replace('<svg', place)
}

const box = (x: number, y: number, width: number, height: number, fill: string, radius = 12) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`

/**
 * Drawn around (0, 0) with a radius of 125, then moved and scaled as a group: scale 2.3 makes the
 * radius 287.5, which fits a picture 720 high. The middle circles come after the sectors, as they
 * cover the inner ends of the dividing lines.
 */
function wheel(x: number, y: number, scale: number): string {
  const tools = 'whiteboard poll camera video-camera user-group send-to-device apps question-circle gear'.split(' ')
  // Nine steps of 40 degrees, clockwise from the top. SVG's y grows downwards, hence the minus:
  // step 0 at radius 88 is (0, -88).
  const at = (step: number, radius: number) => [
    radius * Math.sin((step * 2 * Math.PI) / 9),
    -radius * Math.cos((step * 2 * Math.PI) / 9),
  ]
  const sectors = tools.map((name, step) => {
    const [iconX = 0, iconY = 0] = at(step, 88)
    // Half a step further puts the dividing line between two icons. The pair of numbers becomes
    // "x,y" in the text, which a path can read.
    return `<path d="M0 0L${at(step + 0.5, 125)}" stroke="${PALE}" stroke-width="1.5"/>${icon(name, iconX, iconY, 30, DARK)}`
  })
  return `<g transform="translate(${x} ${y}) scale(${scale})"><circle r="125" fill="#fff" stroke="${PALE}" stroke-width="3"/>
    ${sectors.join('')}<circle r="45" fill="#fff" stroke="${PALE}" stroke-width="2"/><circle r="34" fill="${LEAD}"/>
    ${icon('navicon', 0, 0, 30, '#fff')}</g>`
}

/**
 * Bars stand on the floor, so y is the floor less the height. With floor 460 and scale 1.4 the
 * heights are 98, 168 and 238, and the tops lie at 362, 292 and 222.
 */
const bars = (x: number, floor: number, scale: number) =>
  [ORANGE, AMBER, TEAL]
    .map((fill, index) =>
      box(x + index * 64 * scale, floor - (70 + index * 50) * scale, 46 * scale, (70 + index * 50) * scale, fill, 6),
    )
    .join('')

const phone = (x: number, y: number) =>
  box(x, y, 130, 240, DARK, 22) +
  box(x + 8, y + 8, 114, 224, '#fff', 15) +
  [PALE, LEAD, PALE].map((fill, index) => box(x + 22, y + 80 + index * 46, 86, 34, fill, 8)).join('') +
  box(x + 22, y + 40, 64, 12, PALE, 6)

/**
 * Keys are paths below the public folder, and their ending chooses the format. The sizes are the
 * canvas on which the drawing's coordinates count.
 */
const PICTURES: Record<string, [width: number, height: number, drawing: string]> = {
  'media/ui-home/download-desktop/wheel.png': [960, 720, box(0, 0, 960, 720, PALE, 36) + wheel(480, 360, 2.3)],
  'media/ui-home/download-desktop/screens.png': [
    960,
    720,
    `${box(30, 60, 840, 500, DARK, 28)}${box(50, 80, 800, 460, '#fff')}${box(400, 560, 100, 70, DARK, 0)}
     ${box(300, 620, 300, 24, DARK)}<path d="M110 440h280L200 190Z" fill="${TEAL}"/>
     <path d="M150 440a44 44 0 0 0-26-40M300 170q70-40 130 0t130 0" fill="none" stroke="${AMBER}" stroke-width="9" stroke-linecap="round"/>
     ${wheel(600, 360, 1.05)}${phone(790, 420)}`,
  ],
  'media/ui-home/download-powerpoint/powerpoint-icon.png': [
    960,
    720,
    `${box(0, 0, 960, 720, '#fcede2', 36)}${box(190, 150, 520, 380, '#fff', 28)}${bars(270, 460, 1.4)}
     <circle cx="690" cy="500" r="110" fill="${LEAD}"/>${icon('puzzle-piece', 690, 500, 120, '#fff')}`,
  ],
  'media/ui-home/download-powerpoint/powerpoint-screenshot.png': [
    960,
    720,
    `${box(20, 70, 920, 580, '#f1c4a0', 24)}${box(28, 130, 904, 512, '#fcede2', 16)}
     ${[0, 1, 2, 3].map((row) => box(50, 156 + row * 118, 130, 98, '#fff', 8)).join('')}
     ${box(210, 200, 440, 340, '#fff')}${box(250, 240, 220, 22, PALE)}${bars(290, 500, 1.1)}
     ${box(680, 130, 252, 512, '#fff', 0)}${box(700, 154, 212, 44, PALE, 22)}
     ${['resource-icon-lesson', 'puzzle-piece', 'resource-icon-assessment']
       .map((name, row) => box(700, 222 + row * 136, 212, 120, PALE) + icon(name, 806, 282 + row * 136, 60, LEAD))
       .join('')}`,
  ],
  'images/marketplace/mktplc-default-image-assessment.jpg': [
    1200,
    630,
    box(0, 0, 1200, 630, DARK, 0) +
      [
        ['resource-icon-lesson', LEAD],
        ['puzzle-piece', TEAL],
        ['resource-icon-assessment', ORANGE],
      ]
        .map(
          ([name = '', color = ''], index) =>
            box(150 + index * 320, 185, 260, 260, '#fff', 32) + icon(name, 280 + index * 320, 315, 140, color),
        )
        .join(''),
  ],
}

for (const [name, [width, height, drawing]] of Object.entries(PICTURES)) {
  const file = join(root, 'plugins/orvanta/public', name)
  const picture = sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${drawing}</svg>`),
  )
  await mkdir(dirname(file), { recursive: true })
  await (name.endsWith('.png') ? picture.png({ palette: true }) : picture.jpeg({ quality: 85 })).toFile(file)
}
