/*
 * Chooses the view for an item and builds the element that shows it. A request for an element
 * first sorts out subscription items that need a sign-in or are packs; the others go through the
 * lookup by object type, and its result is handed on to be built. The lookup and the building can
 * also be called on their own. An item whose type has no view gives undefined, so callers must be
 * ready for nothing.
 */
import type { ReactElement } from 'react'
import { COMPONENT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { type ComponentType, isOfKind, objectTypesOf } from '../services/componentTypes.ts'
import { SubscriptionResourceView } from '../subscriptions/SubscriptionResourceView.tsx'
import { ConvertedPageViewer } from './ConvertedPageViewer.tsx'
import { DriveNotebookPreview } from './DriveNotebookPreview.tsx'
import { DriveLessonFullPreview } from './LessonCardPlayer.tsx'
import { DriveLearningPackPreview } from './listPreviews.tsx'
import { DriveAudioPreview, DriveFlashPreview, DriveImagePreview, DriveVideoPreview } from './mediaPreviews.tsx'
import type { PreviewClass, PreviewItem } from './PreviewItem.ts'
import { DriveRubricPreview, RubricFullPreview } from './rubricPreviews.tsx'
import * as tabbed from './tabbedKinds.tsx'
import * as web from './webPreviews.tsx'
import { isOlderView, previewElement } from './withPreviewController.tsx'

/** By kind of item, in the order of looking up. */
const PREVIEWS = new Map<ComponentType, PreviewClass>([
  ['IMAGE', DriveImagePreview],
  ['AUDIO', DriveAudioPreview],
  ['VIDEO', DriveVideoPreview],
  ['WEBPAGE', web.DriveWebPagePreview],
  ['DOCUMENT', ConvertedPageViewer],
  ['LESSON', tabbed.DriveLessonPreview],
  ['ASSESSMENT', tabbed.DriveAssessmentPreview],
  ['ASSIGNMENT', tabbed.DriveAssignmentPreview],
  ['WIDGET', web.DriveWidgetPreview],
  ['FLIPCHART', tabbed.DriveFlipchartPreview],
  ['ACTIVITYBANK', tabbed.DriveItemBankPreview],
  ['NOTEBOOK', DriveNotebookPreview],
  ['FLASH', DriveFlashPreview],
  ['SHAREDCATEGORY', tabbed.DriveSharedCategoryPreview],
  ['BEHAVIORAL_BADGE', tabbed.DriveBadgePreview],
  ['RUBRIC', DriveRubricPreview],
  ['LEARNING_ACTIVITY', tabbed.DriveLearningActivityPreview],
  ['SCRIBORA', tabbed.DriveScriboraPreview],
  ['AS3A', tabbed.DriveScriboraPreview],
  ['AS4A', tabbed.DriveScriboraPreview],
  ['SMARTNOTEBOOK', tabbed.DriveSmartNotebookPreview],
  ['SMART_NOTEBOOK', tabbed.DriveSmartNotebookPreview],
  ['LEARNING_PACK', DriveLearningPackPreview],
  ['LEARNINGPACK', DriveLearningPackPreview],
  ['EXCEL', ConvertedPageViewer],
  ['THREE_D_MODEL', web.DriveThreeDModelPreview],
  ['SIMULATION', web.DriveSimulationPreview],
  ['GRAPH_CALCULATOR', web.DriveGraphCalculatorPreview],
  ['AUGMENTED_REALITY', web.DriveSimulationPreview],
])

/** The kinds that look different in full size. */
const FULL_PREVIEWS = new Map<string, PreviewClass>([
  ['RUBRIC', RubricFullPreview],
  ['LESSON', DriveLessonFullPreview],
])

/** The one place that decides which view previews an item. */
export const DrivePreviewFactory = {
  /** `type` is an object type, or the name of a kind of item. */
  retrieve(type = '', isFull = false): PreviewClass | undefined {
    // The first kind whose object types include this one wins, so moving an entry of the map can
    // change the view of a type that two kinds share.
    const kind = [...PREVIEWS.keys()].find((one) => objectTypesOf(one).includes(type))
    // The full-size views are looked up by the type as given, not by the kind found: "LESSON"
    // finds one, while another object type of that kind falls back to the ordinary view.
    if (kind) return (isFull && FULL_PREVIEWS.get(type)) || PREVIEWS.get(kind)
    // No kind lists this type, so it may itself be the name of a kind. Full size makes no
    // difference here, and a known name without an entry in the map still gives undefined.
    return Object.hasOwn(COMPONENT_TYPES, type) ? PREVIEWS.get(type as ComponentType) : undefined
  },

  retrievePreviewInstance(item: PreviewItem, isFull = false, props?: object): ReactElement | undefined {
    // A shallow copy: fields set on it don't reach the caller's item, but nested objects are
    // shared.
    const itemData = { ...item }
    const { subscriptionInfo, objectType } = itemData
    if (
      subscriptionInfo &&
      (subscriptionInfo.requiresAuthentication || isOfKind(objectType, 'LEARNINGPACK', 'LEARNING_PACK'))
    )
      return <SubscriptionResourceView {...props} itemData={itemData} isFullPreview={isFull} context="drive" />
    return DrivePreviewFactory.constructPreviewInstance(
      itemData,
      DrivePreviewFactory.retrieve(objectType, isFull),
      props,
    )
  },

  constructPreviewInstance(item: object, Preview?: PreviewClass, props?: object): ReactElement | undefined {
    // An older view gets the props unchanged. A component gets the context "drive", which stands
    // last and so replaces a context in the props.
    return Preview && previewElement(item, Preview, isOlderView(Preview) ? props : { ...props, context: 'drive' })
  },
}
