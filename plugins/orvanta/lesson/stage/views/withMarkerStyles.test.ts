// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { withMarkerStyles } from './withMarkerStyles.ts'

// The walk goes down from an item through first children and stops at the first item inside it,
// whose finished markers it takes over. It starts below the item, so the item's own style isn't
// read for its own marker.
test('an item has the marker of its first words, also where it begins with further lists', () => {
  const inner = '<ul><li><p><b style="font-size: 20px">a</b></p></li><li>b</li></ul>'
  const html = `<ol><li style="color: blue"><ul><li style="color: red">${inner}</li></ul></li><li><i>c</i></li></ol>`
  const items = [...parseHtml(withMarkerStyles(html)).querySelectorAll<HTMLElement>('li')]
  const markers = items.map(({ style }) =>
    ['color', 'font-size'].map((name) => style.getPropertyValue(`--ov-marker-${name}`)),
  )
  // In document order: blue, red, a, b, c. Red counts for the item around it, and the 20px of "a"
  // climbs through both outer items. Blue sits on the outermost item and so reaches no marker.
  expect(markers).toEqual([
    ['red', '20px'],
    ['', '20px'],
    ['', '20px'],
    ['', ''],
    ['', ''],
  ])
})

// Words without a colour get black or white to suit their highlight, even over a pale fill, as the
// second row shows. On yellow, #f1edf8 gives way to black, while red and #3d2b57 stay. Hex values
// come back as rgb: 3d, 2b, 57 read 61, 43, 87.
test.each([
  ['background-color: #ffff32', undefined, 'rgb(0, 0, 0)'],
  ['background-color: rgb(1, 43, 151)', '#ffffcc', 'rgb(255, 255, 255)'],
  ['background-color: #ffff32; color: #f1edf8', undefined, 'rgb(0, 0, 0)'],
  ['background-color: #ffff32; color: red', undefined, 'red'],
  ['background-color: #012b97; color: #fff', undefined, 'rgb(255, 255, 255)'],
  ['background-color: #ffff32; color: #3d2b57', undefined, 'rgb(61, 43, 87)'],
  ['background-color: #ff0000; color: #ffffff', undefined, 'rgb(255, 255, 255)'],
  ['background-color: transparent; color: #ffffff', '#ff0000', 'rgb(255, 255, 255)'],
  ['color: #000000', '#012b97', 'rgb(0, 0, 0)'],
  ['color: #fff', undefined, 'rgb(255, 255, 255)'],
])('words in "%s" on a fill of %s are drawn in %s', (style, fill, drawn) => {
  const html = `<p><span style="${style}">word</span></p>`
  expect(parseHtml(withMarkerStyles(html, fill)).querySelector('span')!.style.color).toBe(drawn)
})

test('an English list that holds an Arabic one is set from the left', () => {
  const html =
    '<ul><li>Greetings<ul><li>مرحبا</li><li>السلام عليكم</li></ul></li><li>Say it aloud</li><li>Write it down</li></ul>'
  const lists = [...parseHtml(withMarkerStyles(html)).querySelectorAll<HTMLElement>('ul')]
  // An empty string means that no direction was written on the outer list; the inner one carries
  // its own.
  expect(lists.map(({ style }) => style.direction)).toEqual(['', 'rtl'])
})

test.each([
  ['right', 'الكلمة', 'كتاب'],
  ['', 'Word', 'كتاب'],
])('all cells of a table begin at one side: %s', (side, heading, word) => {
  const html = `<table><tbody><tr><th>${heading}</th><th>Page</th></tr><tr><td>${word}</td><td>12</td></tr></tbody></table>`
  // The side is written on the table itself, and an Arabic word below an English heading doesn't
  // turn it.
  expect(parseHtml(withMarkerStyles(html)).querySelector('table')!.style.textAlign).toBe(side)
})
