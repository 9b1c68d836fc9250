/*
 * Directs the inherited quick-add flow to a bank by building its target from currentNode.
 */
import type { CopyTarget } from '../../services/ActivityController.ts'
import { QuickAddPanel } from './QuickAddPanel.tsx'

/** Adds to a bank. */
export class ItemBankQuickAddPanel extends QuickAddPanel {
  declare currentNode?: { activityBankId?: string; objectId?: string }

  override get target(): CopyTarget | undefined {
    // The node's activityBankId wins; objectId serves when that is missing or empty.
    const activityBankId = this.currentNode?.activityBankId || this.currentNode?.objectId
    return activityBankId ? { activityBankId } : undefined
  }
}
