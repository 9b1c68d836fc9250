// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { FEATURES, ROSTER_TYPES } from '../constants/FEATURES.ts'
import { openTestPage } from '../rest/testPage.ts'
import { TenantSwitches } from './AppConfig.ts'
import { Tenant } from './TenantStore.ts'

// Follows the configuration from the back-end through `Tenant` into the switches. `initialize`
// logs a failure instead of rejecting, so an unanswered request would show here as an empty name.
test('the settings follow what the school says', async () => {
  await openTestPage()
  const tenant = new Tenant()
  await tenant.initialize()
  const config = new TenantSwitches()
  await config.init(tenant.tenantConfig)
  expect(config).toMatchObject({ name: 'Demo School', sockJSProtocols: ['websocket', 'xhr-streaming', 'xhr-polling'] })
  expect([config.isCloudEnabled(), config.hasBadges(), config.isParentServiceEnabled()]).toEqual([true, true, false])
  expect(tenant.collabServerUrl()).toMatch(/^http/)
  await expect(config.getProviders()).resolves.toEqual({ securityDetails: [] })
})

// One feature comes as a record and two as bare ids, and all end as ids. `getRosterTypes` filters
// that list, so CLOUD drops out and TEACHER stays ahead of SIS.
test('features become ids, and the kinds of class lists keep their order', async () => {
  const config = new TenantSwitches()
  const { TEACHER, SIS } = ROSTER_TYPES
  await config.init({ features: [{ id: TEACHER }, FEATURES.CLOUD, SIS], sockJSProtocols: [' websocket '] })
  expect(config.tenantFeatures).toEqual([TEACHER, FEATURES.CLOUD, SIS])
  expect(config.getRosterTypes()).toEqual([TEACHER, SIS])
  expect(config.sockJSProtocols).toEqual(['websocket'])
})

test.each([
  ['that cannot be had', () => Promise.reject(new Error('offline'))],
  ['that is missing', () => null],
])('a configuration %s leaves everything off', async (_, findTenant) => {
  const config = new TenantSwitches()
  // Switches something on first, so that the second `init` has to clear the old name and features
  // and not just leave the initial values. The three transports expected below are the defaults.
  await config.init({ displayName: 'Before', features: [FEATURES.CLOUD] })
  await config.init(findTenant())
  expect([config.name, config.isCloudEnabled(), config.sockJSProtocols.length]).toEqual(['', false, 3])
})
