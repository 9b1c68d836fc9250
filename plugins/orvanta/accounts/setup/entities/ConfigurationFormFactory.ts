/*
 * Picks the form class by the item's objectType and constructs it; the item wins over one among
 * the options.
 */
import type { ItemKind } from './configItems.ts'
import { PerformanceBandForm } from './PerformanceBandForm.tsx'
import { RoleForm } from './RoleForm.tsx'
import { UserDetailsForm } from './UserDetailsForm.tsx'

const FORMS = { USER: UserDetailsForm, ROLE: RoleForm, PERFORMANCE_BAND: PerformanceBandForm }

export const ConfigurationFormFactory = {
  create: (item: ItemKind & { id: string }, options: object = {}) => new FORMS[item.objectType]({ ...options, item }),
}
