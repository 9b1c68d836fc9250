import '../class-page.css'
import type { ReactNode } from 'react'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { ModuleLayout } from '#ui-kit/legacy/layouts/ModuleLayout.tsx'

/** The columns beside the class tree. What is rendered into them ends with them. */
export class ClassModule extends ModuleLayout {
  override get elementCls(): string {
    return `${super.elementCls} ov-class-view`
  }

  override afterRender(): void {
    super.afterRender()
    this.focusColumn(this.COLUMNS.MIDDLE!)
  }

  protected renderTitle(title: () => string): void {
    void this.renderTop(
      viewOf(() => (
        <header className="ov-class-header">
          <h1>{title()}</h1>
        </header>
      )),
    )
  }
}

/** Components as a view that a column can hold. */
export const viewOf = (draw: () => ReactNode): LegacyView => new LegacyView({ _tplContent: draw })
