import type { ReactNode } from 'react'
import { SetupListView } from '../page/SetupListView.tsx'
import type { SetupNode } from '../SETUP_CONSTANTS.ts'
import { MarketplaceReviewSection } from './MarketplaceReviewSection.tsx'

/** The products that users have flagged. All happens in the rows, so nothing stands beside the list. */
export class MarketplaceReviewModule extends SetupListView {
  override init(options: object): void {
    super.init({ hideRightColumn: true, ...options })
  }

  protected override _listContent({ key, type }: SetupNode): ReactNode {
    return <MarketplaceReviewSection key={key} type={type} />
  }
}
