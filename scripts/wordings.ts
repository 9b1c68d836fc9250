/*
 * Command line for translators: lists missing texts in numbered batches, takes translations back
 * by those numbers, checks and tidies. The English texts and the notes are read at the start for
 * whichever command runs, each language's wording when it is needed. The numbers last from one run
 * to the next in a cache file, so merge needs an earlier run of missing.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, dirname, join, resolve } from 'node:path'
import { TRANSLATED_LOCALES, type TranslatedLocale } from '../plugins/orvanta/strings/locales.ts'
import type { TextTree, Wording } from '../plugins/orvanta/strings/translate.ts'
import { Batches } from '../plugins/orvanta/strings/translating/Batches.ts'
import { findFaults } from '../plugins/orvanta/strings/translating/findFaults.ts'
import { type English, type Notes, textsOf, tidyWording } from '../plugins/orvanta/strings/translating/listEntries.ts'
import { root } from './folders.mjs'

const USAGE = `npm run -s wordings -- COMMAND CODES   (CODES: de, or de,ar, or all)

  missing CODES      prints what is not translated yet, numbered, in batches
  merge CODES FILE   takes "batch FIRST-LAST", then lines of "NUMBER translation" or "key.path = translation";
                     for several languages, a line "[CODE]" stands before each one's lines
  check CODES        says what is missing or wrong
  tidy CODES         drops the translations whose English is gone`

const strings = join(root, 'plugins/orvanta/strings')
const numbering = join(root, 'node_modules/.cache/wordings.json')

/**
 * Three arguments go before the command: node, the TypeScript runner and this script.
 */
const [command = '', codes = '', file = ''] = process.argv.slice(3)
/**
 * Unknown codes drop out silently; if none is left, the usage is printed.
 */
const locales = TRANSLATED_LOCALES.filter((locale) => codes === 'all' || codes.split(',').includes(locale))
const english = readEnglish()
const notes = readJson<Notes>(join(strings, 'glossary/notes.json'))
const batches = new Batches(english, notes, existsSync(numbering) ? readJson<string[]>(numbering) : [])

const run = { missing, merge, check, tidy }[command]
if (run && locales.length) run()
else fail(USAGE)

function missing() {
  mkdirSync(dirname(numbering), { recursive: true })
  writeFileSync(numbering, JSON.stringify(batches.ids))
  const entries = locales.flatMap((locale) => [...batches.findMissing(locale, readWording(locale))])
  console.log(batches.print(new Map(entries)) || 'Nothing is missing.')
}

function merge() {
  if (!existsSync(numbering)) return fail('The numbers are those of "missing": run it first.')
  // Splitting by a captured code leaves code and text in turn: after [de] and [ar] the parts are
  // de, its lines, ar, its lines. So a text belongs to the code just before it, and what stands
  // before the first code goes along with each language's own.
  const [shared = '', ...parts] = readFileSync(resolve(process.env.INIT_CWD ?? '', file), 'utf8').split(/^\[(\S+)\]$/m)
  for (const locale of locales) {
    const own = parts.filter((_, index) => parts[index - 1] === locale)
    // A single language needs no heading over its lines; among several, one without a section is
    // left as it is.
    if (locales.length > 1 && !own.length) continue
    const { wording, refusals } = batches.merge(locale, readWording(locale), [shared, ...own].join('\n'))
    // One refusal keeps the whole language unwritten, while the loop goes on to the next.
    if (refusals.length) fail([`${locale}: nothing was taken.`, ...refusals].join('\n  '))
    else {
      writeWording(locale, wording)
      report(locale)
    }
  }
}

function check() {
  // Maps first, so that every language is reported even after one has failed.
  if (locales.map(report).includes(false)) process.exitCode = 1
}

function tidy() {
  for (const locale of locales) writeWording(locale, tidyWording(readWording(locale), english, locale))
}

/** Tells how a language stands, and whether it is done. */
function report(locale: TranslatedLocale): boolean {
  const wording = readWording(locale)
  const { size } = batches.findMissing(locale, wording)
  const faults = findFaults(locale, wording, english)
  console.log([`${locale}: ${size} missing, ${faults.length} to mend`, ...faults].join('\n  '))
  return size === 0 && faults.length === 0
}

function readEnglish(): English {
  const folder = join(strings, 'en-US')
  const areas = readdirSync(folder).map((name) => [basename(name, '.json'), readJson(join(folder, name))])
  // Each area is named after its file; where nls/strings.json has the same name at the top, it
  // wins.
  return new Map(textsOf({ ...Object.fromEntries(areas), ...readJson<TextTree>(join(root, 'nls/strings.json')) }))
}

function readWording(locale: TranslatedLocale): Wording {
  return readJson(join(strings, `wording/${locale}.json`))
}

function writeWording(locale: TranslatedLocale, wording: Wording) {
  writeFileSync(join(strings, `wording/${locale}.json`), `${JSON.stringify(wording, null, 2)}\n`)
}

function readJson<Value>(path: string): Value {
  return JSON.parse(readFileSync(path, 'utf8'))
}

function fail(message: string) {
  console.error(message)
  process.exitCode = 1
}
