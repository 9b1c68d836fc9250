import { observer } from 'mobx-react-lite'
import { useEffect, useId, useState } from 'react'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { QuickLinkBar } from './quick-links/QuickLinkBar.tsx'

/** The screen counts, not the window: a browser that fills half a screen keeps its quick links. */
const WIDE_SCREEN = '(min-device-aspect-ratio: 1/1) and (min-device-width: 650px)'

/** The way to the teaching tools, on screens with room for it. */
export const HomepageBanner = observer(function HomepageBanner() {
  const driveFolderID = useDriveFolder(UserStore.personId())
  const titleId = useId()
  if (!useMediaQuery(WIDE_SCREEN)) return null
  return (
    <nav className="ov-homepage-banner" aria-labelledby={titleId}>
      <h1 id={titleId}>{lang.homepage.banner.title}</h1>
      <QuickLinkBar driveFolderID={driveFolderID} />
    </nav>
  )
})

/** The id of the user's own folder; nothing until it is known, and for visitors, who have none. */
function useDriveFolder(personId: string | false | undefined): string | undefined {
  const [folder, setFolder] = useState<string>()
  useEffect(() => {
    if (!personId) return
    let isCurrent = true
    ResourceProviderService.getDriveMenu(true, undefined, false).then(
      ({ data }) => isCurrent && setFolder(data?.[0]?.orvantaDrives?.[0]?.id),
      // The links that need a folder stay disabled.
      () => undefined,
    )
    return () => {
      isCurrent = false
      setFolder(undefined)
    }
  }, [personId])
  return folder
}
