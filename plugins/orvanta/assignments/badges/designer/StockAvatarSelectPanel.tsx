/*
 * Loads the addresses of the stock pictures and shows them as a list to choose from. The choice is
 * marked here and reported to the caller at once, without a step to confirm it.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { EmptyContainer } from '#ui-kit/elements/states/EmptyContainer.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { BadgeImageList } from './BadgeImageList.tsx'

/**
 * The service is imported when the list is loaded, so its module is not pulled in with this one.
 */
async function loadAddresses(): Promise<string[]> {
  const { ProfileService } = await import('#marketplace/publishing/ProfileService.ts')
  return ProfileService.getStockAvatarList()
}

/** The school's stock pictures, of which a user takes one as her own. */
export function StockAvatarSelectPanel({ onSelected }: { onSelected?: (address: string) => unknown }) {
  const { value: addresses, hasFailed, failure, reload } = useLoaded('stock', loadAddresses)
  const [selectedId, setSelectedId] = useState<string>()
  // Has to come before the check for addresses, or a failed load would show nothing and offer no
  // retry.
  if (hasFailed) return <ListFailure failure={failure} onRetry={reload} />
  if (!addresses) return null
  // The address serves as the id and is what `onSelected` receives, without the `Environment.url`
  // that the image needs in front.
  const images = addresses.map((id, index) => ({
    id,
    url: Environment.url + id,
    name: stringFormat(lang.badge.builder.imageSelect.stockPicture, index + 1),
  }))
  const handleSelect = ({ id }: { id: string }) => {
    setSelectedId(id)
    onSelected?.(id)
  }
  return (
    <div className="badge-image-select-panel-wrapper">
      {images.length === 0 ? (
        <EmptyContainer />
      ) : (
        <BadgeImageList className="resources thumb" images={images} selectedId={selectedId} onSelect={handleSelect} />
      )}
    </div>
  )
}
