/*
 * Puts the remote link ahead of the session button in the header; the button shows its name and
 * status text only when the large-screen query matches.
 */
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { RemoteNavButton } from './RemoteNavButton.tsx'
import { SessionButtonWithModal } from './SessionButtonWithModal.tsx'

/** The class session's place in the main header. */
export default function HeaderSession() {
  const hasRoom = useMediaQuery(MEDIA_QUERIES.LARGE)
  return (
    <>
      <RemoteNavButton />
      <SessionButtonWithModal showMeta={hasRoom} />
    </>
  )
}
