/*
 * Composes one plant of 800 by 700 units as a complete SVG file when the module loads. Order
 * matters: soil lies under the roots, stems under leaves and flowers, and the yellow centre over
 * the petals.
 */
import { box, dot, line, oval, shape, svgFile, times } from './svg.ts'

const [STEM, LEAF, VEIN, ROOT] = ['#3f9142', '#5cb85c', '#2f7a36', '#f3e2c0']

/**
 * The drawing turns about its own origin, which is then moved to x, y. The petals use this, turned
 * in steps of 45 degrees around 400, 115.
 */
const turned = (x: number, y: number, angle: number, drawing: string) =>
  `<g transform="translate(${x} ${y}) rotate(${angle})">${drawing}</g>`

/**
 * At angle 0 the stalk starts at x, y and points right, so 195 makes a leaf point left and
 * slightly upwards.
 */
const leaf = (x: number, y: number, angle: number) =>
  turned(
    x,
    y,
    angle,
    shape('M20 0C60 -55 140 -45 190 0C140 45 60 55 20 0Z', LEAF) +
      line('M0 0H170M60 0l30-22M60 0l30 22M105 0l26-17M105 0l26 17', VEIN, 4),
  )

const ROOTS = [
  'M400 510C402 570 396 630 404 685',
  'M400 530C360 560 320 570 270 620M335 570l-12 62',
  'M400 540C450 560 490 590 540 610M470 575l14 66',
  'M399 600L356 660M401 620l40 52',
]

/** A flowering plant from its roots up, for the demo's labelled diagram. */
export const PLANT = svgFile(
  800,
  700,
  box(0, 0, 800, 700, '#e3f4fd') +
    shape('M0 510Q200 490 400 508T800 502V700H0Z', '#8a5d3b') +
    times(14, (i) => oval(30 + i * 57, 545 + ((i * 47) % 135), 9, 5, '#6f482c')) +
    line(ROOTS.join(''), ROOT, 8) +
    line('M400 512C394 400 408 290 400 130', STEM, 16) +
    line('M402 290C450 250 520 240 560 180M399 270C340 220 270 210 240 250', STEM, 10) +
    leaf(398, 410, 195) +
    leaf(402, 380, -12) +
    turned(568, 165, 28, oval(0, -14, 22, 36, '#f48fb1') + shape('M-24 -10Q0 10 24 -10Q22 26 0 26T-24 -10Z', LEAF)) +
    dot(232, 288, 42, '#e5484d') +
    oval(216, 276, 8, 13, '#fff', 0.45) +
    shape('M238 240l24 14l-21 3l-6 15l-10-14l-20-2Z', VEIN) +
    times(8, (i) => turned(400, 115, i * 45, oval(0, -56, 25, 40, '#f06ba0'))) +
    dot(400, 115, 32, '#ffd23f'),
  'xMidYMid',
)
