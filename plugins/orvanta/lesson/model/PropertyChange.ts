import type { Component } from './Component.ts'

export interface PropertyChange {
  /** The levels are joined by "."; a list's elements are named by their index. */
  property: string
  /** Missing when the property was removed. */
  value?: unknown
  /** Missing when the property was added. */
  old?: unknown
}

interface Change<Changes> {
  component: Component
  componentId: string
  changes: Changes
}

/** Style changes come as the only element of a list, blob changes bare. */
export type StyleChange = Change<{ styles: [PropertyChange[]] }>
export type BlobChange = Change<{ blob: PropertyChange[] }>
/** @public */
export type ComponentChange = StyleChange | BlobChange
