/*
 * Checks that the rendered name keeps its full text and that a login sits in a box running against
 * its own direction.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { CutName } from './CutName.tsx'

test.each([
  ['Emma Müller (emma.mueller2)', ['rtl', 'ltr', '(emma.mueller2)']],
  ['Emma Müller (emma.mueller2@school.example)', ['rtl', 'ltr', '(emma.mueller2']],
  ['اللغة العربية (المجموعة ب)', ['ltr', 'rtl', '(المجموعة ب)']],
  ['Emma Müller', undefined],
  ['(Bo)', undefined],
])('the user name behind %s is cut by itself, at its beginning', (name, login) => {
  const markup = renderToStaticMarkup(<CutName name={name} />)
  expect(markup.replace(/<[^>]+>/g, '')).toBe(name)
  // Without a login no such pair of directions exists, and the result is undefined.
  expect(/dir="(\w+)"[^>]*><bdi dir="(\w+)">(.*?)</.exec(markup)?.slice(1)).toEqual(login)
})
