/*
 * Gives cards one table through which they reach components and loaders of other areas, such as
 * polls, document previews, instruments and learning activities. What is imported at the top is
 * types, apart from lazyPart, and the areas themselves are named only inside import() calls. A
 * static import of one of them would load that area together with every card. Components go
 * through lazyPart, while plain functions await their module themselves, so their callers get
 * promises.
 */
import type { ComponentType, Ref } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import type { SubscriptionServices } from '../views/CardSubscriptionPreview.tsx'
import type { InstrumentProps } from '../views/CardTool.tsx'
import type { DocumentViewerProps } from '../views/DocumentComponentView.tsx'
import type { LearnerToolbarProps } from './LearnerCardView.tsx'
import type { RendererProps } from './renderers/CardRendererFactory.ts'
import type { Photographable } from './ViewProps.ts'

export interface ActivityProps extends Size {
  data: object
}

interface ActivityPlayerProps extends ActivityProps {
  disableOnStart: boolean
  onChange(): void
  /**
   * Lets the owner ask the player for a picture. requestScreenshot is optional there, so check for
   * it before a call.
   */
  ref?: Ref<Photographable>
}

interface Guests {
  PollingCard: ComponentType<RendererProps>
  PollingThumbnailCard: ComponentType<RendererProps>
  /** By tool type. */
  instruments: Record<string, ComponentType<InstrumentProps>>
  LearnerToolbar: ComponentType<LearnerToolbarProps>
  DocumentViewer: ComponentType<DocumentViewerProps>
  ActivityPlayer: ComponentType<ActivityPlayerProps>
  ActivityThumbnail: ComponentType<ActivityProps & { isListed?: boolean }>
  /** An activity's data, with the addresses of its pictures filled in. */
  loadActivity(id: string, baseAddress: string, lessonFolder?: string): Promise<object>
  loadSubscriptions(): Promise<SubscriptionServices>
}

/** What cards show of other areas. Each is fetched when a card first needs it. */
export const guests: Guests = {
  PollingCard: lazyPart(() => import('#presenter/polls/card/PollingCard.tsx')),
  DocumentViewer: lazyPart(() => import('#drive/previews/CardDocumentViewer.tsx')),
  // Hands over the module's export, not the module. If the import fails, the caller's promise
  // rejects.
  loadSubscriptions: async () => (await import('#drive/subscriptions/cardSubscriptions.ts')).cardSubscriptions,
  PollingThumbnailCard: lazyPart(() => import('#presenter/polls/results/PollingThumbnailCard.tsx')),
  instruments: {
    calculator: lazyPart(() => import('#builder/calculator/Calculator.tsx')),
    compass: lazyPart(() => import('#builder/instruments/Compass.tsx')),
    protractor: lazyPart(() => import('#builder/instruments/Protractor.tsx')),
    ruler: lazyPart(() => import('#builder/instruments/Ruler.tsx')),
    setSquare: lazyPart(() => import('#builder/instruments/SetSquare.tsx')),
  },
  ActivityPlayer: lazyPart(async () => ({
    default: (await import('#activities/player/ScaledActivityPlayer.tsx')).ScaledActivityPlayer,
  })),
  ActivityThumbnail: lazyPart(async () => ({
    default: (await import('#activities/player/LearningActivityThumbnail.tsx')).LearningActivityThumbnail,
  })),
  // Passes its arguments on unchanged, so an omitted lessonFolder stays omitted. A failed import
  // and a failed load both reject the one promise.
  loadActivity: async (...source) => (await import('#activities/player/loadActivity.ts')).loadActivity(...source),
  LearnerToolbar: lazyPart(() => import('#classes/learner/toolbars/LessonLearnerToolbar.tsx')),
}
