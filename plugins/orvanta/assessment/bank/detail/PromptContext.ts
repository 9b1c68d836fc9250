import { createContext } from 'react'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'

/** Shows a panel as a flyout over the page, until the panel is done. */
export const PromptContext = createContext<(panel: LegacyView) => void>(() => {})
