import { type ComponentType, PureComponent, type ReactElement } from 'react'
import { LegacyView, type ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import { LegacyViewRenderer, type LegacyViewRendererProps } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import type { PreviewClass } from './PreviewItem.ts'

/** A component that has the host show an older preview with this item. Each call gives another, which mounts afresh. */
export function withPreviewController(Host: ComponentType<LegacyViewRendererProps>, item: object, Preview: ViewClass) {
  return class PreviewController extends PureComponent<LegacyViewRendererProps> {
    override render() {
      return (
        <Host {...this.props} controller={Preview} onComponentDidLoad={(view: LegacyView) => view.loadResource(item)} />
      )
    }
  }
}

/** The element that previews an item, whichever kind of view the preview is. An older one takes `config` as its settings. */
export function previewElement(item: object, Preview: PreviewClass, props: object = {}): ReactElement {
  if (!isOlderView(Preview)) return <Preview {...props} itemData={item} />
  const Controller = withPreviewController(LegacyViewRenderer, item, Preview)
  return <Controller {...props} />
}

export const isOlderView = (Preview: PreviewClass): Preview is ViewClass => Preview.prototype instanceof LegacyView
