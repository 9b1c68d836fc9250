import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { reasonText } from './reasonText.ts'

export const extensionOf = (name: string): string => /\.[^.]+$/.exec(name)?.[0].toLowerCase() ?? ''

/** For files that browsers don't show: what programs can save them as instead. */
const SAVED_AS: Record<string, string> = {
  '.jpg': 'heic heif tif tiff psd',
  '.pdf': 'odt odp ods pages key numbers epub pub xps',
  '.mp4': 'wmv mkv mpg mpeg 3gp',
  '.mp3': 'wma aac flac aif aiff amr',
}

/** Why a file of another kind isn't taken, and the way out where there is one. */
export function whyNotTaken(name: string, types: readonly string[]): string {
  const ending = extensionOf(name).slice(1)
  const better = Object.keys(SAVED_AS).find(
    (type) => types.includes(type) && SAVED_AS[type]!.split(' ').includes(ending),
  )
  const reason = reasonText({ key: MESSAGE_KEYS.fileOfWrongType })
  return better ? `${reason} ${stringFormat(lang.drive.uploader.saveAs, better.slice(1).toUpperCase())}` : reason
}
