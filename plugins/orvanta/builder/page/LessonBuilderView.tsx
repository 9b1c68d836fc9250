/*
 * Lays out the builder around one card and carries out what its bars report. The lesson and the
 * selection come from the store's state, while zoom, cursor mode, visible parts and half-made
 * adjustments live here and are gone when the view unmounts. A press in the tools bar ends in
 * handleToolDidClick, which changes the view, opens or closes a panel through the store, or passes
 * the action on for the selected components. Edits from bar, carousel and stage reach the store
 * through the same handlers.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { useMediaQuery } from '#foundation/components/useMediaQuery.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { WHITEBOARD_START_EVENT } from '#foundation/hosts/ShellDesktop.ts'
import { ComponentEditingService } from '#lesson/commands/ComponentEditingService.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { startPollInShell } from '#lesson/commands/startPollInShell.ts'
import { TOOL_ACTION } from '#lesson/commands/TOOL_ACTION.ts'
import type { Component } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { CardStage } from '#lesson/stage/card/CardStage.tsx'
import { CARD_VIEW_MODE } from '#lesson/stage/card/modes.ts'
import { hasPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { BuilderToolsBar } from '../bar/BuilderToolsBar.tsx'
import type { ToolItem } from '../bar/base/ToolItem.tsx'
import { CURSOR_MODE, type CursorMode } from '../bar/CURSOR_MODE.ts'
import { limitZoom, ZOOM } from '../bar/card/zoom.ts'
import { LessonCarousel } from '../carousel/LessonCarousel.tsx'
import { useActionEditor } from '../panels/actions/useActionEditor.ts'
import { BuilderHeader } from './BuilderHeader.tsx'
import type { BuilderState, BuilderStore } from './BuilderStore.ts'
import { useSaveShortcut } from './FileButtons.tsx'
import { PanelColumn } from './PanelColumn.tsx'
import { useClosingPress } from './useClosingPress.ts'
import { fittingScale, useScreenScale, ZoomArea } from './ZoomArea.tsx'

interface LessonBuilderViewProps {
  store: BuilderStore
  state: BuilderState
  /** Off behind the preview, which has a stage of its own. */
  renderStage: boolean
}

/**
 * Actions that stand for a panel, with the name under which the store opens it. An action missing
 * here is treated as a change of the view or of components.
 */
const PANEL_ACTIONS = new Map<string | undefined, string>([
  [TOOL_ACTION.TOGGLE_INSERT_PANEL, TOOL_NAME.DRIVE],
  [TOOL_ACTION.TOGGLE_EMBEDDABLE, TOOL_NAME.EMBEDDABLE],
  [TOOL_ACTION.TOGGLE_THEME_PANEL, TOOL_NAME.THEME],
  [TOOL_ACTION.TOGGLE_CARD_RESOLUTION_PANEL, TOOL_NAME.CARD_SETUP],
  [TOOL_ACTION.TOGGLE_PROPERTIES_PANEL, TOOL_NAME.PROPERTIES],
  [TOOL_ACTION.TOGGLE_PRINT_PANEL, TOOL_NAME.PRINT],
  [TOOL_ACTION.LINK_ASSESSMENT, TOOL_NAME.IMPORT_LBA],
])

/** The builder's layout: header, bars, carousel, stage and the column of panels. It carries out what the bars pass on. */
export const LessonBuilderView = observer(function LessonBuilderView({
  store,
  state,
  renderStage,
}: LessonBuilderViewProps) {
  const { isLocalApp, isWhiteboard, readOnly, activeTool } = store
  const { lesson, selectedComponents } = state
  // Undefined when no card is selected, so the code below has to allow for that. On the whiteboard
  // the store falls back to the card at index 1, if there is one.
  const [card] = state.activeCards
  const handlers = { onCardEvent: store.handleCardEvent, onComponentEvent: store.handleComponentEvent }
  const root = useRef<HTMLDivElement>(null)
  const area = useRef<HTMLDivElement>(null)
  const bar = useRef<BuilderToolsBar>(null)
  const carousel = useRef<LessonCarousel>(null)
  const isNarrow = useMediaQuery(MEDIA_QUERIES.SMALL)
  // The card would have no room above its list, as on a zoomed page.
  const isLow = useMediaQuery('(max-height:479px)')
  const [mode, setMode] = useState<CursorMode>(CURSOR_MODE.SELECTOR)
  // Undefined means that nobody has picked a zoom and the card is fitted; resetting the view
  // returns to that instead of to a number.
  const [zoom, setZoom] = useState<number>()
  // Kept apart from the lesson: these are laid over the card that the stage draws and change
  // nothing in the model.
  const [adjusted, setAdjusted] = useState<Component[]>([])
  const [shows, setShows] = useState({ header: !isWhiteboard, carousel: !isWhiteboard, collaborators: false })
  const actions = useActionEditor(store)
  useClosingPress(root, store)
  // Follows the same condition as the file buttons in the header, but not on the whiteboard. It is
  // set here because the header can be hidden.
  useSaveShortcut(Boolean(store.shell) && !isWhiteboard)

  // When the shell starts the whiteboard, zoom and carousel go back to their starting state and
  // the bar takes its first tool. The header stays as the user left it.
  useEffect(() => {
    const handleWhiteboardStart = () => {
      setZoom(undefined)
      setShows((before) => ({ ...before, carousel: false }))
      bar.current?.takeFirstTool()
    }
    addEventListener(WHITEBOARD_START_EVENT, handleWhiteboardStart)
    return () => removeEventListener(WHITEBOARD_START_EVENT, handleWhiteboardStart)
  }, [])

  // Runs again when the action editor opens, changes or closes, so that a picked component reaches
  // the current one. Without an editor onPick is undefined, and the store skips the call.
  useEffect(() => {
    // The ref is read at the time of the call, so a navigation while no carousel is mounted does
    // nothing.
    store.listeners.onNavigate = (target) => carousel.current?.selectCard(target)
    store.listeners.onPick = actions?.pickComponentModel
  }, [store, actions])

  const size = getCardSize(card)
  const wholeScreen = useScreenScale(size)
  // A picked zoom comes first, then the whole screen on the whiteboard. Otherwise it is undefined
  // and the stage gets no fixed scale. For a card of 1000 by 500, a scale of 1.5 gives the zoom
  // area 1500 by 750.
  const scale = zoom ?? (isWhiteboard ? wholeScreen : undefined)
  // Zooming in or out needs a number to start from, so without a scale the one that fits the area
  // is worked out at the moment of the call.
  const currentScale = () => scale ?? fittingScale(area.current, size)
  const toggle = (part: keyof typeof shows) => setShows((before) => ({ ...before, [part]: !before[part] }))
  // The order of the three cases at the end matters: the view's own actions first, then the
  // panels, and what is left goes to the component service, provided there is a card. An item
  // without an action counts as the empty string.
  const handleToolDidClick = ({ props: { action = '' } }: ToolItem, { zoomValue }: Record<string, unknown> = {}) => {
    const panel = PANEL_ACTIONS.get(action)
    const own: Record<string, () => unknown> = {
      [TOOL_ACTION.VIEW_RESET]: () => setZoom(undefined),
      // Each step is relative to the current scale, so in and out don't cancel exactly. If the
      // step were 0.1, a scale of 1 would go to 1.1 and then to 0.99, within the bounds of
      // limitZoom.
      [TOOL_ACTION.VIEW_ZOOM_IN]: () => setZoom(limitZoom(currentScale() * (1 + ZOOM.step))),
      [TOOL_ACTION.VIEW_ZOOM_OUT]: () => setZoom(limitZoom(currentScale() * (1 - ZOOM.step))),
      // The value arrives untyped from the bar, so it is turned into a number before it is
      // limited.
      [TOOL_ACTION.VIEW_ZOOM_CHANGE]: () => setZoom(limitZoom(Number(zoomValue))),
      [TOOL_ACTION.TOGGLE_HEADER]: () => toggle('header'),
      [TOOL_ACTION.TOGGLE_CAROUSEL]: () => toggle('carousel'),
      [TOOL_ACTION.TOGGLE_COLLABORATION_PANEL]: () => {
        // With a tool panel open, the press shows the collaborators whatever the flag was, as the
        // panel is closed right after. With none open it simply flips them.
        setShows({ ...shows, collaborators: Boolean(activeTool) || !shows.collaborators })
        // Returns without sending anything when no panel is open and no card notes are waited for.
        store.closePanel()
      },
    }
    if (own[action]) own[action]()
    else if (panel) void (activeTool?.name === panel ? store.closePanel() : store.openPanel(panel))
    else if (card) ComponentEditingService.callAction({ src: handlers, action, card, components: selectedComponents })
  }
  const resetTool = () => bar.current?.resetToDefaultTool()
  // Pen, fill, polyline and text recognition are passed to the stage only when this holds. While
  // actions are being edited a press on the stage picks a component, and a read-only lesson takes
  // no drawing.
  const isPlain = !actions && !readOnly

  // Behind the preview the root is hidden rather than removed, which keeps the refs and the state
  // above alive.
  return (
    <div ref={root} className={clsx('ov-builder-view', isWhiteboard && 'mod-whiteboard')} hidden={!renderStage}>
      {shows.header && (
        <BuilderHeader store={store} lessonId={lesson.id} name={lesson.name} users={state.users} readOnly={readOnly} />
      )}
      <BuilderToolsBar
        ref={bar}
        {...handlers}
        {...{ lesson, selectedComponents, isLocalApp, isWhiteboard, readOnly }}
        selectedCard={card}
        hasUndo={state.hasUndo || hasPendingChanges()}
        hasRedo={state.hasRedo}
        viewScale={isWhiteboard ? currentScale() : zoom}
        showCarousel={shows.carousel}
        editingCardNotes={activeTool?.name === TOOL_NAME.CARD_NOTES}
        onModeSelect={setMode}
        onToolDidClick={handleToolDidClick}
        onToolDidActivate={(_, { name }) => store.openPanel(name)}
        onComponentAdjust={({ updatedComponents }) => setAdjusted(updatedComponents)}
      >
        <main className="ov-builder-view__work">
          {!shows.header && <h1 className="ov-hidden-label">{lesson.name}</h1>}
          <LessonCarousel
            ref={carousel}
            {...{ lesson, isLocalApp, isWhiteboard, readOnly }}
            mode={CONSTANTS.LESSON.MODE.BUILDER}
            hidden={!shows.carousel}
            orientHorizontal={isNarrow}
            collapseCarousel={isLow && !isWhiteboard}
            enableContextMenu
            currentUserSelection={state.activeCards}
            userCardSelections={state.userCardSelections}
            toolSelections={state.toolSelections}
            onCardEvent={store.handleCardEvent}
            onCardPick={actions?.isPickingCard ? actions.pickCard : undefined}
          />
          <ZoomArea
            ref={area}
            zoomedSize={scale ? { width: size.width * scale, height: size.height * scale } : undefined}
            isScreen={isWhiteboard && !zoom}
            pansByTouch={mode !== CURSOR_MODE.PEN}
          >
            {renderStage && (
              <CardStage
                {...handlers}
                {...{ lesson, isLocalApp, isWhiteboard, readOnly, selectedComponents }}
                mode={CARD_VIEW_MODE.BUILDER}
                cards={[card && withAdjusted(card, adjusted)]}
                selectedCard={card}
                syncCardBackground
                view={scale ? { scale } : undefined}
                annotateEnable={isPlain && mode === CURSOR_MODE.PEN}
                fillEnable={isPlain && mode === CURSOR_MODE.FILL}
                constructingPolyline={isPlain && mode === CURSOR_MODE.POLYLINE}
                textRecognitionSelector={isPlain && mode === CURSOR_MODE.TEXT_RECOGNITION_SELECTOR_MODE}
                actionDecorations={actions?.decorations}
                userComponentSelections={state.userComponentSelections}
                cardUpdateMessages={state.cardUpdateMessages}
                onActionSelectComponent={actions?.pickComponentModel}
                onPollStart={isWhiteboard ? startPollInShell : undefined}
                onFinishPolyline={resetTool}
                onAnnotationDidConvert={resetTool}
                onShowPreviewMode={store.handlePreviewDidToggle}
              />
            )}
          </ZoomArea>
          <PanelColumn
            {...{ store, state, actions }}
            showsCollaborators={shows.collaborators}
            onCollaboratorsClose={() => toggle('collaborators')}
          />
        </main>
      </BuilderToolsBar>
    </div>
  )
})

/** The card as a slider that is still held would leave it. */
function withAdjusted(card: Card, adjusted: Component[]): Card {
  // Hands back the very same object when nothing is being adjusted, so the stage sees no new card
  // on an ordinary redraw.
  if (adjusted.length === 0) return card
  // Copies the card and its list, and leaves the lesson's own untouched. Components are matched by
  // id and keep their places: a, b, c with an adjusted b gives a, the new b, c. An adjusted
  // component that isn't on this card is ignored.
  return { ...card, components: card.components.map((one) => adjusted.find(({ id }) => id === one.id) ?? one) }
}
