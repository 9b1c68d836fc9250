/*
 * Checks the marketplace from outside, through requests to a test server that starts with the demo
 * products. The first tests search and review those products, so their names, order, prices and
 * ratings matter here. The later ones store lessons of their own, publish them and look at the
 * cover card that lists show. Every test starts its own server, so changes in one don't reach the
 * next.
 */
import { expect, test } from 'vitest'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import type { NewComponent } from '#lesson/model/Component.ts'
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
    // Twelve characters are enough to tell the products apart: the two on fractions become
    // "Fractions: s" and "Fractions: a".
    return { names: (data as Item[]).map(({ name }) => name.slice(0, 12)), totalElements }
  }
  // Nine is the number of demo products. A product added to or removed from the demo changes this
  // and several totals below.
  const all = { names: expect.any(Array), totalElements: 9 }
  const fractions = ['Fractions: s', 'Fractions: a']
  // Each pair is a request and the part of the answer that matters. Two words must both match, in
  // capitals or not, and etre also finds être. The quote and percent sign are searched for as text
  // and find nothing. The last case leaves two products in mathematics, the ones rated 5.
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
    // toMatchObject lets a case leave out the names or the total. The request serves as the
    // message, so a failure shows which case it was.
    expect(await find(body), JSON.stringify(body)).toMatchObject(found)
  }
})

test('a search for all words of long descriptions holds nobody up', async () => {
  const { db, visitor } = await startTestServer()
  // 9900 different characters, each a word of its own, so that no repeated words can be dropped to
  // shorten the search.
  const words = Array.from({ length: 9900 }, (_, index) => String.fromCodePoint(0x4e00 + index)).join(' ')
  // Every product gets the same text, with 300,000 characters before the first word that is
  // searched for. Hence all nine must be found. No time is measured; a search that is too slow
  // runs into the time limit of the test.
  db.run('UPDATE product SET search_text = ?', `${'so '.repeat(100_000)}${words}`)
  const { totalElements } = await visitor()('POST /store/list', { searchString: words })
  expect(totalElements).toBe(9)
})

test('a product has a picture for everybody, and one review from each member of staff', async () => {
  const { url, signIn, visitor } = await startTestServer()
  const [ask, teacher] = [visitor(), await signIn('teacher2')]
  const listed = await ask('POST /store/list', { searchString: 'water' })
  const [item] = listed.data as [Item]
  // The rating of 4 comes from the demo review, which was written by the same teacher who signs in
  // here.
  expect(item).toMatchObject({ price: { amount: 0, currencySymbol: '$' }, reviewsAverage: 4, totalReviews: 1 })

  // Fetched without signing in, as a visitor's browser would do.
  const picture = await fetch(`${url}/fundara/resource/downloadResourceFile?resourceId=${item.thumbnailResourceId}`)
  expect(picture.headers.get('Content-Type')).toBe('image/svg+xml')
  expect(await picture.text()).toContain('</svg>')

  // The second review replaces the first: the total stays 1 and the average becomes 5, where two
  // separate reviews would give 4.5.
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

  // A rating above 5 is a bad request, and a visitor has to sign in first.
  expect(await teacher('POST /social/LESSON/product/review', { ...review, rating: 6 })).toMatchObject({ status: 400 })
  expect(await ask('POST /social/LESSON/product/review', review)).toMatchObject({ status: 401 })
  // The administrator is the author of this lesson, and authors may not review their own products,
  // just as students may not review any.
  for (const studentOrAuthor of [await signIn('student1'), await signIn('admin')]) {
    expect(await studentOrAuthor('POST /social/LESSON/product/review', review)).toMatchObject({ status: 403 })
  }
})

test('the featured lessons are the newest until the entry of one is featured', async () => {
  const { db, signIn } = await startTestServer()
  const admin = await signIn('admin')
  const featured = () => admin('POST /store/list', { filter: { objectTypes: ['LESSON'], featured: true } })
  // Nothing is featured yet, so all four demo lessons are found.
  expect((await featured()).totalElements).toBe(4)
  // The id is that of the entry in the author's drive, from which the product was published, and
  // not the id of the product.
  const id = db.value<string>("SELECT source_id FROM product WHERE name LIKE 'French%'")!
  await admin('POST /drive/share', { idList: [id], sharing: 'EVERYONE' })
  await admin('POST /drive/feature', [{ categoryObjectId: id, featured: true }])
  // An array in toMatchObject must also have the same length, so this proves that the other three
  // lessons are gone from the list.
  expect((await featured()).data).toMatchObject([{ name: 'French verbs: être and avoir' }])
})

test('lists show a published lesson by the beginning of its first card, however full of handwriting that is', async () => {
  const server = await startTestServer()
  // Ten of these strokes make a card of more than a million characters.
  const stroke = { type: 'scribble', blob: { __groups: [{ fill: 'blue', angles: 'a'.repeat(100_000) }] } }
  const cards = [{ type: 'TEACHER' as const, components: Array(10).fill(stroke) }]
  const lesson = storeLesson(actorFor(server.db, 'teacher'), { name: 'Handwriting', cards })
  await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
  const { data } = await server.visitor()('POST /store/list', { searchString: 'handwriting' })
  // Three of the ten components are left in the list.
  expect(data).toMatchObject([{ coverCard: { components: Array(3).fill(expect.anything()) } }])
})

test('every picture of a first card in a list is one that the school has drawn small, however its address is written', async () => {
  const server = await startTestServer()
  const teacher = actorFor(server.db, 'teacher')
  // Without a leading slash, so that the different spellings below can be put before it.
  const file = 'fundara/resource/downloadResourceFile?resourceId=a'
  const small = `/${file}&resourceFileType=THUMBNAIL`
  // A picture from elsewhere on the web is shown through the school's own address, under an id
  // that begins with web-.
  const ofWeb = expect.stringMatching(
    /^\/fundara\/resource\/downloadResourceFile\?resourceId=web-\w+&resourceFileType=THUMBNAIL$/,
  )
  // Each pair is an address as stored and as shown. Full addresses, detours with dots and
  // backslashes all lead to the same small picture. The default background stays as it is, while
  // an address without a protocol and one below widget become empty.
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
  // The url of a shape is a name and no address, so it must come through unchanged.
  const star = { type: 'shape', blob: { url: 'star' } }
  const styles = { backgroundImage: `url(images/../../${file})` }
  const cards = [{ type: 'TEACHER' as const, styles, components: [...components, text, star] }]
  const lesson = storeLesson(teacher, { name: 'Endless', cards })
  await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
  // The expected components stand in the order in which they were stored: the pictures, the text,
  // the star. In the text the address is part of HTML, so its & is written as &amp;.
  const shown = {
    styles: { backgroundImage: `url("${small}")` },
    components: [
      ...pictures.map(([, url]) => ({ blob: { url } })),
      { blob: { content: expect.stringContaining(`src="${small.replaceAll('&', '&amp;')}"`) } },
      { blob: star.blob },
    ],
  }
  // The same lesson is asked for in the public list and in its author's own drive, as both show
  // cover cards.
  const lists = [
    await server.visitor()('POST /store/list', { searchString: 'endless' }),
    await (await server.signIn('teacher'))('POST /drive/list', { searchString: 'endless', sourceType: 'USER_DRIVE' }),
  ]
  for (const { data } of lists) expect(data).toMatchObject([{ coverCard: shown }])
})

test('lists show a long text by its beginning', async () => {
  const server = await startTestServer()
  // About 500,000 characters, of which fewer than 20,000 may reach the list.
  const text = { type: 'text', blob: { content: `<p>${'word '.repeat(100_000)}</p>` } }
  const cards = [{ type: 'TEACHER' as const, components: [text] }]
  const lesson = storeLesson(actorFor(server.db, 'teacher'), { name: 'Long', cards })
  await marketOf(server).publish(await server.signIn('teacher'), lesson.id)
  const { data } = await server.visitor()('POST /store/list', { searchString: 'long' })
  const [{ coverCard }] = data as [{ coverCard: { components: NewComponent[] } }]
  expect(coverCard.components[0]?.blob?.content?.length).toBeLessThan(20_000)
})
