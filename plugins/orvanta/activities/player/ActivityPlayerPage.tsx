/*
 * Plays the activity whose id is the route's first parameter, in a layout that is drawn at once.
 * The game joins it when useLoaded has the data, and a failed load adds a notice whose button
 * calls reload.
 */
import type { ReactNode } from 'react'
import { PageMark } from '#foundation/components/PageMark.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ActivityNotice } from './ActivityNotice.tsx'
import { ActivityPlayerHeader } from './ActivityPlayerHeader.tsx'
import { loadActivity } from './loadActivity.ts'
import { ScaledActivityPlayer } from './ScaledActivityPlayer.tsx'

export default function ActivityPlayerPage({ params: [id = ''] }: Pick<RouteProps, 'params'>) {
  const { value: data, hasFailed, reload } = useLoaded(id, () => loadActivity(id))
  // The key gives another id a new player. ScaledActivityPlayer keeps its sizes and whether it has
  // a game in state, and these would otherwise carry over to the next activity.
  return (
    <PlayerPageLayout title={data?.name}>
      {data && <ScaledActivityPlayer key={id} data={data} takesFocus />}
      {hasFailed && (
        <ActivityNotice text={lang.activity.player.loadFailed}>
          <Button text={lang.core.loadFailure.retry} action={reload} />
        </ActivityNotice>
      )}
    </PlayerPageLayout>
  )
}

/** The whole window for a game, below a header whose exit leads to the drive. */
function PlayerPageLayout({ title, children }: { title?: string; children: ReactNode }) {
  // Inside the PPT plugin there is no header, and so no exit from here either.
  return (
    <div className="activity-player-wrapper">
      <PageMark name="shows-class" />
      {!orVantaAppQuery.isPptPlugin() && (
        <ActivityPlayerHeader title={title} onExit={() => AppRouter.replace('/drive')} />
      )}
      <main className="activity-content">{children}</main>
    </div>
  )
}
