import { isLocalMode } from '#foundation/boot/isLocalMode.ts'
import { onReconnect } from '#foundation/collab/onReconnect.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { entranceOf } from '#tenant-server/contract/paths.ts'

// A server that was started again may have another address for students.
onReconnect(() => void TenantStore.initialize())

/** The school as students' devices reach it, unless none does. */
export function schoolForStudents(): { studentUrl: string; localOnly: boolean } {
  const { studentUrl = location.origin, localOnly = false } = TenantStore.tenantConfig ?? {}
  return { studentUrl, localOnly }
}

/** Where students enter the class's code; empty where no other device reaches the school's server. */
export function studentEntrance(): string {
  if (isLocalMode()) return DesktopBridge.presenterSessionCallbackService?.getSessionState().studentEntrance ?? ''
  const { studentUrl, localOnly } = schoolForStudents()
  return localOnly ? '' : entranceOf(studentUrl)
}
