/*
 * Converts polls with a reader that notes each address it is asked for, so that the test sees both
 * what is put in place and what was fetched for it.
 */
import { expect, test } from 'vitest'
import { convertStudentResponses } from './convertStudentResponses.ts'
import { SchoolPictures } from './SchoolPictures.ts'

const draw = (...urls: string[]) => ({
  jsonAnswer: { components: urls.map((url) => ({ type: 'image', blob: { url } })) },
})

test('a poll’s question and drawn answers share each of their pictures, and one that can’t be read keeps its address', async () => {
  const asked: string[] = []
  const pictures = new SchoolPictures(async (address) => {
    asked.push(address)
    if (address.endsWith('gone')) throw new Error('It is gone')
    return `data:${address.length}`
  })
  const convert = async (question: ReturnType<typeof draw>, ...responses: ReturnType<typeof draw>[]) => {
    await convertStudentResponses({ card: question.jsonAnswer, responses }, 'https://school.test', pictures)
    return [question, ...responses].map(({ jsonAnswer }) => jsonAnswer.components.map(({ blob }) => blob.url))
  }
  const elsewhere = 'https://elsewhere.test/b'
  expect(await convert(draw('/a', elsewhere), draw('a', '/gone'))).toEqual([
    ['data:21', elsewhere],
    ['data:21', '/gone'],
  ])
  expect(await convert(draw('/a'))).toEqual([['data:21']])
  // Three pictures at `/a` in two calls took one read, as both calls share `pictures`.
  expect(asked).toEqual(['https://school.test/a', 'https://school.test/gone'])
})
