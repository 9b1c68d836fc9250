import { copyFile, mkdir, readFile, stat, statfs, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { aborted } from 'node:util'
import { withinLimits } from '#common/files/withinLimits.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { CONVERSION_KEYS } from '../../../contract/imports.ts'
import { refusal } from '../../http/refusal.ts'
import { readerLanguage } from '../../store/readerLanguage.ts'
import { inWorker } from '../../work/inWorker.ts'
import { OFFICE_FORMATS, type OfficeFormat } from './formats.ts'
import { inTurnWithFolder, runProgram } from './programs.ts'

/** LibreOffice's ways to other machines, by their numbers in its settings. For what fills a shape it heeds only these. */
const WAYS_OUT = ['3', '4', '4a', '6', '12', '12a', '12b', '43'].map((way) => [
  `ucb.Configuration/ContentProviders/Local/SecondaryKeys/Office/ProviderData/Provider${way}`,
  'URLTemplate',
  `none${way}`,
])

/** A document must neither run its macros nor fetch what it links to: that could be any file of this machine. */
const SAFETY = [
  ['Office.Common/Security/Scripting', 'DisableMacrosExecution', 'true'],
  ['Office.Common/Security/Scripting', 'MacroSecurityLevel', '3'],
  ['Office.Common/Security/Scripting', 'BlockUntrustedRefererLinks', 'true'],
  // Each of the two has its own number for "never".
  ['Office.Writer/Content/Update', 'Link', '0'],
  ['Office.Calc/Content/Update', 'Link', '1'],
  ...WAYS_OUT,
]

/** Whatever file an SVG names, LibreOffice draws it. The older formats know no SVG: there, only somebody up to no good has one. */
const NO_SVG = ['TypeDetection.GraphicFilter/Filters/svg_Import', 'FormatName', 'none']

/** Its settings. Tables write dates and numbers as the page's language does: most leave that to whoever opens them. */
function profileFor(format: OfficeFormat, language = 'en-US'): string {
  const safety = PACKED.includes(format) ? SAFETY : [...SAFETY, NO_SVG]
  const items = [...safety, ['Setup/L10N', 'ooSetupSystemLocale', language]].map(
    ([path, name, value]) =>
      `<item oor:path="/org.openoffice.${path}"><prop oor:name="${name}" oor:op="fuse"><value>${value}</value></prop></item>`,
  )
  return `<?xml version="1.0" encoding="UTF-8"?>
<oor:items xmlns:oor="http://openoffice.org/2001/registry">${items.join('')}</oor:items>`
}

/** In seconds and kilobytes. A short file may unpack to more than the school's computer holds; a long book takes a third. */
const LIMITS = { work: 600, memory: 3_000_000 }

const LARGEST_RESULT = 300 * 1024 * 1024

/** Its codes for having read a file to its end, or as far as it could. With any other it was interrupted. */
const READ = [0, 1]
const LEAST_SPACE = 20 * 1024 * 1024

/** Few programs save these as UTF-8. */
const PLAIN: OfficeFormat[] = ['txt', 'csv']
/** Their copies are rid of all links. */
const PACKED: OfficeFormat[] = ['docx', 'pptx', 'xlsx']

/** LibreOffice prints a table's name above each page, and all files of the same content share their pages. */
const NAMELESS = ' '

/** Has LibreOffice print a file as a PDF. Nothing when the file can't be read; an interrupted run is refused instead. */
export function officeToPdf(program: string, path: string, format: OfficeFormat, signal?: AbortSignal) {
  const language = readerLanguage.getStore()
  return inTurnWithFolder(async (folder, ...stop) => {
    const [source, result, profile] = [
      join(folder, `${NAMELESS}.${format}`),
      join(folder, `${NAMELESS}.pdf`),
      join(folder, 'profile'),
    ]
    const copy = async () => {
      if (PLAIN.includes(format)) return inWorker('copyPlainText', path, source, language)
      if (PACKED.includes(format)) await inWorker('copyWithoutLinks', path, source)
      else await (format === 'rtf' ? inWorker('copyRtf', path, source) : copyFile(path, source))
    }
    // It may wait behind its sender's endless documents, and whoever comes next for this turn would wait as long.
    const stopped = stop.map((signal) => aborted(signal, signal).then(() => Promise.reject(signal.reason)))
    const delimiter = await Promise.race([copy().catch(refuseEndless), ...stopped])
    await mkdir(join(profile, 'user'), { recursive: true })
    await writeFile(join(profile, 'user', 'registrymodifications.xcu'), profileFor(format, language))
    const [limited = '', ...values] = withinLimits(
      [
        ...[program, `-env:UserInstallation=${pathToFileURL(profile)}`, '--headless', '--norestore'],
        // Left to itself, it prints any bytes as text.
        `--infilter=${stringFormat(OFFICE_FORMATS[format].filter, delimiter?.charCodeAt(0))}`,
        ...['--convert-to', 'pdf', '--outdir', folder, source],
      ],
      LIMITS,
    )
    const code = await runProgram(limited, values, folder, ...stop, ...(signal ? [signal] : []))
    // It also ends well when it has failed: only the result tells.
    const { size } = await stat(result).catch(() => ({ size: 0 }))
    const { bavail, bsize } = await statfs(folder)
    if (!READ.includes(code ?? -1) || (size === 0 && bavail * bsize < LEAST_SPACE)) {
      throw refusal(409, CONVERSION_KEYS.interrupted)
    }
    if (size === 0 || size > LARGEST_RESULT) return undefined
    return { bytes: await readFile(result), type: 'application/pdf' }
  })
}

/** For what took too long. The file isn't noted as unreadable: on a busy day, a long document may take longer than on others. */
export function refuseEndless(error: Error): never {
  throw error.name === 'AbortError' ? refusal(400, CONVERSION_KEYS.unreadable) : error
}
