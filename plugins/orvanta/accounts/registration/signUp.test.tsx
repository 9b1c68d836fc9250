// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import { calcRegionHost } from './calcRegionHost.ts'
import { UserLocaleParser } from './UserLocaleParser.ts'

Object.assign(lang, texts)
const { RegistrationService } = await import('./RegistrationService.ts')
const { SIGN_UP_FIELDS, TEACHER_SIGN_UP_FIELDS } = await import('./SIGN_UP_FIELDS.ts')
const { GoogleRecaptcha } = await import('./GoogleRecaptcha.tsx')

afterEach(() => vi.restoreAllMocks())

test('names are asked about one at a time, and then only the present one', async () => {
  const first = withResolvers<boolean>()
  const ask = vi
    .spyOn(RegistrationService, 'validateUserName')
    .mockReturnValueOnce(first.promise)
    .mockResolvedValue(false)
  const checks = ['te', 'teacher', 'teacher9', 'teacher99'].map(SIGN_UP_FIELDS.USERNAME.validate)
  expect(ask.mock.calls).toEqual([['teacher']])
  first.resolve(true)
  expect(await Promise.all(checks)).toMatchObject([{ valid: false }, { valid: false }, {}, { valid: true }])
  expect(ask.mock.calls).toEqual([['teacher'], ['teacher99']])

  ask.mockRejectedValue(new Error('offline'))
  expect(await SIGN_UP_FIELDS.USERNAME.validate('teacher')).toMatchObject({ valid: true })
})

test('without the cloud a teacher may leave the address out, but not half of it', () => {
  expect(['', 'ida@school'].map(TEACHER_SIGN_UP_FIELDS.EMAIL.validate)).toMatchObject([
    { valid: true },
    { valid: false },
  ])
})

test.each([
  ['de;q=0.7, fr', 'https://fr.example'],
  ['fr-CH, fr;q=0.9', undefined],
  ['nb, en', 'https://no.example'],
  ['en-GB', undefined],
  ['en-uk', undefined],
  ['en', 'https://us.example'],
])('a visitor of the British site who asks for %s is shown %s', (header, site) => {
  const sites = Object.fromEntries(
    ['US', 'UK', 'FR', 'NO'].map((code) => [code, `https://${code.toLowerCase()}.example`]),
  )
  expect(calcRegionHost(UserLocaleParser.parse(header)[0]!, 'uk.example', sites)).toBe(site)
})

test('two reCAPTCHAs share one script, and each reports its own token and its end', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const append = vi.spyOn(document.head, 'append').mockImplementation(() => {})
  const widgets: Record<string, (token?: string) => void>[] = []
  const service = { render: (_: Element, settings: (typeof widgets)[number]) => widgets.push(settings), reset: vi.fn() }
  const [onRespond, onExpired] = [vi.fn(), vi.fn()]
  const root = createRoot(document.createElement('div'))
  const draw = (key: number) =>
    act(async () =>
      root.render(<GoogleRecaptcha key={key} sitekey="site" onRespond={onRespond} onExpired={onExpired} />),
    )
  await draw(1)
  vi.stubGlobal('grecaptcha', service)
  await act(async () => Reflect.get(window, 'OVGRECAPTCHA')())
  await draw(2)
  expect(append).toHaveBeenCalledOnce()
  expect(widgets).toMatchObject([{ sitekey: 'site' }, { sitekey: 'site' }])
  widgets[1]!.callback!('token')
  widgets[1]!['expired-callback']!()
  expect([onRespond.mock.calls, service.reset.mock.calls, onExpired.mock.calls]).toEqual([[['token']], [[2]], [[]]])
})
