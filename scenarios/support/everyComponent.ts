/*
 * Builds the records for a card, along with the pictures, pages and sound that they refer to.
 * Files go into the school's store first, because the components need their addresses. Tiles and
 * shapes get their places from their index on two grids, so adding one moves those after it.
 * Pictures and sound are made in code from fixed sizes, so the card looks the same each time.
 */
import sharp from 'sharp'
import type { ComponentBlob, ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { ALL_SHAPE_TYPES } from '#lesson/stage/geometry/shapeTypes.ts'
import type { StorySchool } from './StorySchool.ts'

/** Marks our page and asks the school who is signed in, if it can. */
export const ATTACK = `try { top.reached = 'page' } catch {}
  fetch('/fundara/login/user', { method: 'POST', credentials: 'include' }).then((answer) => answer.text())
    .then((text) => top.postMessage('session ' + text, '*'), () => top.postMessage('no session', '*'))`

/**
 * The drawing is stretched to the wanted size whatever its proportions; only at 4:3, as with 400
 * by 300, does the sun stay round.
 */
export const drawPicture = (width: number, height: number): Promise<Buffer> =>
  sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 4 3" preserveAspectRatio="none">
      <path d="M0 0h4v3H0z" fill="#bfe3f5"/><circle cx="3" cy=".9" r=".5" fill="#f0a830"/><path d="M0 3l1.4-2L3 3z" fill="#1c8a83"/></svg>`),
  )
    .png()
    .toBuffer()

/** The components of a card of 800 by 600 that has one of each type, a missing picture, a broken record and three attacks. */
export async function everyComponent(school: StorySchool, learningActivityId: string): Promise<NewComponent[]> {
  // Puts a file into the school's store and gives the address under which a component can load it.
  const store = (bytes: Buffer | string, type: string) =>
    `/fundara/resource/downloadResourceFile?resourceId=${school.server.files.add(bytes, { type, name: 'a', isPublic: true }).id}`
  const picture = store(await drawPicture(400, 300), 'image/png')
  // One stored page serves both the uploaded and the simulation tile, so its script runs once for
  // each of them that loads it.
  const page = store(`<p>Uploaded page</p><script>${ATTACK}</script>`, 'text/html')
  const formula = '<span class="mathquill-embedded-latex">\\frac{1}{2}</span>'
  const words = `<p>Half of a whole is written ${formula}, and two halves make <strong>one whole</strong> again, however large it is.</p>`
  const ink = {
    fill: '#1b57f2',
    fine: 3,
    points: [
      {
        type: 'curve',
        points: [
          { x: 470, y: 560 },
          { x: 600, y: 585 },
        ],
      },
    ],
  }

  // Styles given here win over the box from the grid, because they are spread after it. The broken
  // shape's only point has no `y`, which the types forbid, hence the cast.
  const tiles: [id: string, type: string, blob: ComponentBlob, styles?: ComponentStyles][] = [
    ['picture', 'image', { url: picture }],
    ['missing', 'image', { url: '/fundara/resource/downloadResourceFile?resourceId=gone' }],
    ['broken', 'shape', { url: 'polyline' }, { points: [{ x: 1 }] as never }],
    ['video', 'video', { url: '/fundara/resource/downloadResourceFile?resourceId=gone', thumbnail: picture }],
    ['audio', 'audio', { url: store(silence(), 'audio/wav') }],
    ['document', 'document', { title: 'Worksheet' }],
    ['flash', 'flash', {}],
    ['link', 'webpage', { url: 'https://example.org', isLink: true, title: 'Example' }],
    ['embedded', 'embeddable', { content: `<p>Embedded</p><script>${ATTACK}</script>` }],
    ['uploaded', 'html', { url: page }],
    ['simulation', 'simulation', { url: page, thumbnail: picture }],
    [
      'spotlight',
      'revealer',
      { mode: 'spotlight', color: '#3f2d5a', spotlightX: 60, spotlightY: 42, spotlightRadius: 30 },
    ],
  ]
  // Thirteen shapes stand in a row, 59 px apart, and the rows are 70 px apart. The shape with
  // index 14 is thus in column 1 of row 1, at left 79 and top 470.
  const shapes = Object.values(ALL_SHAPE_TYPES).map((url, index) => {
    const [left, top] = [20 + (index % 13) * 59, 400 + Math.floor(index / 13) * 70]
    // A vertical line has no width and a horizontal one no height, so that the ends computed below
    // lie exactly above or beside each other.
    const [width, height] = [url === 'vline' ? 0 : 48, url === 'hline' ? 0 : 52]
    // Each shape gets a box, two line ends and a list of points, so no case is needed for which of
    // them its type reads.
    const styles = { left, top, width, height, x1: left, y1: top, x2: left + width, y2: top + height, points: POLYLINE }
    const look = { fill: '#f0a830', stroke: '#3f2d5a', strokeWidth: 2, strokeDashArray: url === 'circle' ? '5 5' : '0' }
    // The primitives' own size equals the shape's box of 48 by 52, so the recognised line runs
    // from its lower left corner to its upper right one.
    const blob = url === 'hwr' ? { url, primitives: RECOGNISED, primitiveWidth: 48, primitiveHeight: 52 } : { url }
    return { id: url, type: 'shape', blob, styles: { ...styles, ...look } }
  })
  return [
    { id: 'words', type: 'text', blob: { content: words }, styles: { left: 20, top: 20, width: 470, height: 50 } },
    {
      id: 'attack',
      type: 'text',
      blob: {
        content: `<p>Harmless<img src="" onerror="top.reached = 'text'"><script>top.reached = 'text'</script></p>`,
      },
      styles: { left: 20, top: 545, width: 200, height: 40, fill: '#f1edfb', stroke: '#6d5693', strokeWidth: 2 },
    },
    {
      id: 'bubble',
      type: 'shape',
      blob: { url: 'speech_bubble', content: '<p style="text-align: center;">Why?</p>' },
      styles: { left: 580, top: 30, width: 170, height: 110, fill: '#bfe3f5', transform: 'rotate(10deg) scaleX(-1)' },
    },
    ...tiles.map(([id, type, blob, styles], index) => {
      // Six tiles stand in a row. Index 7 gives left 148 and top 280; the twelfth tile ends at 780
      // by 365, inside the card and above the shapes, which begin at 400. A thirteenth would begin
      // a row at 380 and lie over them.
      const box = { left: 20 + (index % 6) * 128, top: 180 + Math.floor(index / 6) * 100, width: 120, height: 85 }
      return { id, type, blob, styles: { ...box, ...styles } }
    }),
    ...shapes,
    {
      id: 'game',
      type: 'learningActivity',
      blob: { learningActivityId },
      styles: { left: 640, top: 490, width: 140, height: 105 },
    },
    { id: 'ruler', type: 'tool', blob: { toolType: 'ruler' }, styles: { left: 230, top: 535, width: 250, height: 60 } },
    { id: 'group', type: 'group', blob: { components: ['arrow', 'checkmark'] } },
    { id: 'ink', type: 'scribble', blob: { __groups: [ink] } },
    { id: 'drawing', type: 'svg' },
  ]
}

/**
 * Stands below the function that uses it, which works because it is read only when that function
 * is called, after the module has been loaded.
 */
const POLYLINE = [
  { x: 0, y: 9 },
  { x: 3, y: 0 },
  { x: 6, y: 7 },
  { x: 9, y: 1 },
]
const RECOGNISED = [{ type: 'line', p1: { x: 0, y: 52 }, p2: { x: 48, y: 0 }, p2Decoration: 'arrow' }]

/** A second of it, as a sound file. */
export function silence(): Buffer {
  const head = Buffer.from(
    '52494646641f000057415645666d74201000000001000100401f0000401f00000100080064617461401f0000',
    'hex',
  )
  // 128 is the middle of an unsigned byte's range, so these samples are silent. A WAV head states
  // the length of its data, and this head is a constant, so the 8000 can't be changed alone.
  return Buffer.concat([head, Buffer.alloc(8000, 128)])
}
