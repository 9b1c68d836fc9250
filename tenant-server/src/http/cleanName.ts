import { cutTowers } from '#foundation/richText/cutTowers.ts'

/** Signs that turn round what follows them: a program could look like a picture by its name. */
const TURNING = /[\u202a-\u202e]/g

/** A name that reads as it is written, on its own line. */
export const cleanName = (name: string): string => cutTowers(name.replace(TURNING, ''))
