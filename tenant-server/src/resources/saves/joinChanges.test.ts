/*
 * Pins down how joinParagraphs and joinChoices merge what one window sends with what another has
 * stored meanwhile, measured against what was loaded. Changes in different places are both kept.
 * Where two changes can't be fitted into one paragraph, both versions stay, the stored one first.
 * The tables run from whole paragraphs to words, markup and media within one, and the last tests
 * cover long texts, nested lists, the size limit and choices.
 */
import { expect, test } from 'vitest'
import { joinChoices, joinParagraphs } from './joinChanges.ts'

// After the title, the columns are loaded, sent, stored and joined, with one letter for each
// paragraph. From "ab", one window sends "xb" and the other has stored "ay": each changed another
// letter, so the outcome is "xy".
test.each([
  ['nobody else has written', 'a', 'ab', 'a', 'ab'],
  ['each has added one', 'a', 'ab', 'ca', 'cab'],
  ['each has changed another', 'ab', 'xb', 'ay', 'xy'],
  ['both have changed the same', 'a', 'x', 'y', 'yx'],
  ['one only goes on from the other', '', 'xa', 'x', 'xa'],
  ['one has deleted what the other kept', 'ab', 'b', 'abc', 'bc'],
  ['one has deleted what the other has changed', 'ab', 'a', 'ax', 'ax'],
  ['one was changed, and another put behind it', 'a', 'x', 'ab', 'xb'],
  ['both have written the same', 'a', 'ab', 'ab', 'ab'],
])('of the paragraphs of two windows, %s', (_, loaded, sent, stored, joined) => {
  // Turns "ab" into two paragraphs, one holding a and one holding b.
  const toParagraphs = (letters: string) => Array.from(letters, (letter) => `<p>${letter}</p>`).join('')
  const texts = { loaded: toParagraphs(loaded), sent: toParagraphs(sent), stored: toParagraphs(stored) }
  expect(joinParagraphs(texts)).toBe(toParagraphs(joined))
})

test('a paragraph that one has gone on writing and the other has deleted stays, without the ones before it', () => {
  // The stored text has lost "Tram", which the sender went on writing. That paragraph comes back
  // as "Tram 4", but the sender's untouched "Bus" must not return beside "Bus 7".
  const texts = { loaded: '<p>Bus</p><p>Tram</p>', sent: '<p>Bus</p><p>Tram 4</p>', stored: '<p>Bus 7</p>' }
  expect(joinParagraphs(texts)).toBe('<p>Bus 7</p><p>Tram 4</p>')
})

test('an empty line that was stored long ago can be taken out', () => {
  const old = '<p>Red</p><p><br /></p><p>Blue</p>'
  // Loaded and stored are the same here, so the sender's deletion is the only change and has to
  // win.
  expect(joinParagraphs({ loaded: old, sent: '<p>Red</p><p>Blue</p>', stored: old })).toBe('<p>Red</p><p>Blue</p>')
})

test('beside a paragraph in which both write, one window’s bold type and deletion stay', () => {
  const loaded = '<p>Dear</p><p>Tram</p><p>Bus 7</p>'
  const sent = '<p>Dear all, hello</p><p>Tram</p><p>Bus 7</p>'
  const stored = '<p>Dear all</p><p><strong>Tram</strong></p><p>Bus</p>'
  // The first "all" is the one in "Dear all", so the expected text is the stored one with just the
  // greeting extended: "Tram" stays bold and "Bus" stays without its 7.
  expect(joinParagraphs({ loaded, sent, stored })).toBe(stored.replace('all', 'all, hello'))
})

const PICTURE = '<img src="/fundara/resource/1">'

// Columns as in the first table, but each text is the inside of a single paragraph.
test.each([
  [
    'a picture, and words behind the same line',
    'Photo:',
    'Photo: see below',
    `Photo:${PICTURE}`,
    `Photo:${PICTURE} see below`,
  ],
  ['a picture where the other has begun to write', '', 'Whales', PICTURE, `${PICTURE}Whales`],
  [
    'a word each, in one sentence',
    'Whales are fish.',
    'Most whales are fish.',
    'Whales are mammals.',
    'Most whales are mammals.',
  ],
  ['more words behind what the other has', 'One', 'One, two, three', 'One, two', 'One, two, three'],
  ['a word, and deleted the one beside it', 'By bus today', 'By today', 'By bus and tram today', 'By and tram today'],
  [
    'other words, and deleted some of those before',
    'We go by bus today',
    'We go today',
    'We ride a bus today',
    'We ride a bus today',
  ],
  ['other words for the same', 'Red', 'Blue', 'Green', 'Green</p><p>Blue'],
  [
    'another word each, of which one has the former within it',
    'We have a fish',
    'We have the fish',
    'We have many fish',
    'We have many fish</p><p>We have the fish',
  ],
  ['a number each, of which one ends like the other', 'Legs: ?', 'Legs: 4', 'Legs: 14', 'Legs: 14</p><p>Legs: 4'],
  [
    'another word each, in one sentence',
    'Frogs eat red ants',
    'Frogs eat big ants',
    'Frogs eat six ants',
    'Frogs eat six ants</p><p>Frogs eat big ants',
  ],
  [
    'other words each, some of them the same',
    'On Monday we go by bus to the old mill',
    'On Monday we go by red tram to the old mill',
    'On Monday we all walk by bus to the old mill',
    'On Monday we all walk by red tram to the old mill',
  ],
  [
    'another sentence each',
    'Whales are large. They eat krill.',
    'Whales sing, and hear each other from afar. They eat krill.',
    'Whales dive deeper than a submarine can. They eat krill.',
    'Whales dive deeper than a submarine can. They eat krill.</p><p>Whales sing, and hear each other from afar. They eat krill.',
  ],
  [
    'bold type, and a word within it',
    'so it is',
    '<strong>so it is</strong>',
    'so it often is',
    '<strong>so it often is</strong>',
  ],
  [
    'bold type, and another word where it begins',
    'so it is',
    '<strong>so it is</strong>',
    'thus it is',
    '<strong>thus it is</strong>',
  ],
  [
    'a link, and words behind it',
    'See here',
    'See <a href="/a">here</a>',
    'See here now',
    'See <a href="/a">here now</a>',
  ],
])('within one paragraph, two windows have written %s', (_, ...texts) => {
  // The wrapping is why some expected texts have a closing and an opening tag in the middle: they
  // stand for two paragraphs, such as "Green" followed by "Blue".
  const [loaded, sent, stored, joined] = texts.map((text) => `<p>${text}</p>`)
  expect(joinParagraphs({ loaded, sent: sent!, stored: stored! })).toBe(joined)
})

test('two new paragraphs that both windows have, and have gone on with, stay two', () => {
  // Nothing was loaded, so both windows count as having added both paragraphs. They must be paired
  // by their likeness, "Bus 7" with "Bus" and "Tram" with "Tram 4", or the outcome would have
  // four.
  const texts = { loaded: '', sent: '<p>Bus 7</p><p>Tram</p>', stored: '<p>Bus</p><p>Tram 4</p>' }
  expect(joinParagraphs(texts)).toBe('<p>Bus 7</p><p>Tram 4</p>')
})

const soundAt = (name: string) => `<figure><audio src="/fundara/resource/${name}" controls></audio></figure>`

test.each([
  ['a sound each', '<p></p>', soundAt('1'), soundAt('2')],
  ['a sound, and words', '<p></p>', soundAt('1'), '<p>Listen</p>'],
  ['a link each', '<p>Here</p>', '<p><a href="/a">Here</a></p>', '<p><a href="/b">Here</a></p>'],
])('both stay where two windows have put %s in one place', (_, loaded, sent, stored) => {
  // Neither version may be dropped or blended into the other. The order is fixed too: what was
  // stored goes first.
  expect(joinParagraphs({ loaded, sent, stored })).toBe(stored + sent)
})

test.each([1500, 9000])('a paragraph of %i words stays one when two windows write in it', (length) => {
  const write = (one: string, other: string) => {
    // Every fourth word is "the" and the others recur after 500 places, so a single word doesn't
    // tell where in the text it stands.
    const words = Array.from({ length }, (_, place) => (place % 4 ? `word${place % 500}` : 'the'))
    // Both places must exist, as with() throws beyond the end of an array, so a length has to be
    // above 1300.
    return `<p>${words.with(200, one).with(1300, other).join(' ')}</p>`
  }
  // The sender has changed only the words at place 1300, and the other window only those at place
  // 200.
  const [loaded, sent, stored] = [write('a', 'b'), write('a', 'b and more'), write('a and so on', 'b')]
  expect(joinParagraphs({ loaded, sent, stored })).toBe(write('a and so on', 'b and more'))
})

test('a list within a list stays whole when two windows have changed it, and one has put something behind it', () => {
  const write = (one: string, inner: string) => `<ul><li>${one}<ul><li>${inner}</li></ul></li><li>last</li></ul>`
  // The sender changes the inner item, while the stored text has a changed outer item and a second
  // list behind the first. The outcome needs all three.
  const [loaded, sent, stored] = [write('a', 'b'), write('a', 'b x'), `${write('a y', 'b')}${write('d', 'e')}`]
  expect(joinParagraphs({ loaded, sent, stored })).toBe(`${write('a y', 'b x')}${write('d', 'e')}`)
})

test('texts that don’t agree can’t grow without end', () => {
  // Either text is about 300,000 characters long and within the limit of 500,000. As they share no
  // words, keeping both would make some 600,000, which is refused.
  const stored = `<p>${'a'.repeat(300_000)}</p>`
  expect(() => joinParagraphs({ loaded: '', sent: stored.replaceAll('a', 'b'), stored })).toThrow(
    'error.request.too.large',
  )
})

test('what one window adds to a choice and another takes away both count', () => {
  // The sender took away "a" and added "d", while the stored choice lost "c" and gained "e".
  // Stored without "a" leaves b and e, then d follows. The sender still has "c", but it was loaded
  // too, so it doesn't count as added.
  const [loaded, sent, stored] = ['abc', 'bcd', 'abe'].map((letters) => [...letters]) as [string[], string[], string[]]
  expect(joinChoices({ loaded, sent, stored })).toEqual(['b', 'e', 'd'])
})
