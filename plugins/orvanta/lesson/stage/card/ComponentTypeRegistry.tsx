/*
 * Matches a component's type string to the view that draws it, and builds the React element from
 * that view. Lookups share one module-level map: create goes through retrieveClass, which throws
 * for an unmapped type, whereas retrieve answers undefined. A component whose blob carries a
 * subscriptionProductId is wrapped in CardSubscriptionPreview, which is handed retrieve as its way
 * to look up views.
 */
import type { ReactElement, ReactNode, Ref } from 'react'
import { COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { AudioComponentView } from '../views/AudioComponentView.tsx'
import { CardSubscriptionPreview } from '../views/CardSubscriptionPreview.tsx'
import { CardTool } from '../views/CardTool.tsx'
import { DocumentComponentView } from '../views/DocumentComponentView.tsx'
import { FlashComponentView } from '../views/FlashComponentView.tsx'
import { GroupComponentView } from '../views/GroupComponentView.tsx'
import { ImageComponentView } from '../views/ImageComponentView.tsx'
import { LearningActivityComponentView } from '../views/LearningActivityComponentView.tsx'
import { RevealerComponentView } from '../views/RevealerComponentView.tsx'
import { ShapeComponentView } from '../views/ShapeComponentView.tsx'
import { TextComponentView } from '../views/TextComponentView.tsx'
import { VideoComponentView } from '../views/VideoComponentView.tsx'
import { WebPageComponentView, WidgetComponentView } from '../views/WebPageComponentView.tsx'
import type { Photographable, ViewProps } from './ViewProps.ts'

export type ViewElementProps = ViewProps & { ref?: Ref<Photographable> }
type View = (props: ViewElementProps) => ReactNode

/** Ink is the ink layer's to draw. */
const Nothing = () => null

/**
 * Types may share a view. The ink types need their entries although they draw null: without them
 * isKnown would deny them and create would throw. A Map finds nothing inherited, so a type such as
 * 'constructor' counts as unknown.
 */
const VIEWS = new Map<string, View>([
  [TYPE.TEXT, TextComponentView],
  [TYPE.SHAPE, ShapeComponentView],
  [TYPE.WEBPAGE, WebPageComponentView],
  [TYPE.WEB, WebPageComponentView],
  [TYPE.EMBEDDABLE, WebPageComponentView],
  [TYPE.THREE_D_MODEL, WebPageComponentView],
  [TYPE.SIMULATION, WebPageComponentView],
  [TYPE.GRAPH_CALCULATOR, WebPageComponentView],
  [TYPE.IMAGE, ImageComponentView],
  [TYPE.FLASH, FlashComponentView],
  [TYPE.VIDEO, VideoComponentView],
  [TYPE.DOCUMENT, DocumentComponentView],
  [TYPE.TOOL, CardTool],
  [TYPE.AUDIO, AudioComponentView],
  [TYPE.WIDGET, WidgetComponentView],
  [TYPE.HTM, WidgetComponentView],
  [TYPE.HTML, WidgetComponentView],
  [TYPE.GROUP, GroupComponentView],
  [TYPE.REVEALER, RevealerComponentView],
  [TYPE.LEARNINGACTIVITY, LearningActivityComponentView],
  [TYPE.LEARNING_ACTIVITY, LearningActivityComponentView],
  [TYPE.SCRIBBLE, Nothing],
  [TYPE.HIGHLIGHT, Nothing],
  [TYPE.SVG, Nothing],
  [TYPE.PATH, Nothing],
])

/** Which view draws which type of component. */
export const ComponentTypeRegistry = {
  knownTypes: TYPE,
  knownTypeValues: Object.values(TYPE),
  // Takes whatever a record holds: a missing type is looked up as the text 'undefined' instead of
  // failing.
  isKnown: (type: unknown): boolean => VIEWS.has(String(type)),
  retrieve: (type: unknown): View | undefined => VIEWS.get(String(type)),

  retrieveClass(type: unknown): View {
    const View = VIEWS.get(String(type))
    if (!View) throw new Error(`Unrecognized type: ${type}`)
    return View
  },

  // The type is resolved before the subscription is looked at, so an unmapped type throws for
  // subscription content too. The model must have a blob, as it is destructured unchecked.
  create(type: unknown, props: ViewElementProps): ReactElement {
    const View = ComponentTypeRegistry.retrieveClass(type)
    const { subscriptionProductId, resourceId, contentType, url } = props.model.blob
    if (!subscriptionProductId) return <View {...props} />
    const itemData = { resourceId, objectType: contentType, url }
    // Taken from the registry by name, not through `this`, so create also works when passed on as
    // a bare function.
    const findView = ComponentTypeRegistry.retrieve
    return <CardSubscriptionPreview {...props} itemData={itemData} context="card" findView={findView} />
  },
}
