/*
 * Shows the results of a search and keeps the ticks as a draft until the owner is given them. The
 * draft starts from `selectedList`, follows each `onSelect` of the list, and leaves through
 * `onSearchDidSubmit`; going back or pressing Escape only calls `closePanel`. While the panel is
 * visible it holds the focus.
 */
import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { Button } from '../../elements/buttons/Button.tsx'
import { holdFocus } from './holdFocus.ts'
import { StandardsList, type StandardsSearchConfig } from './StandardsList.tsx'

export interface StandardsSearchResultsPanelProps {
  selectedList?: StandardItem[]
  searchConfig?: StandardsSearchConfig
  visible?: boolean
  /** Lies over the form that it stands in. */
  floating?: boolean
  wrapperCls?: string
  closePanel?: () => unknown
  onSearchDidSubmit?: (ticked: StandardItem[]) => unknown
}

/** The results of a search. It is no form of its own, as it mostly stands in its owner's. */
export function StandardsSearchResultsPanel(props: StandardsSearchResultsPanelProps) {
  const {
    selectedList = [],
    searchConfig,
    visible = false,
    floating,
    wrapperCls,
    closePanel,
    onSearchDidSubmit,
  } = props
  const element = useRef<HTMLDivElement>(null)
  // Compares by visibility and ids, such as "true a,b", so a new array with the same standards
  // doesn't wipe the ticks.
  const given = `${visible} ${idsOf(selectedList)}`
  const [ticks, setTicks] = useState({ given, newlySelected: selectedList })
  // Set while drawing, so React draws again before any child sees the old ticks. Opening the panel
  // anew also drops ticks that weren't submitted.
  if (ticks.given !== given) setTicks({ given, newlySelected: selectedList })
  const { newlySelected } = ticks

  // Reads the newest `closePanel` without being a dependency; otherwise a new callback from the
  // owner would release and take the focus again.
  const handleEscape = useEffectEvent(() => closePanel?.())
  // What `holdFocus` returns is the effect's clean-up, so hiding or unmounting the panel gives the
  // focus back.
  useEffect(() => (visible ? holdFocus(element.current!, () => handleEscape()) : undefined), [visible])

  const { labels, formPanels } = lang.elementPropertiesComponents
  return (
    <div
      ref={element}
      className={clsx(
        'ov-form ov-properties-panel ov-standards-search-results-panel',
        visible ? 'active' : 'inactive',
        floating && 'mod-floating',
        wrapperCls,
      )}
      hidden={!visible}
    >
      <div className="ov-properties-panel__content">
        {visible && (
          <StandardsList
            wrapperCls="ov-standards-search-results-panel__list"
            searchConfig={searchConfig}
            selectedList={newlySelected}
            onSelect={(ticked) => setTicks({ given, newlySelected: ticked })}
          />
        )}
      </div>
      <div className="ov-properties-panel__inner-actions">
        <Button
          wrapperCls="ov-form-element"
          icon="p-icon-angle-left"
          text={labels.back}
          action={() => closePanel?.()}
        />
        <Button
          wrapperCls="ov-form-element"
          icon="p-icon-check"
          text={formPanels.selectStandardsLabel}
          disabled={idsOf(newlySelected) === idsOf(selectedList)}
          action={() => onSearchDidSubmit?.(newlySelected)}
        />
      </div>
    </div>
  )
}

/**
 * The order counts: "a,b" and "b,a" are different, both for the reset above and for the submit
 * button.
 */
const idsOf = (standards: StandardItem[]) => String(standards.map(({ id }) => id))
