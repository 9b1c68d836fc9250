import { expect, test } from 'vitest'
import { downloadPath, thumbnailPath } from '#drive/services/fileAddresses.ts'
import { convertStudentResponses } from './convertStudentResponses.ts'
import { SchoolPictures } from './SchoolPictures.ts'

const draw = (...urls: string[]) => ({
  jsonAnswer: { components: urls.map((url) => ({ type: 'image', blob: { url } })) },
})

test('a class’s drawings share each of their pictures, which come a few at a time, and small where they are endless', async () => {
  const asked: string[] = []
  let [coming, most] = [0, 0]
  const pictures = new SchoolPictures(async (address) => {
    asked.push(address.replace('https://school.test', ''))
    most = Math.max(most, ++coming)
    await new Promise((resolve) => setTimeout(resolve))
    coming--
    if (address.endsWith('gone')) throw new Error('It is gone')
    return address.includes('THUMBNAIL') ? 'data:small' : `data:${'A'.repeat(6_000_000)}`
  })
  const convert = async (...responses: ReturnType<typeof draw>[]) => {
    await convertStudentResponses({ responses }, 'https://school.test', pictures)
    return responses.map(({ jsonAnswer }) => jsonAnswer.components.map(({ blob }) => blob.url.slice(0, 10)))
  }
  const photo = downloadPath('photo')
  const ofMany = Array.from({ length: 700 }, (_, index) => `${photo}&again=${index % 20}`)
  expect(new Set((await convert(draw(...ofMany), draw(photo))).flat())).toEqual(new Set(['data:AAAAA']))
  expect(asked).toEqual([photo])

  const others = ['a', 'b', 'c', 'd', 'e', 'f']
  const [own, missing] = await convert(draw(...others.map(downloadPath)), draw(downloadPath('gone'), '//['))
  expect(own).toEqual([...Array.from({ length: 4 }, () => 'data:AAAAA'), 'data:small', 'data:small'])
  expect(missing).toEqual(['/fundara/r', '//['])
  expect(asked).toContain(thumbnailPath('f'))

  const ofClass = await convert(...Array.from({ length: 40 }, (_, index) => draw(downloadPath(`of ${index}`))))
  expect(most).toBe(4)
  expect(ofClass.at(0)).toEqual(['data:AAAAA'])
  expect(ofClass.at(-1)).toEqual(['data:small'])
})
