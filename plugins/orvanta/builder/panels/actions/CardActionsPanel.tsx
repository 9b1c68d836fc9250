/*
 * Draws the form for one component's action, with the controls that its kind needs: lists of
 * picked components, options, sounds or a target card. It holds almost no state of its own:
 * controls call methods of the shared ActionEditor, and as an observer it redraws when the editor
 * changes, also by a press on the stage. Saving asks the editor for the changes, and a refusal
 * keeps the panel open with an error. Sounds come from the audio browser, or from the desktop
 * shell's dialog in the local app.
 */
import { observer } from 'mobx-react-lite'
import { Suspense, useState } from 'react'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { ActionChange } from '#lesson/model/ComponentActionsCodec.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Panel, SelectField } from '../Panel.tsx'
import type { ActionEditor, SoundKind } from './ActionEditor.ts'
import { type PickMode, pickModesOf } from './actionLists.ts'
import { ComponentMiniature } from './ComponentMiniature.tsx'
import { GoToCardEditor } from './GoToCardEditor.tsx'

/**
 * Loaded when first drawn, hence the Suspense around it below.
 */
const AudioBrowserPanel = lazyPart(() => import('../browsers/AudioBrowserPanel.tsx'))

interface CardActionsPanelProps {
  editor: ActionEditor
  isLocalApp: boolean
  /**
   * Called only with changes that the editor agreed to write, after the editor has been ended.
   */
  onSave: (card: Card, changes: ActionChange[]) => unknown
  onCancel: () => unknown
}

/** What a component does while the lesson is presented. */
export const CardActionsPanel = observer(function CardActionsPanel({
  editor,
  isLocalApp,
  onSave,
  onCancel,
}: CardActionsPanelProps) {
  // The sound being chosen in the audio browser. The local app leaves it undefined, as the shell
  // opens its own dialog.
  const [pickMedia, setPickMedia] = useState<SoundKind>()
  // `action` is observed by reference only, so a change inside the object would not redraw this.
  // The editor's methods replace it instead.
  const { actionType, action } = editor
  const texts = lang.lesson.builder.cardActions

  const handleSubmit = () => {
    // `write` also sets `actionError`. For GO_TO_CARD set to a particular card, with no such card
    // found, it returns undefined: nothing is saved, the alert appears, and the teacher can go on
    // choosing.
    const changes = editor.write()
    if (!changes || !editor.card) return
    // Ending comes only after a successful write. From then on `goesOn` answers false, so this
    // editor isn't taken up again for the component; a panel closed without save or cancel leaves
    // it open to that.
    editor.end()
    onSave(editor.card, changes)
  }
  const handleCancel = () => {
    editor.end()
    onCancel()
  }
  const chooseSound = (kind: SoundKind) =>
    isLocalApp ? chooseLocalSound(editor, kind).catch(showRefusal) : setPickMedia(kind)
  // The browser takes the place of the whole form. Nothing typed is lost, since the action lives
  // in the editor and not in the form.
  if (pickMedia) {
    return (
      <Suspense>
        <AudioBrowserPanel
          onCancel={() => setPickMedia(undefined)}
          onSelect={({ formattedURL }) => {
            // No local path is passed, so a `_localPath` from an earlier sound goes with it:
            // `setSound` builds the sound anew. Setting `pickMedia` back to undefined then brings
            // the form back.
            editor.setSound(pickMedia, formattedURL)
            setPickMedia(undefined)
          }}
        />
      </Suspense>
    )
  }
  return (
    <Panel
      title={texts.title}
      className="ov-card-actions"
      submitText={lang.builder.save.save}
      onSubmit={handleSubmit}
      onCancel={handleCancel}
    >
      <SelectField label={texts.kind} value={actionType} texts={texts.actionTypes} onChange={editor.setActionType} />
      <p className="ov-muted ov-small">{texts.descriptions[actionType]}</p>
      {pickModesOf(actionType).map((mode) => (
        <PickedList key={mode} editor={editor} mode={mode} />
      ))}
      {actionType === 'SHOW_AND_HIDE' && (
        <Tick
          checked={Boolean(action.showAndHide?.hideOnPlay)}
          onChange={(hideOnPlay) => editor.setOptions('showAndHide', { hideOnPlay })}
        >
          {texts.hideOnPlay}
        </Tick>
      )}
      {actionType === 'REORDER' && (
        <SelectField<string>
          label={texts.order}
          value={action.reorder?.order ?? ''}
          texts={texts.orders}
          onChange={(order) => editor.setOptions('reorder', { order })}
        />
      )}
      {actionType === 'DRAG_AND_DROP' &&
        (['success', 'failure'] as const).map((kind) => (
          <SoundRow
            key={kind}
            label={texts.sounds[kind]}
            address={action.dragAndDrop?.[kind]?._localPath ?? action.dragAndDrop?.[kind]?.sound}
            onChoose={() => chooseSound(kind)}
            onRemove={() => editor.setSound(kind)}
          />
        ))}
      {actionType === 'GO_TO_CARD' && <GoToCardEditor editor={editor} />}
      {editor.actionError && (
        <p className="alert alert-danger p-icon-exclamation" role="alert">
          {texts.actionErrors[actionType as keyof typeof texts.actionErrors]}
        </p>
      )}
    </Panel>
  )
})

/**
 * One list of an action and the button that starts or ends picking for it. An observer itself,
 * since it reads the lists and the pick mode from the editor.
 */
const PickedList = observer(function PickedList({ editor, mode }: { editor: ActionEditor; mode: PickMode }) {
  const texts = lang.lesson.builder.cardActions
  // The editor holds a single pick mode, so at most one list is picking. Pressing the button of
  // the list that picks sets the mode to an empty string, and presses on the stage then add
  // nothing.
  const isPicking = editor.pickMode === mode
  return (
    <section className="ov-card-actions__list" aria-label={texts.lists[mode]}>
      <header>
        <h3 className="field-title">{texts.lists[mode]}</h3>
        <button
          type="button"
          className="button button-secondary p-icon-select"
          aria-pressed={isPicking}
          onClick={() => editor.togglePickMode(mode)}
        >
          {isPicking ? texts.donePicking : texts.pick}
        </button>
      </header>
      {isPicking && <p className="ov-muted ov-small">{texts.pickHint}</p>}
      <ul>
        {editor.listed(mode).map((component) => (
          <li key={component.id}>
            <ComponentMiniature cardData={editor.card!} componentId={component.id} height={56} maxWidth={96} />
            {mode === 'show' && component !== editor.component && (
              <Tick
                checked={editor.isHiddenUntilThen(component)}
                onChange={(isHidden) => editor.hideUntilThen(component, isHidden)}
              >
                {texts.hiddenUntilThen}
              </Tick>
            )}
            <Button
              buttonType={3}
              icon="p-icon-times"
              wrapperCls="mod-icon"
              tooltip={texts.remove}
              action={() => editor.handleRemoveSelectObject(mode, component)}
            />
          </li>
        ))}
      </ul>
    </section>
  )
})

interface SoundRowProps {
  label: string
  address?: string
  onChoose: () => unknown
  onRemove: () => unknown
}

/**
 * The address decides between two states: with one, a player and a button to remove it; without, a
 * button to choose. A sound must thus be removed before another can be chosen.
 */
function SoundRow({ label, address, onChoose, onRemove }: SoundRowProps) {
  const texts = lang.lesson.builder.cardActions
  return (
    <section className="ov-card-actions__list" aria-label={label}>
      <header>
        <h3 className="field-title">{label}</h3>
        {address ? (
          <Button buttonType={3} icon="p-icon-trash-o" wrapperCls="mod-icon" tooltip={texts.remove} action={onRemove} />
        ) : (
          <Button icon="p-icon-volume-up" text={texts.chooseSound} action={onChoose} />
        )}
      </header>
      {/* biome-ignore lint/a11y/useMediaCaption: a sound effect has no words */}
      {address && <audio controls preload="none" src={Environment.getMappedURL(address)} />}
    </section>
  )
}

/** The shell answers nothing when the teacher cancels its dialog. */
async function chooseLocalSound(editor: ActionEditor, kind: SoundKind): Promise<void> {
  // Without a lesson service the optional call gives undefined, which ends like a cancelled
  // dialog: the sound stays as it was.
  const file = (await DesktopBridge.lessonService?.handleAudioFileSelect()) as
    | { resourceId: string; path: string }
    | undefined
  // Both places are kept: the download address as the sound itself, and the path in the shell,
  // which the panel prefers for its player.
  if (file) editor.setSound(kind, downloadPath(file.resourceId), file.path)
}
