export const downloadPath = (id?: string): string =>
  `/fundara/resource/downloadResourceFile?resourceId=${encodeURIComponent(String(id))}`
/** How the ids of pictures begin that learners have found on the web. They may be long in coming to the school. */
export const WEB_PICTURE = 'web-'
export const thumbnailPath = (id?: string): string => `${downloadPath(id)}&resourceFileType=THUMBNAIL`
/** With "&pageNumber=" and a number from 1, the picture of a page. */
export const pagesPath = (id?: string): string => `/fundara/resource/downloadResourcePage?resourceId=${id}`
/** The picture that stands for an outside page. */
export const snapshotPath = (url: string): string => `/fundara/resource/get/thumbnail?url=${encodeURIComponent(url)}`

/** The address of a picture that ships with the application, for items without one of their own. */
export function fallbackPicture(
  name: 'ResourcePack.png' | 'SmartNotebook.png' | 'LearningPack.png' | 'Unknown.png',
): string {
  return `${location.pathname.replace(/\/$/, '')}/images/marketplace/${name}`
}

/** In a lesson's file the pictures of a document's pages lie in a folder beside it, or only the first. Pages count from 1. */
export const localPageAddress = (document: string, page: number): string => besideDocument(document, `_${page}.png`)

/** From which the shell draws the others: the document itself, or what the school has made of it. */
export const localPdfAddress = (document: string): string =>
  /\.pdf$/i.test(document) ? document : besideDocument(document, '.pdf')

const besideDocument = (document: string, ending: string): string =>
  document.replace(/([^/]+)\.\w+(\?.*)?$/, `$1/$1${ending}`)
