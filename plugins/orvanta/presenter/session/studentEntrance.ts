import { TenantStore } from '#foundation/users/TenantStore.ts'
import { entranceOf } from '#tenant-server/contract/paths.ts'

/** Where students enter the class's code; empty where no other device reaches the school's server. */
export function studentEntrance(): string {
  const { studentUrl = location.origin, localOnly } = TenantStore.tenantConfig ?? {}
  return localOnly ? '' : entranceOf(studentUrl)
}
