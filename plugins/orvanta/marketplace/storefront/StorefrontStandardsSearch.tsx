import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { StandardsPanel } from '#ui-kit/pickers/standards/StandardsPanel.tsx'

export interface StorefrontStandardsSearchProps {
  standards: StandardItem[]
  onStandardsSearchSubmit: (standards: StandardItem[]) => unknown
  onStandardsSearchCancel: () => unknown
}

/** Takes the grid's place while the user looks for standards. Nothing is filtered before they submit. */
export default function StorefrontStandardsSearch(props: StorefrontStandardsSearchProps) {
  const { standards, onStandardsSearchSubmit, onStandardsSearchCancel } = props
  const [chosen, setChosen] = useState(standards)
  const actions = [
    {
      id: 'submit',
      icon: 'p-icon-search',
      text: lang.core.resource.searchBtnTooltip,
      // It searches for products by the chosen standards. With none it would only drop the words of the search below.
      enabled: () => chosen.length > 0 || standards.length > 0,
    },
    { id: 'cancel', icon: 'p-icon-times', text: lang.core.lessonBuilder.toolbar.theme.cancelLbl },
  ]
  return (
    <div className="storefront-component storefront-standards-search">
      <div className="search-filters storefront-standards-search-inner ov-card">
        <PanelContainer
          title={lang.storefront.searchFilters.standardsSearchHeader}
          actions={actions}
          onActionDidClick={(_, { id }) =>
            id === 'submit' ? onStandardsSearchSubmit(chosen) : onStandardsSearchCancel()
          }
        >
          <StandardsPanel
            initialSelectedStandards={standards}
            onFormChange={({ selectedStandardsList }) => setChosen(selectedStandardsList)}
          />
        </PanelContainer>
      </div>
    </div>
  )
}
