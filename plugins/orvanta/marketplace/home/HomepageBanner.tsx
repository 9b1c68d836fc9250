import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useId } from 'react'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { QuickLinkBar } from './quick-links/QuickLinkBar.tsx'

/**
 * The screen counts, not the window: a browser that fills half a screen keeps its quick links. Some tablets always name
 * their screen as it is held upright, and only the page tells that they lie on their side.
 */
const WIDE_SCREEN = '(min-device-aspect-ratio: 1/1), (orientation: landscape) and (min-width: 960px)'

/** The way to the teaching tools, on screens with room for it. */
export const HomepageBanner = observer(function HomepageBanner() {
  const driveFolderID = useDriveFolder(UserStore.personId())
  const titleId = useId()
  const isWide = useMediaQuery(WIDE_SCREEN)
  const isPhone = useMediaQuery(DEVICE_QUERIES.PHONE)
  const title = lang.homepage.banner.title
  if (!isWide || isPhone) return <h1 className="ov-hidden-label">{title}</h1>
  return (
    <nav className={clsx('ov-homepage-banner', UserStore.personId() && 'mod-daily')} aria-labelledby={titleId}>
      <h1 id={titleId}>{title}</h1>
      <QuickLinkBar driveFolderID={driveFolderID} />
    </nav>
  )
})

/** The id of the user's own folder; nothing until it is known, and for visitors, who have none. */
function useDriveFolder(personId: string | false | undefined): string | undefined {
  const { value } = useLoaded(personId || undefined, () =>
    personId ? ResourceProviderService.getDriveMenu(true, undefined, false) : undefined,
  )
  return value?.data?.[0]?.orvantaDrives?.[0]?.id
}
