// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import { root } from '#strings/root.ts'
import { StudentEditPanel } from './StudentEditPanel.tsx'

test('only the names that were changed are sent, as a colleague may have changed the others', async () => {
  // The panel takes its texts from lang, which has to be filled before the click.
  Object.assign(lang, root)
  const send = vi.spyOn(RestClient, 'handle').mockResolvedValue(undefined)
  const panel = new StudentEditPanel({ item: { id: 's', firstName: 'Nia', lastName: 'Okoye', userName: 'nia' } })
  // The space at the end shows that names are trimmed before they are sent.
  panel.lastName = 'Okoye-Lund '
  panel._onPrimaryActionClick()
  // Saving runs asynchronously, so the request may not have gone out when the click returns.
  await vi.waitFor(() => expect(send).toHaveBeenCalled())
  expect(JSON.parse(String(send.mock.calls[0]![0].data))).toEqual({ id: 's', lastName: 'Okoye-Lund' })
})
