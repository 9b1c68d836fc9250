/*
 * Edits the name of a role and the permissions it grants, shown as check boxes by group. Before
 * the fields are drawn, complete reads the groups and, for an existing role, the stored record.
 * The groups are kept beside the item and are not part of it; grants and toggle compare them by id
 * with the permissions in the item.
 */
import type { ReactNode } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import type { Permission, PermissionGroup, RoleRecord } from '#tenant-server/contract/setup.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { Check } from '../page/parts.tsx'
import { ConfigurationForm } from './ConfigurationForm.tsx'
import { inPlainWords } from './configItems.ts'
import { EntityAdminService } from './EntityAdminService.ts'

type Role = Pick<RoleRecord, 'id' | 'apiType'> & Partial<RoleRecord>

/** Makes or changes a role: its name, and its permissions by group. */
export class RoleForm extends ConfigurationForm<Role> {
  declare groups: PermissionGroup[]

  protected get title(): string {
    const { tree, permissions } = this.lang.config
    return this.isNew ? tree.newRoleLbl : permissions.labels.editRole
  }

  protected async complete(item: Role): Promise<Role> {
    const [stored, groups] = await Promise.all([
      this.isNew ? undefined : EntityAdminService.getEntityById<RoleRecord>(item.id, item.apiType),
      EntityAdminService.getAllPermissions(),
    ])
    // Must be set before the item is returned, since _fields and toggle read the groups without
    // checking that they exist.
    this.groups = groups
    // The stored role is spread last and wins over the listed item and the defaults; for a new
    // role it is undefined and adds nothing.
    return { name: '', permissions: [], ...item, ...stored }
  }

  protected isSound(): boolean {
    return Boolean(this.item.name?.trim())
  }

  protected _fields(): ReactNode {
    const { labels, validation } = this.lang.config.permissions
    const groupNames: Record<string, string> = this.lang.config.permissions.groups
    // A fixed role shows its name in the user's language and can't be renamed; an editable one
    // shows the raw name, so that no translation is saved in its place.
    const { name = '', isFixed } = this.item
    return (
      <>
        <TextField
          label={labels.roleName}
          maxLength={100}
          readOnly={isFixed}
          hint={isFixed ? this.lang.config.details.fixedRole : undefined}
          value={isFixed ? builtInName(name) : name}
          error={this.wasSubmitted && !this.isSound() ? validation.roleName : undefined}
          onChange={(text) => this.change({ name: text })}
        />
        {this.groups.map((group) => (
          <fieldset key={group.id} className="ov-setup-group">
            <legend>{groupNames[group.id] ?? group.name}</legend>
            {inPlainWords(group.permissions).map((permission) => (
              <Check
                key={permission.id}
                label={permission.name}
                checked={this.grants(permission)}
                onChange={() => this.toggle(permission)}
              />
            ))}
          </fieldset>
        ))}
      </>
    )
  }

  private grants({ id }: Permission): boolean {
    return Boolean(this.item.permissions?.some((permission) => permission.id === id))
  }

  private toggle({ id }: Permission): void {
    const all = this.groups.flatMap(({ permissions }) => permissions)
    // Keeps a permission when exactly one of the two holds: it is granted now, or it is the one
    // toggled. With a and b granted, toggling b leaves a, and toggling c gives a, b and c. The
    // list is rebuilt from the groups, so it takes their order and their own names, not the
    // translated ones on the check boxes.
    this.change({ permissions: all.filter((permission) => this.grants(permission) !== (permission.id === id)) })
  }
}
