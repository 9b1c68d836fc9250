import './previews.css'
import type { ComponentType } from 'react'
import { STOREFRONT_CONSTANTS } from '../storefront/STOREFRONT_CONSTANTS.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { ActivityListPreview } from './ActivityListPreview.tsx'
import { FlipchartListPreview } from './FlipchartListPreview.tsx'
import { LessonListPreview } from './LessonListPreview.tsx'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import {
  ActivityImageListPreview,
  AssessmentListPreview,
  LearningPackListPreview,
  ResourcePackListPreview,
  SmartNotebookListPreview,
  WebPageImageListPreview,
} from './pictures.tsx'
import { DocumentListPreview, ImageListPreview, VideoListPreview } from './resources.tsx'
import { WebPageListPreview } from './WebPageListPreview.tsx'

type ListPreview = ComponentType<ListPreviewProps>

const LIST_PREVIEWS: Record<string, ListPreview> = {
  lesson: LessonListPreview,
  assessment: AssessmentListPreview,
  activity: ActivityListPreview,
  learningpack: LearningPackListPreview,
  'resource-pack': ResourcePackListPreview,
  'smart-notebook': SmartNotebookListPreview,
  flipchart: FlipchartListPreview,
  document: DocumentListPreview,
  powerpoint: DocumentListPreview,
  pdf: DocumentListPreview,
  image: ImageListPreview,
  'video-file': VideoListPreview,
  'web-page': WebPageListPreview,
  'three-d-model': ActivityImageListPreview,
  simulation: ActivityImageListPreview,
  'graph-calculator': ActivityImageListPreview,
  'augmented-reality': ActivityImageListPreview,
}

/** Which component draws a marketplace item. */
export const ListPreviewRegistry = {
  /** The thumbnail for lists. Kinds without one of their own show the picture that the author chose. */
  listPreview({ objectType = '' }: StoreItem): ListPreview {
    const kinds: Record<string, string> = STOREFRONT_CONSTANTS.OBJECT_TYPES
    return LIST_PREVIEWS[kinds[objectType.toLowerCase()] ?? ''] ?? WebPageImageListPreview
  },
}
