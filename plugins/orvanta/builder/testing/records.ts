/*
 * Builds component and card records for tests from a few defaults, any of which the last argument,
 * `more`, can replace.
 */
import type { Component } from '#lesson/model/Component.ts'
import type { Card } from '#lesson/model/Lesson.ts'

export function component(id: string, type = 'shape', more: Partial<Component> = {}): Component {
  return { id, type, styles: {}, blob: {}, ...more }
}

export function card(id: string, more: Partial<Card> = {}): Card {
  return { id, type: 'TEACHER', visible: true, styles: {}, components: [], ...more }
}
