/*
 * Draws a link to the presentation route, only on a phone and only while the session state yields
 * such a route; as an observer it follows that state.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { findPresentationRoute } from '../session/presenterRoute.ts'
import { ClassSessionStore } from '../session/store/ClassSessionStore.ts'

/** Makes a phone the remote control of what the teacher's session presents. */
export const RemoteNavButton = observer(function RemoteNavButton({ wrapperCls }: { wrapperCls?: string }) {
  const isSmall = useMediaQuery(DEVICE_QUERIES.PHONE)
  const route = findPresentationRoute(ClassSessionStore.sessionState)
  if (!isSmall || !route) return null
  // Only the first # is changed: a route such as a#b#c would become a#!b#c.
  return (
    <a className={clsx('button button-secondary nav-button', wrapperCls)} href={route.replace('#', '#!')}>
      {lang.tws.header.remote}
    </a>
  )
})
