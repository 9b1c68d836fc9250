import type { ReactNode } from 'react'

/** Tells a layout in which of its panes the children stand. */
export const PaneSlot = ({ children }: { layoutRole: string; children: ReactNode }) => children
