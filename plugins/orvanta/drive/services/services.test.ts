// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import type { RawResource } from './DriveResource.ts'
import { ResourceConstants } from './ResourceConstants.ts'
import { ResourceListService } from './ResourceListService.ts'
import { ResourceProviderService as service } from './ResourceProviderService.ts'
import { toWebAddress } from './toWebAddress.ts'

const FILE = '/fundara/resource/downloadResourceFile?resourceId='

/** Answers every request with the data, and keeps what was asked. */
function serve(data: unknown) {
  // The list is handed out empty and fills as requests come in, so read it only after the call
  // under test has been awaited.
  const asked: { path: string; body: Record<string, unknown> }[] = []
  // A later call replaces this stub together with its list, so a test can answer its setup and its
  // real requests differently.
  vi.stubGlobal('fetch', async (path: string, { body }: { body: string }) => {
    asked.push({ path, body: JSON.parse(body) })
    // A response's body can be read only once, so each request gets a new one.
    return Response.json({ data })
  })
  return asked
}

afterEach(() => vi.unstubAllGlobals())

test.each<[string, RawResource, object]>([
  ['a type from the media type', { id: 'e', mimeType: 'image/png' }, { objectType: 'PNG', componentType: 'IMAGE' }],
  ['a folder by its category id', { id: 'x', categoryObjectId: 'c', objectType: 'category' }, { id: 'c', url: '' }],
  [
    'an outside page by its address',
    { url: 'https://a.org', external: true },
    { id: 'https://a.org', formattedURL: 'https://a.org' },
  ],
  [
    'a picture',
    { id: 'e', objectId: 'f', objectType: 'JPG', thumbnailPath: 'yes' },
    { url: `${FILE}f`, thumbnailURL: `${FILE}f&resourceFileType=THUMBNAIL` },
  ],
  [
    'a document with pages',
    { objectId: 'f', objectType: 'PDF', thumbnailPath: 'yes', converted: true, convertedPages: 3 },
    { thumbnailURL: expect.stringMatching(/Page\?resourceId=f&thumbnail=true$/), ignoreThumbInDrive: true },
  ],
  ['a document without a thumbnail', { objectId: 'f', objectType: 'PDF' }, { thumbnailURL: `${FILE}f` }],
  ['an assessment in plain words', { objectType: 'ASSESSMENT', description: '<b>Hard</b>' }, { description: 'Hard' }],
])('%s', (_, raw, resource) => {
  expect(service.sanitizeResource(raw, undefined, SOURCE_TYPES.USER_DRIVE)).toMatchObject(resource)
})

test('a widget on a card points at its page', () => {
  // The card's id is the object id 42, not the entry's id e.
  const widget = service.sanitizeResource({ id: 'e', objectId: '42', objectType: 'PNG', resourceType: 'widget' })
  expect(service.convertDriveResourceForCard(widget)).toMatchObject({
    type: 'widget',
    id: '42',
    url: '/fundara/resource/42/index.html',
  })
})

describe('browsing', () => {
  const filter = { objectTypes: ['COLOR', 'BACKGROUND'] }
  const names = async (...args: Parameters<typeof service.browse>) =>
    (await service.browse(...args)).data.map(({ name }) => name)

  test('puts wallpapers and colours before the first page of the root alone', async () => {
    // The menu names the root, and is loaded under a stub of its own so that its request stays out
    // of the list checked below.
    serve([{ orvantaDrives: [{ id: 'root', sourceType: 'user_drive' }] }])
    await service.getDriveMenu()
    const asked = serve([{ id: 'a', name: 'Own' }])
    // BACKGROUND comes first although the filter names COLOR first.
    expect(await names('root', '', 'user_drive', filter, null, { pageNumber: 1 })).toEqual([
      'BACKGROUND',
      'COLOR',
      'Own',
    ])
    expect(await names('root', '', 'user_drive', filter, null, { pageNumber: 2 })).toEqual(['Own'])
    // A search in another folder puts further matches after the served entry; the word may sit
    // anywhere in a name, as in "underwater".
    expect(await names('other', '', 'user_drive', filter, null, null, 'water')).toEqual([
      'Own',
      'drop water',
      'underwater',
      'water leaf',
    ])
    expect(await names('COLOR', '', '', filter, null, null, 'pink')).toEqual(['pink', 'pink'])
    // Four calls make three requests, since browsing COLOR asks nothing. Pages count from 1 for
    // the caller and from 0 in the request: 1 becomes 0, 2 becomes 1, and no paging gives 0.
    expect(asked.map(({ body }) => body.pageNumber)).toEqual([0, 1, 0])
  })

  test('asks the web by keywords and a cloud drive by the hundred', async () => {
    const asked = serve([])
    await service.browse('', '', SOURCE_TYPES.WEB_IMAGE, filter, null, null, 'owl')
    await service.browse('!dropbox@/Maths', '', SOURCE_TYPES.DROP_BOX, null, null, { pageSize: 5 })
    // Arrays must match in length too, so this also proves that exactly two requests went out. The
    // page size of 5 is replaced by 100.
    expect(asked).toMatchObject([
      { path: '/fundara/content/search', body: { keywords: 'owl', contentType: 'image' } },
      { path: '/fundara/drive/list', body: { pageSize: 100 } },
    ])
    expect(asked[0]!.body).not.toHaveProperty('filter')
  })
})

test('an attached picture gets its address, and nothing else does', () => {
  const items = [
    { objectType: 'PNG', objectId: '42' },
    { objectType: 'LESSON', objectId: '7' },
    { url: 'https://a.org' },
  ]
  expect(ResourceListService.sanitizeResource(items).map(({ url }) => url)).toEqual([
    `${FILE}42`,
    undefined,
    'https://a.org',
  ])
})

test('files are known by their name or media type', () => {
  const { fileToObjectType, toUploadableRegex, COMPONENT_TYPES } = ResourceConstants
  // Case is ignored but JPEG stays JPEG, whereas jfif becomes JPG. A name without a dot has no
  // known type, even "pdf".
  const names = ['a.JPEG', 'a.jfif', 'b.flp', 'c.exe', 'pdf']
  expect(names.map(fileToObjectType)).toEqual(['JPEG', 'JPG', 'FLIPCHART', 'UNKNOWN', 'UNKNOWN'])
  const pattern = toUploadableRegex(COMPONENT_TYPES.IMAGE)
  // One pattern serves both media types and names, and in a name the last ending counts, so
  // a.png.exe is refused.
  expect(['image/svg+xml', 'Photo.JPG', 'a.png.exe', 'audio/wav'].map((text) => pattern.test(text))).toEqual([
    true,
    true,
    false,
    false,
  ])
})

test.each([
  ['example.org/http-guide', 'http://example.org/http-guide'],
  [' //example.org ', 'https://example.org'],
  ['example.org:8080/a', 'http://example.org:8080/a'],
  ['HTTPS://intranet', 'HTTPS://intranet'],
  ['javascript:alert(1)', undefined],
  ['ftp://example.org', undefined],
  ['any text', undefined],
  ['word', undefined],
  ['', undefined],
])('the link "%s" is %s', (typed, address) => expect(toWebAddress(typed)).toBe(address))
