/*
 * Converts the builder's form into player data, once, and plays it in a cover that onExit closes.
 */
import { useState } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { useCover } from '#foundation/routing/useCover.ts'
import { convertFromBuilder } from '../../document/builderForm.ts'
import { addImageUrls } from '../../document/pictureAddresses.ts'
import type { ActivityForm } from './ActivityHome.ts'

/**
 * The dynamic import fetches the player only when a preview asks for it, and its named export is
 * passed on as the default.
 */
const load = async () => ({ default: (await import('../../player/ScaledActivityPlayer.tsx')).ScaledActivityPlayer })

/** Plays the activity as it was when the preview began. */
export function ActivityPreview({ entity, onExit }: { entity: ActivityForm; onExit: () => unknown }) {
  useCover(true, onExit)
  const [data] = useState(() => addImageUrls({ ...convertFromBuilder(entity), theme: entity.blob?.theme ?? 'BLUE' }))
  return (
    <div className="ov-activity-preview">
      <Bundle load={load} props={{ data }} />
    </div>
  )
}
