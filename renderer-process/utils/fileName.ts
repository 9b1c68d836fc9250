import { application } from '#common/shell/application.ts'

/** What pages need of paths, in the writing of this system. */
function separator(): '/' | '\\' {
  return application().info.platform === 'win32' ? '\\' : '/'
}

export function fileNameOf(path: string): string {
  return path.slice(path.lastIndexOf(separator()) + 1)
}

export function folderOf(path: string): string {
  return path.slice(0, path.lastIndexOf(separator())) || separator()
}

/** What of the folder's path the others don't share, at least its name: a row has no room for all of it. */
export function ownPartOf(folder: string, others: string[]): string {
  const parts = folder.split(separator())
  const paths = others.map((other) => other.split(separator()))
  const firstOwn = parts.findIndex((part, index) => paths.some((path) => path[index] !== part))
  return parts.slice(firstOwn < 0 ? -1 : firstOwn).join(separator()) || folder
}

export function joinPath(folder: string, name: string): string {
  return folder.endsWith(separator()) ? folder + name : `${folder}${separator()}${name}`
}

/** The name without its ending; one that begins with its only dot stays whole. */
export function titleOfFile(path: string): string {
  const name = fileNameOf(path)
  const end = name.lastIndexOf('.')
  return end > 0 ? name.slice(0, end) : name
}
