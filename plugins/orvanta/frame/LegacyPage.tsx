import { BundlePage } from '#foundation/routing/BundlePage.tsx'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'

interface LegacyPageProps {
  load: () => Promise<unknown>
  /** The options of the view. */
  config?: object
}

/** Hosts a page of the older views, the default export of what `load` fetches. */
export function LegacyPage({ load, config }: LegacyPageProps) {
  return <BundlePage load={load} props={{ config }} onLoad={toPage} />
}

function toPage(loaded: unknown) {
  const { default: controller } = loaded as { default: ViewClass }
  return ({ config }: Pick<LegacyPageProps, 'config'>) => (
    <LegacyViewRenderer wrapperCls="legacy-page-container" controller={controller} config={config} />
  )
}
