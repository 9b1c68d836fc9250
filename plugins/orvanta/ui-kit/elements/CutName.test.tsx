import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { CutName } from './CutName.tsx'

test.each([
  ['Emma Müller (emma.mueller2)', '(emma.mueller2)'],
  ['Emma Müller (emma.mueller2@school.example)', '(emma.mueller2'],
  ['Emma Müller', undefined],
  ['(Bo)', undefined],
])('the user name behind %s is cut by itself', (name, login) => {
  const markup = renderToStaticMarkup(<CutName name={name} />)
  expect(markup.replace(/<[^>]+>/g, '')).toBe(name)
  expect(/<bdi dir="ltr">(.*?)</.exec(markup)?.[1]).toBe(login)
})
