/*
 * Fits the shared search input to the storefront: edits go to one callback, submitted texts to
 * another, and clearing submits an empty text if `searchString` held something. With "water" in
 * it, clearing starts a search for an empty text; with an empty or absent `searchString` it starts
 * none.
 */
import { useId } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { SearchInput } from '#ui-kit/elements/SearchInput.tsx'

interface StorefrontSearchBoxProps {
  /** Left out, the box keeps its own text. */
  searchString?: string
  /**
   * Optional, since a box that keeps its own text needs no owner to follow the typing.
   */
  onSearchDidChange?: (text: string) => unknown
  onSearchButtonDidClick: (text: string) => unknown
  /** Left out, standards can't be searched. */
  onStandardsSearchButtonDidClick?: () => unknown
}

export function StorefrontSearchBox(props: StorefrontSearchBoxProps) {
  const { searchString, onSearchDidChange, onSearchButtonDidClick, onStandardsSearchButtonDidClick } = props
  const texts = lang.storefront.search
  return (
    <search className="ov-storefront-search">
      <SearchInput
        id={useId()}
        label={texts.valuePropTxt}
        placeholder={texts.placeholderTxt}
        hideLabel
        alwaysSubmittable
        value={searchString}
        onChange={(text) => onSearchDidChange?.(text)}
        onSubmit={onSearchButtonDidClick}
        clearAction={() => searchString && onSearchButtonDidClick('')}
      />
      {onStandardsSearchButtonDidClick && (
        <Button icon="p-icon-list-ol" text={texts.standardsBtn} action={() => onStandardsSearchButtonDidClick()} />
      )}
    </search>
  )
}
