/*
 * Lists the marketplace items of a profile's author under a heading with their name and the total.
 * The list component calls search for its pages, and each answer also tells this component whether
 * to show at all.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { UserNameFormatter } from '#marketplace/home/UserNameFormatter.ts'
import { StorefrontItemList } from '#marketplace/storefront/StorefrontItemList.tsx'
import { StorefrontService } from '#marketplace/storefront/StorefrontService.ts'
import type { PublicProfile } from './PublicProfileService.ts'

/** What somebody has in the marketplace; nothing at all where that is nothing. */
export function ProfilePublishedItems({ profile }: { profile: PublicProfile }) {
  const [isEmpty, setIsEmpty] = useState(false)
  // Must stay below useState, since React needs the same hooks in every render.
  if (isEmpty) return null
  const name = UserNameFormatter.getAppropriateUserName(UserNameFormatter.locationTypes.PUBLICPROFILE, profile)
  const search = async (pageNumber: number, pageSize: number) => {
    const list = await StorefrontService.searchByAuthor(profile.globalId ?? '', pageNumber, pageSize)
    // Looks at the total and not at the page, so an empty page of a longer list doesn't hide the
    // section.
    setIsEmpty(list.totalElements === 0)
    return list
  }
  return (
    <section className="item-children">
      <StorefrontItemList
        dataService={search}
        heading={(total) => `${lang.publicProfile.publishedItemsListHeading} ${name} (${total})`}
        showWithoutScrolling
      />
    </section>
  )
}
