import { application } from './application.ts'
import { fileAddress } from './fileAddress.ts'

/** The address of one of the shell's own pages, a folder of `renderer-process/windows`. */
export function shellPageUrl(name: string): string {
  return fileAddress(`${application().info.paths.app}/renderer-process/windows/${name}/${name}.html`)
}
