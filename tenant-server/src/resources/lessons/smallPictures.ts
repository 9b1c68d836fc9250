import { thumbnailPath } from '#drive/services/fileAddresses.ts'
import { readAddress } from '#foundation/richText/addresses.ts'
import { beginningOf } from '#foundation/richText/beginningOf.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import { holdsRichText } from '#lesson/model/holdsRichText.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { findUser } from '../../auth/users.ts'
import { Refusal } from '../../http/refusal.ts'
import { throughSchool, writtenLike } from '../../richText/outsideMedia.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { addWebPicture } from '../files/webPictures.ts'
import { movePicturesOf } from './learnersPictures.ts'

/** From where pages read an address without a host. */
const PAGE = 'http://school/orvanta/'
const OF_APPLICATION = '/orvanta/images/'
const FILE = /^(?:\/fundara)?\/resource\/downloadResourceFile$/
/** What the school draws by itself, whatever is asked for. */
const DRAWN = ['/fundara/resource/downloadResourcePage', '/fundara/resource/get/thumbnail']

/**
 * A card as lists show it. A list draws at once what strangers have made, and any address may lead to a picture that keeps a page
 * from answering: so each becomes that of a small one which the school has drawn, or of one that comes with the application.
 */
export function withSmallPictures(reader: Reader, card: NewCard, authorId: string | null): NewCard {
  const author = { ...reader, user: (authorId && findUser(reader.db, authorId)) || null }
  const toSchool = (url: string) => {
    try {
      return addWebPicture(author, url)
    } catch (error) {
      // Whoever has sent or used up too much today: the list comes all the same.
      if (error instanceof Refusal) return ''
      throw error
    }
  }
  const components = card.components?.map(withBeginning)
  return movePicturesOf({ ...card, components }, (address) => toSmall(address, toSchool))
}

/** Pages draw no more of a text in small, and one may have twenty million letters. */
function withBeginning(component: NewComponent): NewComponent {
  const content = component.blob?.content
  if (typeof content !== 'string' || !holdsRichText(component)) return component
  return { ...component, blob: { ...component.blob, content: beginningOf(content) } }
}

function toSmall(address: string, toSchool: (url: string) => string): string {
  const named = URL.parse(readAddress(address), PAGE)
  // What stands in the address itself is judged by the page.
  if (!address || named?.protocol === 'data:') return address
  const { host, pathname, search, searchParams } =
    URL.parse(readAddress(throughSchool(address, toSchool)), PAGE) ?? new URL('about:blank')
  if (host !== 'school') return ''
  if (FILE.test(pathname)) return writtenLike(address, thumbnailPath(searchParams.get('resourceId') ?? ''))
  if (DRAWN.includes(pathname)) return writtenLike(address, pathname + search)
  return pathname.startsWith(OF_APPLICATION) ? writtenLike(address, pathname.slice('/orvanta/'.length)) : ''
}
