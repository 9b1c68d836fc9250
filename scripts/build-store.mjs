import { lstatSync, mkdirSync, readdirSync, renameSync, rmSync, symlinkSync } from 'node:fs'
import { join, relative } from 'node:path'
import Database from 'better-sqlite3'
import { buildFolder, root } from './folders.mjs'

/** Every build has a folder of its own here, and `build` leads to the last one. */
const store = join(root, '.builds')

/** So many earlier ones stay, for the schools and wheels that were started from them. */
const KEPT = 5

/** Waits until no other process builds here, and gives what ends this one's turn. The system ends that of one that dies.
 * @returns {() => void} */
export function takeTurn() {
  mkdirSync(store, { recursive: true })
  const turn = new Database(join(store, 'turn'), { timeout: 600_000 })
  turn.exec('BEGIN EXCLUSIVE')
  return () => void turn.close()
}

/** An empty folder for the next build. Their numbers tell their order. */
export function openBuild() {
  const folder = join(store, String((findBuilds().at(-1) ?? 0) + 1))
  mkdirSync(folder)
  return folder
}

/** Puts a finished build in the place of the one before. What was started from that goes on with it.
 * @param {string} folder */
export function exchangeBuild(folder) {
  const link = join(store, 'next')
  rmSync(link, { force: true })
  symlinkSync(process.platform === 'win32' ? folder : relative(root, folder), link, 'junction')
  const known = lstatSync(buildFolder, { throwIfNoEntry: false })
  // Earlier versions have built right there.
  if (known && !known.isSymbolicLink()) renameSync(buildFolder, join(store, '0'))
  // Windows exchanges no folders, nor links to them.
  else if (known && process.platform === 'win32') rmSync(buildFolder)
  renameSync(link, buildFolder)
  for (const number of findBuilds().slice(0, -KEPT - 1)) {
    rmSync(join(store, String(number)), { recursive: true, force: true })
  }
}

const findBuilds = () =>
  readdirSync(store)
    .map(Number)
    .filter((number) => number >= 0)
    .sort((one, other) => one - other)
