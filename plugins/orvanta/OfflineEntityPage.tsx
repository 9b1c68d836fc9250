import { useEffect, useState } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'

interface Entity {
  name?: string
  title?: string
  [member: string]: unknown
}

interface EntityAccess {
  load(containerFolder: string): Promise<Entity>
  exit(containerFolder: string): unknown
}

/** The shell opens these pages, and always with its services. */
const { lessonService, activityService } = DesktopBridge

const activities: EntityAccess = {
  async load(containerFolder) {
    const { activity } = (await activityService!.getActivityById(containerFolder)) as { activity: Entity }
    return activity
  },
  exit: (activityContainerFolder) => activityService!.exitBuilder({ activityContainerFolder }),
}

export const OfflineActivityPage = entityPage(activities)

/** Stands in for the builder of a file that the desktop shell has opened: what it is called, and a way out. */
function entityPage({ load, exit }: EntityAccess) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each route
  return function OfflineEntityPage({ config, params }: RouteProps) {
    const [containerFolder = ''] = params
    const { name } = config as { name: string }
    const [entity, setEntity] = useState<Entity>()
    useEffect(() => {
      load(containerFolder).then(setEntity, (error) => lessonService!.handleLessonLoadError(error))
    }, [containerFolder])
    if (!entity) return null
    return (
      <main className="empty-state vertical-center">
        <span className="p-icon-puzzle-piece" aria-hidden="true" />
        <h1>{entity.name || entity.title || name}</h1>
        <p dir="auto">{lang.core.missingPage}</p>
        <button type="button" className="button button-primary" onClick={() => exit(containerFolder)}>
          {lang.core.header.exit}
        </button>
      </main>
    )
  }
}
