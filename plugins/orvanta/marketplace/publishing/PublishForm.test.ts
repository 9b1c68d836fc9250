// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { mayLeavePage } from '#foundation/routing/guardLeaving.ts'
import { root as texts } from '#strings/root.ts'
import { PublishForm } from './PublishForm.tsx'
import { VendorAccountForm } from './VendorAccountForm.tsx'
import { VendorService } from './VendorService.ts'

// The property fields draw nothing here, since the test is about leaving and not about input.
// Vitest lifts this call above the imports, so it is in place before the form loads.
vi.mock('#drive/details/propertyFields.tsx', () => ({ PropertyField: () => null }))

Object.assign(lang, texts)

/**
 * Each entry opens a form that already holds something unsaved, and its key completes the test's
 * title.
 */
const typed = {
  'what the marketplace is to say': () => {
    const form = new PublishForm({ item: { id: 'lesson', name: 'Fractions', objectType: 'LESSON' } })
    form._onFormChanged({ description: 'All about halves' })
    return form
  },
  "a vendor's new address": () => {
    // An empty answer spares the request and leaves the given address as the only one.
    vi.spyOn(VendorService, 'getVendorInfo').mockResolvedValue({})
    return new VendorAccountForm({ payPalEmail: 'maya@school.org' })
  },
}

test.each(Object.entries(typed))('the page is not left without a question about %s', async (_, open) => {
  const form = open()
  // Stands for a user who decides to stay.
  const ask = vi.spyOn(form, 'mayClose').mockResolvedValue(false)
  await form.render()
  const isLeft = await mayLeavePage()
  // Done before the check, so that a failing case leaves no form behind to guard the page in the
  // next one.
  form.destroy()
  expect([isLeft, ask.mock.calls.length]).toEqual([false, 1])
})
