import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { createInterface } from 'node:readline'
import { expect, onTestFinished, test } from 'vitest'
import { startTestServer } from '../testServer.ts'
import { smtp } from './smtp.ts'

/** Speaks just enough SMTP to take a mail, or to turn its receiver down. */
async function startMailServer() {
  const post = { url: '', heard: [] as string[], isFull: false }
  const server = createServer((socket) => {
    let isInText = false
    socket.on('error', () => {}).write('220 ready\r\n')
    createInterface(socket).on('line', (line) => {
      post.heard.push(line)
      if (isInText && line !== '.') return
      isInText = line === 'DATA'
      socket.write(isInText ? '354 go on\r\n' : post.isFull && line.startsWith('RCPT') ? '552 full\r\n' : '250 ok\r\n')
    })
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => void server.close())
  post.url = `smtp://127.0.0.1:${(server.address() as AddressInfo).port}`
  return post
}

test('a mail that the mail server turns down is never reported as sent, and can be asked for again', async () => {
  const post = await startMailServer()
  const { visitor, told } = await startTestServer({ sendMail: smtp(post.url, 'office@demo-school.example') })
  const ask = () => visitor()('POST /password/reset/send', { email: 'teacher@demo-school.example' })
  post.isFull = true
  for (let tries = 0; tries < 4; tries++) {
    expect(await ask()).toMatchObject({ status: 409, errorMsgKeys: ['error.mail.not.sent'] })
  }
  expect(told).toEqual([expect.stringContaining('552 full')])
  post.isFull = false
  expect((await ask()).status).toBe(200)
  expect(post.heard).toEqual(
    expect.arrayContaining(['From: office@demo-school.example', 'To: teacher@demo-school.example', '.']),
  )
})

test('a mail leaves as plain words and as it looks', async () => {
  const post = await startMailServer()
  const letter = { to: 'kim@b.example', subject: 'Trip', text: 'On Friday', html: '<b>On Friday</b>' }
  await smtp(post.url, 'office@demo-school.example')(letter)
  expect(post.heard).toEqual(expect.arrayContaining(['On Friday', '<b>On Friday</b>']))
})

test.each(['office@hill.example:ab#12cd', 'office:ab/12cd', 'office:12?cd', 'office:p@ss/w'])(
  'a user name and password whose signs break the address are refused with the cure, and not told: %s',
  (account) => {
    expect(() => smtp(`smtps://${account}@smtp.example`, 'office@hill.example')).toThrow(
      /^SMTP_URL can't.*%23, \/ as %2F/,
    )
  },
)
