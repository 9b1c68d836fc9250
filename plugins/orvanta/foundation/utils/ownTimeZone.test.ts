import { expect, onTestFinished, test, vi } from 'vitest'
import { ownTimeZone } from './ownTimeZone.ts'

// As `TZ` gives them on Linux: unset in a container's file, with a path, or by its hours.
test.each([undefined, 'Etc/Unknown'])('a computer whose zone is called %s goes by UTC', (timeZone) => {
  const options = vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions')
  onTestFinished(() => options.mockRestore())
  options.mockReturnValue({ timeZone } as Intl.ResolvedDateTimeFormatOptions)
  expect(ownTimeZone()).toBe('UTC')
})
