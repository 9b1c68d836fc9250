/*
 * Shows one button for each kind of entity that can be started and hands the chosen kind to
 * `onCreate`. Nothing is created here, so the caller decides what follows a press.
 */
import { type EntityKind, RESOURCE_TYPES } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { Panel } from '../../components/panel/Panel.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import type { SubPanelProps } from '../menu/SubPanelProps.ts'

export interface CreateNewPanelProps extends SubPanelProps {
  onCreate: (kind: EntityKind) => unknown
}

export function CreateNewPanel({ panelSize, onBackClick, onCreate }: CreateNewPanelProps) {
  const texts = i18n.components.panels.Apps
  // The order here is the order of the buttons. The kind doubles as React key, so it may appear
  // once.
  const kinds: Array<[kind: EntityKind, text: string]> = [
    [RESOURCE_TYPES.LESSON, texts.createNewLessonLabel],
    [RESOURCE_TYPES.ACTIVITY, texts.createNewActivityLabel],
    [RESOURCE_TYPES.ASSESSMENT, texts.createNewAssessmentLabel],
  ]
  return (
    <Panel
      title={texts.createNew}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
    >
      {kinds.map(([kind, text]) => (
        <ShellButton key={kind} type={2} style="full" text={text} action={() => onCreate(kind)} />
      ))}
    </Panel>
  )
}
