import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'

/** Hosts a page of the older views. */
export function LegacyPage({ load, props }: { load: () => Promise<unknown>; props?: object }) {
  return <LegacyViewRenderer wrapperCls="legacy-page-container" load={load} {...props} />
}
