/*
 * Checks which addresses of pictures and sounds survive in three places: a learner's text, a
 * learner's card and a lesson shown to others. Texts lose the whole tag of outside media, and
 * cards keep their shape with the address emptied. Lessons have addresses of the web replaced by a
 * path that the callback gives.
 */
import { expect, test } from 'vitest'
import { cleanRichText } from './cleanRichText.ts'
import {
  findOutsideMedia,
  leaveOutMedia,
  picturesThroughSchool,
  throughSchool,
  withoutOutsideMedia,
} from './outsideMedia.ts'

const FILE = '/fundara/resource/downloadResourceFile?resourceId=7'

test("a learner's text shows pictures and sounds of the school alone", () => {
  // Both have a path of the school, but `outsideFile` in it makes `atSchool` return the empty
  // text, with or without a host.
  const cloud = ['', 'https://school.example'].map(
    (school) => `<img src="${school}/fundara/resource/../drive/outsideFile?sourceType=googledrive&amp;id=a" />`,
  )
  // `SCHOOL` wants `/fundara/resource/` right after the host, so naming it in the query gains
  // nothing.
  const evil = `<img src="https://evil.test/a.svg?/fundara/resource/" />${cloud.join('')}`
  const html = `<p>a<img src="https://school.example${FILE}" />${evil}`
  expect(
    withoutOutsideMedia(`${html}<img src="data:image/png;base64,AA" /><a href="https://evil.test">b</a></p>`),
  ).toBe(`<p>a<img src="${FILE}" /><a href="https://evil.test">b</a></p>`)
})

/**
 * Each stands before the real `src` and survives cleaning. A plain search for ` src="` would stop
 * inside the title, and a pattern with `\s` would take the no-break space for a blank and read the
 * school's file as the address. `OTHERS` steps over whole attributes instead.
 */
const HIDING = ['title=" src="', 'alt="a" data-" title=" src="', 'data-\u00a0', `data-\u00a0src="${FILE}"`]

test.each(HIDING)('%s hides no picture from the school', (others) => {
  const html = cleanRichText(`<img ${others} src="https://evil.test/a.png">`)
  expect(withoutOutsideMedia(html)).toBe('')
  expect(picturesThroughSchool(html, () => FILE)).toBe(`<img ${others} src="${FILE}">`)
})

test("a learner's card shows those of the school and of the card that the learner was given", () => {
  const picture = (url: string) => ({ type: 'image', blob: { url } })
  const embedded = (content: string) => ({ type: 'embeddable', blob: { content } })
  const given = {
    styles: { backgroundImage: 'url("https://web.test/sky.png")' },
    components: [embedded('<b class="x">map</b>')],
  }
  const card = {
    ...given,
    _bgLocalPath: 'https://evil.test/a.svg',
    components: [
      ...given.components,
      embedded('<table class="x">'),
      embedded('<img src="https://evil.test/c.svg"><script src="https://evil.test/c.js"></script>'),
      { type: 'document', blob: { serverDomain: 'https://evil.test' } },
      ...[FILE, 'https://evil.test/a.svg', 'ht\ntps:\\\\evil.test\\a.svg', '//evil.test/a.svg'].map(picture),
      { type: 'text', blob: { content: '<p><img src="https://evil.test/b.svg" />b</p>' } },
      ...['x:', '/x:/evil.test/a.svg', 'https://web.te'].map(picture),
      { type: 'shape', blob: { url: 'rect' } },
    ],
  }
  expect(JSON.parse(leaveOutMedia(JSON.stringify(card), findOutsideMedia(card), given))).toEqual({
    ...given,
    _bgLocalPath: '',
    components: [
      ...given.components,
      embedded(''),
      embedded(''),
      { type: 'document', blob: { serverDomain: '' } },
      ...[FILE, '', '', ''].map(picture),
      { type: 'text', blob: { content: '<p><img src="" />b</p>' } },
      ...['', '/x:/evil.test/a.svg', ''].map(picture),
      { type: 'shape', blob: { url: 'rect' } },
    ],
  })
})

test('a card that names thousands, or whose embedded code looks like them, keeps nobody waiting', {
  timeout: 5000,
}, () => {
  const embedded = { type: 'embeddable', blob: { content: '<img src=""'.repeat(10_000) } }
  const pictures = Array.from({ length: 20_000 }, (_, index) => ({ type: 'image', blob: { url: `x:${index}` } }))
  // This makes about two million letters of JSON to search for each address, in two spellings. The
  // refusal comes at the 21st foreign one, after 42 searches instead of some 40,000.
  const given = { ink: Array.from({ length: 500_000 }, () => '7') }
  const card = { components: [embedded, ...pictures] }
  expect(() => leaveOutMedia(JSON.stringify(card), findOutsideMedia(card), given)).toThrow('error.invalid.request')
})

// Each row has the address and what is shown for it. `%46` is an `F`, so the path is decoded
// before `outsideFile` is looked for. The data address has no host to load from and stays as it
// is.
test.each([
  ['a picture of the web', 'https://web.test/a.png?b=1&c', '/file'],
  ['a background', "url('ht\ntps://web.test/a.png')", 'url("/file")'],
  ['a background with blanks and capitals', ' URL( "https://web.test/a.png" )', 'url("/file")'],
  ['a file of the school', `https://school.example${FILE}`, FILE],
  ['a picture in the lesson itself', 'data:image/png;base64,AA', 'data:image/png;base64,AA'],
  ['a file of the reader’s own cloud drive', '/fundara/resource/../drive/outside%46ile?id=a', ''],
  ['a file of another school', `https://school.example/fundara/resource/outsideFile/a${FILE}`, ''],
])('a learner’s lesson keeps %s so that any page can show it', (_, address, shown) => {
  expect(throughSchool(address, () => '/file')).toBe(shown)
})
