/*
 * Loads the ten resources that a search of the drive puts first and presents the one that is
 * pressed to the active class. Loading, failure, an empty result and a filled list each have a
 * body of their own, all inside the same panel layout. A press locks the list, hands the resource
 * to the store and unlocks the list when the store has finished or failed.
 */
import { useState } from 'react'
import { type ResourceItem, ResourceListService } from '#drive/services/ResourceListService.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { OpenClassPanelLayout } from '#ui-kit/layout/OpenClassPanelLayout.tsx'
import { showSessionFailure } from '../../session/sessionFailures.ts'
import type { ClassSessionStore } from '../../session/store/ClassSessionStore.ts'
import { TryAgain } from '../TryAgain.tsx'
import { OVOCMResourceList } from './OVOCMResourceList.tsx'
import { OVOCMRecentlyInDriveEmptyState, OVOCMRecentlyInDriveListQuickLinks } from './quickLinks.tsx'

/**
 * The object types are the keys that `OVOCMResourceList` has a kind for. A type added only here
 * would be listed without a word for what it is.
 */
const RECENT = {
  pageSize: 10,
  sortDirection: 'DESC',
  filter: {
    allDrive: true,
    excludeProtected: false,
    includeLBA: true,
    includeNonLbaLesson: true,
    objectTypes: ['LESSON', 'LEARNINGACTIVITY', 'ASSESSMENT'],
  },
}

/** What the teacher has worked on last, to be presented to the connected class with one press. */
export function RecentlyInDriveWithStore({ store }: { store: ClassSessionStore }) {
  // `found` is `undefined` until there is a result, which is different from an empty array: the
  // first shows the spinner, the second the empty state.
  const {
    value: found,
    hasFailed,
    reload,
  } = useLoaded('', async () => (await ResourceListService.searchDrive(RECENT)).data)
  const [isDelivering, setIsDelivering] = useState(false)

  const handleResourceClick = async (resource: ResourceItem) => {
    // Locks all rows until the outcome is known, so that a second press cannot start another
    // presentation on top of the first.
    setIsDelivering(true)
    // A teacher who lets the running activity go on gives no reason, and needs no notice.
    await store.presentWithActiveClass({ ...resource }).catch((reason) => reason && showSessionFailure(reason))
    // Reached after a failure too, because the rejection has been caught above. Otherwise the list
    // would stay locked.
    setIsDelivering(false)
  }
  // The order matters. Failure is looked at first, since after a failed first load there is no
  // value either, and the spinner would turn for good.
  const showBody = () => {
    if (hasFailed) return <TryAgain text={lang.presenter.error.recentResources} onClick={reload} />
    if (!found) return <LoadingSpinner />
    if (found.length === 0) return <OVOCMRecentlyInDriveEmptyState />
    return (
      <>
        <OVOCMResourceList resources={found} disabled={isDelivering} onResourceClick={handleResourceClick} />
        <OVOCMRecentlyInDriveListQuickLinks />
      </>
    )
  }
  // Only a result that is known to be empty changes the title. While loading and after a failure
  // the usual one stands.
  const { hasResources, empty } = lang.elementOpenClass.myResources.titles
  return (
    <OpenClassPanelLayout
      wrapperCls="ov-ocm-recently-in-drive"
      Title={<h3 className="ov-ocm-panel-header__title">{found?.length === 0 ? empty : hasResources}</h3>}
      BodyUI={showBody()}
    />
  )
}
