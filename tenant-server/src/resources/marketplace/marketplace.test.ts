import { expect, test } from 'vitest'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { startTestServer } from '../../testServer.ts'
import { actorFor } from '../drive/testDrive.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { marketOf } from './testMarket.ts'

interface Item {
  id: string
  productId: string
  name: string
  reviewsAverage: number
  thumbnailResourceId: string
}

test('visitors search the marketplace', async () => {
  const { visitor } = await startTestServer()
  const ask = visitor()
  const find = async (body: object) => {
    const { data, totalElements } = await ask('POST /store/list', body)
    return { names: (data as Item[]).map(({ name }) => name.slice(0, 12)), totalElements }
  }
  const all = { names: expect.any(Array), totalElements: 9 }
  const fractions = ['Fractions: s', 'Fractions: a']
  for (const [body, found] of [
    [{ pageNumber: 0, pageSize: 12, categoryObjectId: null, isLearningPackSearch: false, filter: {} }, all],
    [{ filter: { marketplacePublishTypes: ['ALL'], publisherType: 'ALL' } }, all],
    [{ searchString: 'CAKE, fraction' }, { names: ['Fractions: s'], totalElements: 1 }],
    [{ searchString: 'cake '.repeat(2000) }, { names: ['Fractions: s'], totalElements: 1 }],
    [{ searchString: 'etre' }, { names: ['French verbs'], totalElements: 1 }],
    [{ searchString: "%' OR 1=1" }, { names: [], totalElements: 0 }],
    [
      { pageSize: 1, pageNumber: 1, searchString: 'fractions' },
      { names: fractions.slice(1), totalElements: 2 },
    ],
    [{ filter: { objectTypes: ['ASSESSMENT'] } }, { names: ['Fractions: a'], totalElements: 1 }],
    [{ filter: { marketplacePublishTypes: ['PAID'] } }, { names: ['How steep is', 'A week on st'], totalElements: 2 }],
    [{ filter: { publisherType: 'PUBLISHERS' } }, { totalElements: 4 }],
    [{ filter: { subjects: [SUBJECTS.FRENCH.ID, SUBJECTS.GREEK.ID] } }, { names: ['French verbs', 'Counting to '] }],
    [{ filter: { subjects: [SUBJECTS.MATHEMATICS.ID], featured: true, reviewsAverage: 4.5 } }, { totalElements: 2 }],
  ] as const) {
    expect(await find(body), JSON.stringify(body)).toMatchObject(found)
  }
})

test('a search for all words of long descriptions holds nobody up', async () => {
  const { db, visitor } = await startTestServer()
  const words = Array.from({ length: 9900 }, (_, index) => String.fromCodePoint(0x4e00 + index)).join(' ')
  db.run('UPDATE product SET search_text = ?', `${'so '.repeat(100_000)}${words}`)
  const { totalElements } = await visitor()('POST /store/list', { searchString: words })
  expect(totalElements).toBe(9)
})

test('a product has a picture for everybody, and one review from each member of staff', async () => {
  const { url, signIn, visitor } = await startTestServer()
  const [ask, teacher] = [visitor(), await signIn('teacher2')]
  const listed = await ask('POST /store/list', { searchString: 'water' })
  const [item] = listed.data as [Item]
  expect(item).toMatchObject({ price: { amount: 0, currencySymbol: '$' }, reviewsAverage: 4, totalReviews: 1 })

  const picture = await fetch(`${url}/fundara/resource/downloadResourceFile?resourceId=${item.thumbnailResourceId}`)
  expect(picture.headers.get('Content-Type')).toBe('image/svg+xml')
  expect(await picture.text()).toContain('</svg>')

  const review = { foundationObjectId: item.id, review: 'Even better the second time.', rating: 5 }
  await teacher('POST /social/LESSON/product/review', review)
  expect(await ask(`GET /store/product/${item.productId}/details`)).toMatchObject({
    data: {
      currentUserDownloaded: false,
      authorProfile: { lastName: 'Okafor' },
      reviewSummary: { totalReviews: 1, reviewsAverage: 5 },
    },
  })
  expect(await ask(`GET /store/LESSON/product/reviews/find?productId=${item.productId}&page=0`)).toMatchObject({
    data: [{ rating: 5, review: review.review, authorProfile: { lastName: 'Moreau' } }],
    totalPages: 1,
  })

  expect(await teacher('POST /social/LESSON/product/review', { ...review, rating: 6 })).toMatchObject({ status: 400 })
  expect(await ask('POST /social/LESSON/product/review', review)).toMatchObject({ status: 401 })
  for (const studentOrAuthor of [await signIn('student1'), await signIn('admin')]) {
    expect(await studentOrAuthor('POST /social/LESSON/product/review', review)).toMatchObject({ status: 403 })
  }
})

test('the featured lessons are the newest until the entry of one is featured', async () => {
  const { db, signIn } = await startTestServer()
  const admin = await signIn('admin')
  const featured = () => admin('POST /store/list', { filter: { objectTypes: ['LESSON'], featured: true } })
  expect((await featured()).totalElements).toBe(4)
  const { id } = db.one<{ id: string }>("SELECT source_id AS id FROM product WHERE name LIKE 'French%'")!
  await admin('POST /drive/share', { idList: [id], sharing: 'EVERYONE' })
  await admin('POST /drive/feature', [{ categoryObjectId: id, featured: true }])
  expect((await featured()).data).toMatchObject([{ name: 'French verbs: être and avoir' }])
})

test('lists show a published lesson by the beginning of its first card, however full of handwriting that is', async () => {
  const server = await startTestServer()
  const stroke = { type: 'scribble', blob: { __groups: [{ fill: 'blue', angles: 'a'.repeat(100_000) }] } }
  const cards = [{ type: 'TEACHER' as const, components: Array(10).fill(stroke) }]
  const lesson = storeLesson(actorFor(server.db, 'teacher'), { name: 'Handwriting', cards })
  await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
  const { data } = await server.visitor()('POST /store/list', { searchString: 'handwriting' })
  expect(data).toMatchObject([{ coverCard: { components: Array(3).fill(expect.anything()) } }])
})

test('every picture of a first card in a list is one that the school has drawn small, however its address is written', async () => {
  const server = await startTestServer()
  const teacher = actorFor(server.db, 'teacher')
  const file = 'fundara/resource/downloadResourceFile?resourceId=a'
  const small = `/${file}&resourceFileType=THUMBNAIL`
  const ofWeb = expect.stringMatching(
    /^\/fundara\/resource\/downloadResourceFile\?resourceId=web-\w+&resourceFileType=THUMBNAIL$/,
  )
  const pictures = [
    [`/${file}`, small],
    [`https://school.example/${file}&resourceFileType=CONVERTED`, small],
    [`images/x/fundara/../../../../${file}`, small],
    [`images\\..\\..\\${file}`, small],
    ['images/defaultbg.jpg', 'images/defaultbg.jpg'],
    ['https://a.example/endless.svg', ofWeb],
    ['//a.example/endless.svg', ''],
    ['/fundara/widget/key/endless.svg', ''],
  ] as const
  const components = pictures.map(([url]) => ({ type: 'image', blob: { url } }))
  const text = { type: 'text', blob: { content: `<p><img src="/${file}"></p>` } }
  const star = { type: 'shape', blob: { url: 'star' } }
  const styles = { backgroundImage: `url(images/../../${file})` }
  const cards = [{ type: 'TEACHER' as const, styles, components: [...components, text, star] }]
  const lesson = storeLesson(teacher, { name: 'Endless', cards })
  await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
  const shown = {
    styles: { backgroundImage: `url("${small}")` },
    components: [
      ...pictures.map(([, url]) => ({ blob: { url } })),
      { blob: { content: expect.stringContaining(`src="${small.replaceAll('&', '&amp;')}"`) } },
      { blob: star.blob },
    ],
  }
  const lists = [
    await server.visitor()('POST /store/list', { searchString: 'endless' }),
    await (await server.signIn('teacher'))('POST /drive/list', { searchString: 'endless', sourceType: 'USER_DRIVE' }),
  ]
  for (const { data } of lists) expect(data).toMatchObject([{ coverCard: shown }])
})

test('of a first card that would have everybody load thousands of things, lists show the beginning', async () => {
  const server = await startTestServer()
  const listed = async (name: string, components: NewComponent[], styles?: NewCard['styles']) => {
    const cards = [{ type: 'TEACHER' as const, styles, components }]
    const lesson = storeLesson(actorFor(server.db, 'teacher'), { name, cards })
    await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
    const { data } = await server.visitor()('POST /store/list', { searchString: name })
    const [{ coverCard }] = data as [{ coverCard: { styles?: object; components: NewComponent[] } }]
    return coverCard
  }
  const shown = async (name: string, components: NewComponent[]) =>
    (await listed(name, components)).components.filter(({ blob }) => blob?.url).length
  const pages = Array.from({ length: 900 }, (_, index) => ({
    type: 'webpage',
    blob: { url: `https://a${index}.example` },
  }))
  const pictures = pages.map(({ blob }) => ({ type: 'image', blob }))
  // Each says that it has 16 million pixels.
  const own = Array.from({ length: 9 }, (_, index) => {
    const head = Buffer.from(
      `89504e470d0a1a0a0000000d49484452${'00000fa0'.repeat(2)}0103000000${'00'.repeat(8 + index)}`,
      'hex',
    )
    return { type: 'image', blob: { url: `data:image/png;base64,${head.toString('base64')}` } }
  })
  expect([await shown('pages', pages), await shown('pictures', pictures), await shown('own', own)]).toEqual([
    50, 300, 3,
  ])
  const { components: texts } = await listed('text', [
    { type: 'text', blob: { content: `<p>${'word '.repeat(100_000)}</p>` } },
  ])
  expect(texts[0]?.blob?.content?.length).toBeLessThan(20_000)
  const ink = { points: Array(400_000).fill({ x: 1, y: 1 }) }
  const map = { type: 'image', blob: { title: 'Map' } }
  const { styles, components } = await listed('ink', [{ type: 'scribble', blob: ink }, map], ink)
  expect([styles, components]).toMatchObject([undefined, [{ blob: { title: 'Map' } }]])
})
