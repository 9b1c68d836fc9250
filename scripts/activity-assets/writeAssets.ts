/*
 * Writes the activities' pictures, icons and sounds into the project, one file after another as
 * the module runs. Most loops walk a catalogue for the file names and take the content from the
 * drawing and sound modules by key. SVG text goes out as it is or passes through sharp to become
 * WebP or PNG, and `write` puts the result on the disk.
 */
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import sharp from 'sharp'
import { ACTIVITY_LIBRARY } from '#activities/assets/ACTIVITY_LIBRARY.ts'
import { IMAGE_ASSETS } from '#activities/assets/IMAGE_ASSETS.ts'
import { SOUNDS } from '#activities/assets/SOUNDS.ts'
import { THEME_COMPONENTS } from '#activities/assets/THEME_COMPONENTS.ts'
import { root } from '../folders.mjs'
import { SHARED_PARTS, TYPE_ICONS, themeParts } from './parts.ts'
import { PLANT } from './plant.ts'
import { LIBRARY_DRAWINGS, THEME_SCENES } from './scenes.ts'
import { SOUND_FILES } from './sounds.ts'
import { portrait, svgFile } from './svg.ts'

const PUBLIC = 'plugins/orvanta/public'
const ASSETS = `${PUBLIC}/images/activities`

/** The figures that the demo school's activities show. */
const DEMO_PICTURES = [
  ...['cat', 'dog', 'horse', 'rabbit', 'cow', 'bird', 'fish', 'butterfly'],
  ...['dolphin', 'bat', 'owl', 'penguin', 'turtle', 'snake', 'crocodile'],
  ...['red-apple', 'banana', 'grapes', 'strawberry', 'pineapple', 'cherries', 'lemon', 'watermelon'],
  ...['balloon', 'small-airplane', 'satellite', 'astronaut', 'full-moon'],
]
const DEMO_FOLDER = 'tenant-server/src/resources/learningActivities/pictures'

// The scenes are whole SVG documents and go out unwrapped, whereas the other parts are bare
// elements that `svgFile` must give a size first.
for (const { value: theme, filename } of ACTIVITY_LIBRARY.DEFAULT_THEME_THUMBNAILS) {
  const parts = themeParts(theme)
  for (const { KEY, FILE_DATA } of Object.values(THEME_COMPONENTS)) {
    const { image, width, height } = FILE_DATA
    await write(
      `${ASSETS}/themes/${theme}/${image}`,
      KEY === 'BACKGROUND' ? THEME_SCENES[theme] : svgFile(width, height, parts[KEY]),
    )
  }
  // Lesson cards show these at their full size.
  await write(`${PUBLIC}/${filename}`, await shrink(THEME_SCENES[theme], 1280))
}
for (const { KEY, FILE_DATA } of Object.values(IMAGE_ASSETS)) {
  await write(`${ASSETS}/assets/${FILE_DATA.image}`, svgFile(FILE_DATA.width, FILE_DATA.height, SHARED_PARTS[KEY]))
}
// Each picture comes twice: the drawing itself, and a WebP thumbnail 480 pixels wide.
for (const { scene, filename, thumbnail } of ACTIVITY_LIBRARY.IMAGES) {
  await write(`${PUBLIC}/${ACTIVITY_LIBRARY.PATH}${filename}`, LIBRARY_DRAWINGS[scene])
  await write(`${PUBLIC}/${ACTIVITY_LIBRARY.PATH}${thumbnail}`, await shrink(LIBRARY_DRAWINGS[scene], 480))
}
for (const [name, drawing] of Object.entries(TYPE_ICONS)) {
  await write(
    `${ASSETS}/icons/${name}.png`,
    await sharp(Buffer.from(svgFile(128, 128, drawing)))
      .png()
      .toBuffer(),
  )
}
for (const { KEY, FILE_DATA } of Object.values(SOUNDS.AUDIO))
  await write(`${ASSETS}/sounds/${FILE_DATA.name}.wav`, SOUND_FILES[KEY])
// A name that the icon set lacks makes `figure` throw, which ends the run with the earlier files
// already written.
for (const name of DEMO_PICTURES) await write(`${DEMO_FOLDER}/${name}.svg`, portrait(name, 400))
await write(`${DEMO_FOLDER}/plant.svg`, PLANT)

/**
 * With the width alone given, sharp keeps the proportions: a drawing of 1600 by 900 shrunk to 480
 * becomes 270 high.
 */
function shrink(drawing: string, width: number): Promise<Buffer> {
  return sharp(Buffer.from(drawing)).resize(width).webp({ quality: 85 }).toBuffer()
}

/**
 * `place` is relative to the project's root. Folders that don't exist yet are made, and an
 * existing file is overwritten.
 */
async function write(place: string, content: string | Buffer): Promise<void> {
  const path = join(root, place)
  await mkdir(dirname(path), { recursive: true })
  await writeFile(path, content)
}
