import { Children, isValidElement, type ReactElement, type ReactNode } from 'react'

/** A layout's children by their `layoutRole`, in the given order. Empty ones and those without a known role are left out. */
export function bySlot<Role extends string>(
  children: ReactNode,
  roles: Record<string, Role>,
): Record<Role, ReactElement[]> {
  const slots = Object.fromEntries(Object.values(roles).map((role) => [role, []])) as unknown as Record<
    Role,
    ReactElement[]
  >
  for (const child of Children.toArray(children)) {
    if (isValidElement<{ layoutRole?: Role }>(child)) slots[child.props.layoutRole as Role]?.push(child)
  }
  return slots
}
