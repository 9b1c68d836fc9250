import { readFileSync } from 'node:fs'
import { z } from 'zod'

/** What an operator's JSON file sets up. A mistake in it is told by the file's name, and never with its text: that may be secret. */
export function readSettingsFile<Schema extends z.ZodType>(file: string, schema: Schema): z.output<Schema> {
  const { data, error } = schema.safeParse(parse(file, readText(file)))
  if (error) throw new Error(`${file}: ${z.prettifyError(error)}`)
  return data as z.output<Schema>
}

/** Without the byte order mark that some editors begin a file with. */
export function readText(file: string): string {
  return new TextDecoder().decode(readFileSync(file))
}

function parse(file: string, text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Error(`${file}: This is no valid JSON. Look for a missing comma or quotation mark.`)
  }
}
