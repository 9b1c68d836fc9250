import type { Component } from './Component.ts'

/** The components by the names that groups have for them. */
export function nameComponents(components: readonly Component[]): Map<string | undefined, Component> {
  const named = new Map<string | undefined, Component>()
  for (const component of components) {
    for (const name of [component.blob?.transientId, component.id]) if (!named.has(name)) named.set(name, component)
  }
  return named
}
