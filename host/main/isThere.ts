import { access } from 'node:fs/promises'
import { parse } from 'node:path'
import { Turns } from '../Turns.ts'

/** In milliseconds. A network drive that is away may take minutes to say so. */
const patience = 2000
const questions = new Turns()

export function isThere(path: string): Promise<boolean> {
  if (!path) return Promise.resolve(false)
  return access(path).then(
    () => true,
    () => false,
  )
}

/**
 * The same for something that somebody waits for: what doesn't answer soon counts as gone. A drive gets one question at a
 * time, as a few that it leaves open would hold up all other work with files.
 */
export async function isAtHand(path: string): Promise<boolean> {
  return (await askInTime(path, patience)) === true
}

/** Whether the path's drive says in time that it is there or not. */
export async function answers(path: string, patience: number): Promise<boolean> {
  return (await askInTime(path, patience)) !== undefined
}

function askInTime(path: string, patience: number): Promise<boolean | undefined> {
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, patience, undefined).unref())
  return Promise.race([questions.take(() => isThere(path), driveOf(path)), late])
}

/** Where all drives hang in one tree, those of users lie three folders deep, as "/media/maya/STICK". */
function driveOf(path: string): string {
  const { root } = parse(path)
  return root === '/' ? path.split('/', 4).join('/') : root
}
