import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './folders.mjs'

/** The files of all stories, with what they say. */
export const stories = readdirSync(join(root, 'scenarios'), { recursive: true, encoding: 'utf8' })
  .filter((name) => name.endsWith('.scenario.ts'))
  .map((name) => ({ path: `scenarios/${name}`, text: readFileSync(join(root, 'scenarios', name), 'utf8') }))

/** Whether a story needs a process of its own: the desktop's account and display, stand-ins for modules, and what a file
 * overrides last as long as their process.
 * @param {{ text: string }} story */
export const marksItsProcess = ({ text }) =>
  /(shell|host|capture|whiteboard)Harness|support\/display|\bvi\.|\.override\(/.test(text)
