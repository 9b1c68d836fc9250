/*
 * Gives guessScript short texts as base64 bytes, one for each encoding it knows, and then two
 * words that belong to none of them.
 */
import { expect, test } from 'vitest'
import { guessScript } from './guessScript.ts'

// Node.js can't write these encodings.
test.each([
  ['shift_jis', '佐藤 健,さとう けん', 'jbKToSCMkiyCs4LGgqQggq+C8Q=='],
  ['euc-jp', '宿題を忘れないでください', 'vcnC6qTyy7qk7KTKpKSkx6SvpMCktaSk'],
  ['gb18030', '王小明,学习认真', 'zfXQocP3LNGnz7DIz9Xm'],
  ['big5', '王小明,學習認真', 'pP2kcKn6LL7Hst+7e691'],
  ['euc-kr', '김민준,열심히 공부합니다', 'sei5zsHYLL+tvcnI9yCw+LrOx9W0z7TZ'],
  ['windows-1251', 'Юлия Щербакова', '3uvo/yDZ5fDh4Oru4uA='],
  ['koi8-r', 'Юлия Щербакова', '4MzJ0SD9xdLCwcvP18E='],
  ['windows-1253', 'Καλημέρα, παιδιά', 'yuHr5+zd8eEsIPDh6eTp3A=='],
  ['windows-1255', 'שלום תלמידים', '+ezl7SD67O7p4+nt'],
  ['windows-1256', 'مرحبا يا أطفال', '49HNyMcg7ccgw9jdx+E='],
  ['windows-874', 'สวัสดีนักเรียน', 'ysfRyrTVudGh4MPVwrk='],
])('a text in %s is told by its letters: %s', (encoding, text, written) => {
  const bytes = Buffer.from(written, 'base64')
  // The second half of the pair checks the row itself: bytes that don't spell its text fail here,
  // whatever was guessed.
  expect([guessScript(bytes), new TextDecoder(encoding).decode(bytes)]).toEqual([encoding, text])
})

// No encoding may reach the least share of one half here.
test.each(['M\x81ller', 'Gr\x94\xe1e'])('what is none of them is left: %j', (text) => {
  expect(guessScript(Buffer.from(text, 'latin1'))).toBeUndefined()
})
