/*
 * Maps the name of the open tool to a panel and renders it in a side column. The store's active
 * tool picks the panel, and a choice made there goes back through the store as a lesson, card or
 * component event. Most panels are unmounted when another opens, while a few stay mounted but
 * hidden. With no tool panel to show, the same column can hold the list of collaborators. The
 * question import is rendered beside the column, not in it.
 */
import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type ReactNode, Suspense, useState } from 'react'
import { CARD_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { LESSON_EVENT, TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import type { EditData } from '#lesson/editing/EditEvent.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { usePanelFocus } from '#ui-kit/focus/takeFocus.ts'
import { turnAround } from '#ui-kit/focus/turnAround.ts'
import type { ActionEditor } from '../panels/actions/ActionEditor.ts'
import { CardActionsPanel } from '../panels/actions/CardActionsPanel.tsx'
import { CardSetupPanel } from '../panels/CardSetupPanel.tsx'
import { CollaborationPanel } from '../panels/CollaborationPanel.tsx'
import { EmbeddableEntryPanel } from '../panels/EmbeddableEntryPanel.tsx'
import { LessonPrintPanel } from '../panels/LessonPrintPanel.tsx'
import { LessonShareUrlPanel } from '../panels/LessonShareUrlPanel.tsx'
import { QuestionImport } from '../panels/QuestionImport.tsx'
import type { BuilderState, BuilderStore } from './BuilderStore.ts'
import { toBatchUpdate } from './cleanUpActions.ts'
import { copyCardToLesson, insertResource, insertResourceInNewCard, saveEmbeddable } from './panelEdits.ts'

/**
 * These panels are fetched by dynamic import, so the spinner of the Suspense around each place can
 * show before a panel's first appearance.
 */
const CardBackgroundPanel = lazyPart(() => import('../panels/browsers/CardBackgroundPanel.tsx'))
const CardNotesPanel = lazyPart(() => import('../panels/CardNotesPanel.tsx'))
const InsertPanel = lazyPart(() => import('../panels/browsers/InsertPanel.tsx'))
const LessonBrowserPanel = lazyPart(() => import('../panels/browsers/LessonBrowserPanel.tsx'))
const LessonPropertiesPanel = lazyPart(() => import('../panels/LessonPropertiesPanel.tsx'))
const ThemeSwitcherPanel = lazyPart(() => import('../panels/ThemeSwitcherPanel.tsx'))

/** Once opened these stay, hidden, so that a press beside them loses no search and nothing typed. */
const KEPT: string[] = [TOOL_NAME.DRIVE, TOOL_NAME.WIDGETS, TOOL_NAME.EMBEDDABLE, TOOL_NAME.PROPERTIES]

/**
 * Without `actions` the card actions panel renders nothing, even while its tool is active.
 */
interface PanelColumnProps {
  store: BuilderStore
  state: BuilderState
  actions?: ActionEditor
  showsCollaborators: boolean
  onCollaboratorsClose: () => void
}

/** Shows the panel of the active tool, and turns what is chosen there into edits. */
export const PanelColumn = observer(function PanelColumn(props: PanelColumnProps) {
  const { store, state, actions, showsCollaborators } = props
  const { activeTool, closePanel: onCancel, isLocalApp } = store
  const { lesson, selectedComponents } = state
  const [card] = state.activeCards
  const toolCard = findCardById(lesson, activeTool?.cardId)
  // While the store waits for notes, the notes panel takes precedence over whatever tool is
  // active.
  const open = store.isWaitingForNotes ? TOOL_NAME.CARD_NOTES : activeTool?.name
  const [kept, setKept] = useState<string[]>([])
  // Setting state during rendering makes React render again at once, before anything is committed.
  // The check against `kept` is what ends this: the second pass finds the name there and sets
  // nothing.
  if (open && KEPT.includes(open) && !kept.includes(open)) setKept([...kept, open])

  const edit = (type: string, data: EditData) => store.sendLessonEvent({ type, data })
  /** Carries out a choice and closes its panel. */
  const done =
    <Values extends unknown[]>(act: (...values: Values) => unknown) =>
    (...values: Values) => {
      // The result isn't awaited, so the panel closes at once even if the edit is still under way.
      // If `act` throws synchronously, the panel stays open.
      act(...values)
      onCancel()
    }
  // Serves two tools, but each has its own keyed place below, so a search in one doesn't show up
  // in the other. With no active card, `cardIsEmpty` is false, because undefined isn't 0.
  const insertPanel = (isForWidgets: boolean) => (
    <InsertPanel
      {...{ isForWidgets, onCancel }}
      cardIsEmpty={card?.components.length === 0}
      onSelect={done((item) => insertResource(store, item))}
      onInsertInNewCard={done((item) => insertResourceInNewCard(store, item))}
    />
  )
  // The values are functions, so only the panels that are mounted get built. A name without an
  // entry here, such as the question import, leaves the column without a tool panel.
  const panels: Record<string, () => ReactNode> = {
    [TOOL_NAME.DRIVE]: () => insertPanel(false),
    [TOOL_NAME.WIDGETS]: () => insertPanel(true),
    [TOOL_NAME.EMBEDDABLE]: () => (
      <EmbeddableEntryPanel
        {...{ selectedComponents, onCancel }}
        onSubmit={done((blob, edited) => saveEmbeddable(store, blob, edited))}
      />
    ),
    // Neither saving nor cancelling closes the panel here. Both are sent as lesson events.
    [TOOL_NAME.PROPERTIES]: () => (
      <LessonPropertiesPanel
        {...{ lesson, isLocalApp }}
        onSave={(changes, seenProperties) => edit(LESSON_EVENT.LESSON_PROPERTIES_CHANGED, { changes, seenProperties })}
        onCancel={() => edit(LESSON_EVENT.LESSON_PROPERTIES_CANCELLED, {})}
      />
    ),
    // The notes follow the active card, but can be typed only when the tool was opened for that
    // same card. While the store is waiting they may therefore be visible and read-only. The
    // `typedInto` label contains the card's id, so typing on two cards has two different labels.
    [TOOL_NAME.CARD_NOTES]: () =>
      card && (
        <CardNotesPanel
          {...{ card, isLocalApp, onCancel }}
          holder={state.users.find(({ collaborationSessionId: id }) => id === state.toolSelections[card.id]?.notes)}
          readOnly={activeTool?.cardId !== card.id}
          onChange={(cardId, notes, seenNotes) =>
            store.sendLessonEvent({
              type: LESSON_EVENT.CARD_NOTE_CHANGED,
              data: { cardId, notes, seenNotes },
              typedInto: `notes of ${cardId}`,
            })
          }
        />
      ),
    // Saving without changes sends no edit, but still closes the panel.
    [TOOL_NAME.CARD_ACTIONS]: () =>
      actions && (
        <CardActionsPanel
          editor={actions}
          {...{ isLocalApp, onCancel }}
          onSave={done(
            ({ id }, changes) => changes.length > 0 && sendEdit(store.handleComponentEvent, toBatchUpdate(id, changes)),
          )}
        />
      ),
    // The background goes to the card that the tool was opened for, which need not be the one that
    // is active now.
    [TOOL_NAME.CHANGE_BACKGROUND]: () => (
      <CardBackgroundPanel
        onCancel={onCancel}
        onBackgroundSelected={done((styles) =>
          sendEdit(store.handleCardEvent, { type: CARD_EVENT.CHANGE_BACKGROUND, data: { card: toolCard, styles } }),
        )}
      />
    ),
    // The panel stays open after a choice, so that several themes can be tried one after another.
    [TOOL_NAME.THEME]: () => (
      <ThemeSwitcherPanel
        {...{ lesson, onCancel }}
        onThemeSelected={(themeId) => edit(LESSON_EVENT.THEME_CHANGED, { themeId })}
        onCardSetupClicked={() => store.openPanel(TOOL_NAME.CARD_SETUP)}
      />
    ),
    [TOOL_NAME.CARD_SETUP]: () => (
      <CardSetupPanel
        {...{ lesson, onCancel }}
        onRatioSelected={done((cardAspectRatio) => edit(LESSON_EVENT.CARD_RATIO_CHANGED, { cardAspectRatio }))}
      />
    ),
    [TOOL_NAME.PRINT]: () => <LessonPrintPanel {...{ lesson, card, onCancel }} onWillPrint={() => store.saveAll()} />,
    [TOOL_NAME.SHARE_URL]: () => <LessonShareUrlPanel {...{ lesson, onCancel }} />,
    // The key is the card's id, so opening the tool for another card starts a fresh panel instead
    // of reusing the state of the last one.
    [TOOL_NAME.ADD_CARD_TO_LESSON]: () =>
      toolCard && (
        <LessonBrowserPanel
          key={toolCard.id}
          {...{ lesson, onCancel }}
          card={toolCard}
          onLessonSelected={(target, copyAssessment) => copyCardToLesson(store, toolCard, target, copyAssessment)}
        />
      ),
  }

  // An active tool alone isn't enough: its name must also have an entry in `panels`.
  const isShown = Boolean(open && panels[open])
  const column = usePanelFocus(isShown ? open : showsCollaborators && 'collaborators')
  const handleKeyDown = (event: KeyboardEvent) => {
    const { key, target, defaultPrevented } = event
    const { current: place } = column
    // On a narrow page it covers the card and its tools.
    if (place && place.offsetWidth >= document.body.clientWidth) turnAround(event, place)
    // In a field, Escape belongs to the field, and must not throw away what was typed.
    if (key !== 'Escape' || defaultPrevented || (target as Element).matches('input, textarea, [contenteditable]'))
      return
    // Escape closes the tool panel first. Only when none is shown does it close the collaborators.
    event.preventDefault()
    if (isShown) onCancel()
    else props.onCollaboratorsClose()
  }
  // A panel that isn't kept is added only while it is open. With DRIVE kept and THEME open, both
  // are mounted and DRIVE is hidden; when PRINT opens next, THEME is unmounted and DRIVE remains.
  const mounted = open && isShown && !kept.includes(open) ? [...kept, open] : kept
  return (
    <>
      <aside
        ref={column}
        className="ov-builder-panels"
        tabIndex={-1}
        hidden={!isShown && !showsCollaborators}
        onKeyDown={handleKeyDown}
      >
        {mounted.map((name) => (
          <div key={name} className="ov-builder-panels__place" hidden={name !== open}>
            <Suspense fallback={<LoadingSpinner />}>{panels[name]?.()}</Suspense>
          </div>
        ))}
        {!isShown && showsCollaborators && (
          <CollaborationPanel
            {...state}
            onCardSelect={(target) =>
              sendEdit(store.handleCardEvent, { type: CARD_EVENT.SELECTION_CHANGE, data: { card: target } })
            }
            onCancel={props.onCollaboratorsClose}
          />
        )}
      </aside>
      {open === TOOL_NAME.IMPORT_LBA && toolCard && <QuestionImport store={store} lesson={lesson} card={toolCard} />}
    </>
  )
})
