// Kept for its names: nothing in the product uses this file.

import { ActionPanel } from '#ui-kit/legacy/layouts/ActionPanel.tsx'

/** The bare frame of a review, for an owner that brings the content. */
export class StandardDetailView extends ActionPanel {
  override init(options: object): void {
    const actionSet = {
      CLOSE: { actionIcon: 'times', actionText: this.lang.elementModal.closeLabel, handler: () => this.close() },
    }
    super.init({ title: this.lang.standards.detail.titleLbl, item: {}, actionSet, ...options })
  }
}
