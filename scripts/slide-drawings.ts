/*
 * Composes the slides' pictures as strings of SVG, and a style sheet that carries their font.
 * Small functions return one shape each, and the slides join these; what comes later in a string
 * is painted over what came before. A sheet or phone moves its whole group, so whatever is put
 * inside counts from that shape's own top left corner. The fragments have no svg element around
 * them, and their texts rely on drawnLetters for font, colour and centring.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './folders.mjs'

const INK = '#2e2c38'
const LEAD = '#6b568e'
const PALE = '#f1edfa'
/**
 * Also the colour that the first slide swaps for white in the result of lines(). That replace
 * changes the first match only, which suffices for its single line.
 */
const LINE = '#d3d1d9'
const GREEN = '#2f7d32'
const ORANGE = '#e8672c'
const BLUE = '#2f6fed'

/**
 * Read as soon as the module loads, so a missing font package fails the import. As base64 within
 * the style sheet, the font needs no request when a picture is drawn.
 */
const letters = readFileSync(
  join(root, 'node_modules/@fontsource-variable/commissioner/files/commissioner-latin-wght-normal.woff2'),
).toString('base64')

/** The letters of the drawings, as a style sheet. */
export const drawnLetters = `@font-face { font-family: drawn; font-weight: 100 900; src: url(data:font/woff2;base64,${letters}) }
  text { font: 700 30px drawn; fill: ${INK}; text-anchor: middle }`

/** A sheet of paper, a card or a phone's screen. */
const sheet = (x: number, y: number, width: number, height: number, inside = '', radius = 10) =>
  `<g transform="translate(${x} ${y})"><rect width="${width}" height="${height}" rx="${radius}" fill="#fff"
    stroke="${LINE}" stroke-width="2" />${inside}</g>`

/**
 * The screen spans 7 to 123 across, so 65 is its middle, where the ticks and the code stand. The
 * scale applies to the contents as well: at 0.8 the phone is 104 wide.
 */
const phone = (x: number, y: number, inside: string, scale = 1) =>
  `<g transform="translate(${x} ${y}) scale(${scale})"><rect width="130" height="236" rx="20" fill="${INK}" />
    <rect x="7" y="7" width="116" height="222" rx="14" fill="#fff" />${inside}</g>`

/**
 * The given point is the circle's centre; the mark runs from 11 left of it to 11 right.
 */
const tick = (x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="24" fill="${GREEN}" />
    <path d="M${x - 11} ${y}l8 8 14-15" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" />`

/**
 * One row for each width, 18 apart: four widths from y 34 give rows at 34, 52, 70 and 88.
 */
const lines = (x: number, y: number, ...widths: number[]) =>
  widths
    .map((width, line) => `<rect x="${x}" y="${y + line * 18}" width="${width}" height="7" rx="3.5" fill="${LINE}" />`)
    .join('')

/**
 * Drawn for a field of 160 by 110. Another size needs a viewBox of these measures on the svg
 * around it, as the small phones have.
 */
const landscape = `<rect width="160" height="110" fill="#cfe2e6" /><circle cx="122" cy="28" r="13" fill="#f8c85a" />
  <path d="M0 84 46 34l30 30 22-20 62 46v20H0Z" fill="#5f929a" /><path d="M0 92q70-22 160 4v14H0Z" fill="#3f757d" />`

/**
 * Places count from 0 and lie 46 apart, which leaves 14 between bars 32 high. Place 3 runs from
 * 170 to 202, still inside the poll's sheet of 224.
 */
const bar = (letter: string, place: number, width: number, color: string) =>
  `<text x="34" y="${58 + place * 46}">${letter}</text>
    <rect x="62" y="${32 + place * 46}" width="${width}" height="32" rx="6" fill="${color}" />`

/**
 * After the shaft the pen steps back 14 and up 14, then draws the head through the tip at "to".
 * The white stroke shows only on a darker ground.
 */
const arrow = (from: number, to: number, y: number) =>
  `<path d="M${from} ${y}H${to}m-14-14 14 14-14 14" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round"
    stroke-linejoin="round" />`

/** What each slide after the first shows, 800 by 300 in size, and the sector of the ring that leads there. */
export const slides = [
  {
    name: 'slider-classes',
    item: 'Class',
    drawing:
      phone(170, 66, tick(65, 110), 0.8) +
      phone(
        285,
        32,
        `<rect x="15" y="62" width="100" height="50" rx="8" fill="${PALE}" /><text x="65" y="97" style="font-size:27px">KXK8R</text>
          <rect x="15" y="128" width="100" height="36" rx="8" fill="${LEAD}" />${lines(38, 142, 54).replace(LINE, '#fff')}`,
      ) +
      phone(426, 66, tick(65, 110), 0.8),
  },
  {
    name: 'slider-poll',
    item: 'Poll',
    drawing: sheet(
      170,
      38,
      370,
      224,
      bar('A', 0, 250, LEAD) + bar('B', 1, 120, ORANGE) + bar('C', 2, 190, BLUE) + bar('D', 3, 60, GREEN),
    ),
  },
  {
    name: 'slider-new-resources',
    item: 'Apps',
    drawing:
      sheet(80, 78, 166, 132, `<path d="M83 26 131 92H35Z" fill="${ORANGE}" />${lines(35, 108, 96)}`) +
      sheet(
        262,
        78,
        166,
        132,
        `<circle cx="83" cy="58" r="36" fill="${PALE}" /><path d="M83 58V22a36 36 0 1 1-36 36Z" fill="${BLUE}" />${lines(35, 108, 96)}`,
      ) +
      sheet(
        444,
        78,
        166,
        132,
        `<rect x="51" y="20" width="28" height="28" rx="5" fill="${GREEN}" /><rect x="87" y="20" width="28" height="28" rx="5" fill="${LEAD}" />
          <rect x="51" y="56" width="28" height="28" rx="5" fill="${LEAD}" /><rect x="87" y="56" width="28" height="28" rx="5" fill="${GREEN}" />${lines(35, 108, 96)}`,
      ),
  },
  {
    name: 'slider-annotate',
    item: 'Pen',
    drawing:
      sheet(
        180,
        30,
        350,
        240,
        `<svg x="24" y="26" width="160" height="110">${landscape}</svg>${lines(206, 34, 118, 100, 112, 80)}${lines(24, 160, 300, 280, 296, 180)}`,
      ) +
      `<path d="M470 232q-70-10-92-64m-10 28 8-32 30 13" fill="none" stroke="${ORANGE}" stroke-width="9" stroke-linecap="round" stroke-linejoin="round" />
        <ellipse cx="326" cy="88" rx="34" ry="30" fill="none" stroke="${ORANGE}" stroke-width="8" />`,
  },
  {
    name: 'slider-capture',
    item: 'Screenshot',
    drawing:
      sheet(
        96,
        62,
        230,
        176,
        `<svg x="35" y="33" width="160" height="110">${landscape}</svg>
          <rect x="25" y="23" width="180" height="130" fill="none" stroke="${LEAD}" stroke-width="5" stroke-dasharray="14 9" />`,
      ) +
      arrow(346, 396, 150) +
      [416, 520]
        .map((x) =>
          phone(x, 68, `<svg x="7" y="62" width="116" height="80" viewBox="0 0 160 110">${landscape}</svg>`, 0.7),
        )
        .join(''),
  },
]
