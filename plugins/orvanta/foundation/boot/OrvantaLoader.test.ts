// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import type { TenantConfig } from '../records/TenantConfigSchema.ts'
import type { User } from '../records/UserSchema.ts'
import { SupportChat } from '../support/SupportChat.ts'
import { TenantStore } from '../users/TenantStore.ts'
import { UserStore } from '../users/UserStore.ts'
import { OrvantaLoader } from './OrvantaLoader.ts'
import * as userServices from './userServices.ts'

// The lists are in starting order, and `toEqual` compares that too. A service that moves within
// the loader's list has to move here as well.
test.each([
  ['a visitor', false, false, ['SupportChat']],
  [
    'a teacher',
    true,
    false,
    ['SupportChat', 'BoardService', 'ClickTracking', 'GhostMouseMoveFilter', 'BackspaceGuard'],
  ],
  ['a teacher in the shell', true, true, ['GhostMouseMoveFilter', 'BackspaceGuard']],
])('starts for %s what belongs there, in order', async (_, isSignedIn, isEmbedded, expected) => {
  const started: string[] = []
  // The loader's own import of `userServices.ts` gives the same objects, so these spies catch its
  // calls. They only note the name, and nothing really starts.
  for (const [name, service] of Object.entries({ SupportChat, ...userServices })) {
    vi.spyOn(service as { start(): void }, 'start').mockImplementation(() => void started.push(name))
  }
  // With an app id set for every row, the chat's absence in the last one comes from the shell
  // alone.
  TenantStore.tenantConfig = { intercomAppId: 'app' } as TenantConfig
  vi.spyOn(DesktopBridge, 'isEmbeddedInsideDesktop').mockReturnValue(isEmbedded)
  UserStore.user = isSignedIn ? ({ id: '7' } as User) : null
  await OrvantaLoader()
  expect(started).toEqual(expected)
})
