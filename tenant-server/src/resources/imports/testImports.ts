import { chmod, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { zipStream } from '#common/files/zipStream.ts'
import { plainPdf } from '../conversions/plainPdf.ts'

export function zipOf(files: Record<string, string | Buffer>): Promise<Buffer> {
  return buffer(zipStream(new Map(Object.entries(files).map(([name, content]) => [name, Buffer.from(content)]))))
}

export const numberedPdf = (count: number, size?: { width: number; height: number }): Buffer =>
  plainPdf(
    Array.from({ length: count }, (_, index) => [`Page ${index + 1}`, 'Water rises, cools and falls again.']),
    size,
  )

/** A presentation as far as its first bytes tell. */
export const standInSlides = (): Promise<Buffer> => zipOf({ 'slides.txt': 'twelve' })

/** Writes a program that runs this script, in which `values` are its arguments. */
export async function standInProgram(folder: string, name: string, script: string): Promise<string> {
  const program = join(folder, `${name}.cjs`)
  await writeFile(
    program,
    `#!${process.execPath}\nconst fs = require('node:fs')\nconst values = process.argv.slice(2)\n${script}`,
  )
  await chmod(program, 0o755)
  return program
}

/** Takes LibreOffice's place: it prints twelve wide pages, and like that one ends well without a result when it fails. */
export async function standInOffice(folder: string): Promise<string> {
  const printed = join(folder, 'printed.pdf')
  await writeFile(printed, numberedPdf(12, { width: 960, height: 540 }))
  return standInProgram(
    folder,
    'office',
    `if (values.some((one) => one.startsWith('--infilter=')) && !fs.readFileSync(values.at(-1)).includes('broken'))
      fs.copyFileSync(${JSON.stringify(printed)}, values.at(-1).replace(/\\w+$/, 'pdf'))`,
  )
}
