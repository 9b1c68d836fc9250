import { isSimpleSvgData } from './isSimpleSvg.ts'
import { isShowableData } from './pictureData.ts'

/** What the school shows in pages. Its other routes may do something, so no text gets a browser to ask them by itself. */
const SHOWN = /^\/fundara\/(?:(?:resource|widget|feed\/avatar)\/|(?:file|drive\/outsideFile)$)/

/**
 * The address that a stored value names, as a browser reads it. Some values are written as in a style. Whoever loads what others
 * have named judges this and loads this: a value that is read in two ways gets past its judge.
 */
export function readAddress(value: string): string {
  const [, named = value] = /^\s*url\((.*)\)\s*$/is.exec(value) ?? []
  const unquoted = named.trim().replace(/^(["'])(.*)\1$/s, '$2')
  return unquoted.replace(/[\t\r\n]/g, '').trim()
}

/** Links lead to web pages and mail addresses, nowhere else. */
export function isLinkAddress(address: string): boolean {
  return /^(?:https?:\/\/|mailto:)\S/i.test(address.trim())
}

/** Pictures and sounds come from the school, the web, an offline lesson's folder or the text itself. */
export function isMediaAddress(address: string): boolean {
  const bare = bareAddress(address)
  return bare !== '' && !/^(?:javascript|vbscript):/i.test(bare) && mayLoadByItself(bare)
}

/** Whether a page may load or show what others have named, without anybody having pressed a link. */
export function mayLoadByItself(address: string): boolean {
  // Browsers also draw the picture in what is called a sound, or nothing at all.
  if (isData(address)) return isShowableData(bareAddress(address))
  return !namesFileServer(address) && !namesAction(address)
}

/** Whether a page may load the picture of a question, which can be a drawing that its address holds. */
export function mayShowPicture(address: string): boolean {
  return isData(address) ? isShowableData(bareAddress(address)) || isSimpleSvgData(address) : !namesFileServer(address)
}

/** The same for a player of sounds and films, which draws no picture. */
export const mayPlayByItself = (address: string): boolean => isData(address) || mayLoadByItself(address)

/**
 * Whether a page that comes from a file would ask another computer's file server at this address. Some systems log in
 * there by themselves, and so hand over what a password can be found from.
 */
export function namesFileServer(address: string): boolean {
  return /^(?:\/\/|file:\/\/(?!\/[^/]))/i.test(bareAddress(address))
}

/** Whether the address is a school's own and could do more than show something. */
function namesAction(address: string): boolean {
  const bare = bareAddress(address)
  if (!/fundara/i.test(bare) || /^(?:data|blob|file):/i.test(bare) || !URL.canParse(bare, 'http://school')) return false
  const path = new URL(bare, 'http://school').pathname.replace(/\/{2,}/g, '/')
  return path.startsWith('/fundara/') && !SHOWN.test(path)
}

const isData = (address: string) => /^data:/i.test(bareAddress(address))

/** Browsers pass over blanks and control characters, and take either slash. */
const bareAddress = (address: string) => address.replace(/[\s\p{Cc}]/gu, '').replaceAll('\\', '/')
