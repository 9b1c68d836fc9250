/*
 * Edits a section's graduated difficulty in a dialog, with a delivery tab beside it where
 * store.isLBA holds. Changes gather apart from the record and are laid over it for display. The
 * levels are worked out from that merged section at each render, and the table reports its edits
 * back as further changes. Saving sends the changes with those levels and a title, which falls
 * back to the untitled text.
 */
import clsx from 'clsx'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { lang } from '#foundation/locale/lang.ts'
import { NumberInput } from '#ui-kit/elements/inputs/NumberInput.tsx'
import type { AssessmentLevel, AssessmentSection, SectionProperties } from '../../model/AssessmentSection.ts'
import type { AssessmentBuilderStore } from '../store/AssessmentBuilderStore.ts'
import type { SectionEntry } from '../store/SectionEntry.ts'
import { countAtLevel, validateSectionLevels } from '../store/sectionLevels.ts'
import { PropertiesDialog, useChanges, useDeliveryTab } from './PropertiesDialog.tsx'

interface SectionPropertiesModalProps {
  store: AssessmentBuilderStore
  section: SectionEntry
  onModalExit: () => unknown
}

export function SectionPropertiesModal({ store, section, onModalExit }: SectionPropertiesModalProps) {
  const { title, tabs } = lang.assessmentBuilder.sectionPropertiesModal
  const [changes, change, hasChanges] = useChanges<SectionProperties>()
  // Later fields win, so a pending change hides the stored value while the record itself stays as
  // it is until the save.
  const shown = { ...section.record, ...changes }
  const levels = validateSectionLevels(shown)
  const delivery = useDeliveryTab(shown, shown.leveled, change)
  const table = <GraduatedDifficulty section={shown} levels={levels} onChange={change} />
  return (
    <PropertiesDialog
      wrapperCls="ov-panel-section-properties"
      title={title}
      tabs={[{ id: 'levels', title: tabs.graduatedDifficulty, content: table }, store.isLBA && delivery]}
      hasChanges={hasChanges}
      onSave={() =>
        store.saveSectionProperties(section, {
          ...changes,
          levels,
          title: shown.title || lang.assessmentBuilder.sectionHeader.untitled,
        })
      }
      onModalExit={onModalExit}
    />
  )
}

interface GraduatedDifficultyProps {
  section: AssessmentSection
  levels: AssessmentLevel[]
  onChange: (fields: SectionProperties) => void
}

/**
 * Keeps no state of its own: each edit goes up through onChange and comes back as new props. An
 * unset leveled counts as off, which disables the number inputs but still shows their values.
 */
function GraduatedDifficulty({ section, levels, onChange }: GraduatedDifficultyProps) {
  const texts = lang.assessmentBuilder.sectionPropertiesModal
  const { leveled = false } = section
  // Levels without questions in the section get no row, yet they stay in levels and are saved with
  // the rest. Both calls make new arrays, so sorting by name leaves the order of levels alone.
  const levelling = levels
    .filter((entry) => countAtLevel(section, entry) > 0)
    .toSorted((a, b) => compareNames(a.level.name ?? '', b.level.name ?? ''))
  // Finds the entry by identity, so it must come from the current levels. The whole list is
  // reported, not the one row: with thresholds 2 and 3, setting the second to 1 sends 2 and 1.
  const setThreshold = (entry: AssessmentLevel, correctAnswersForNextLevel: number) =>
    onChange({ levels: levels.map((one) => (one === entry ? { ...one, correctAnswersForNextLevel } : one)) })
  return (
    <div className="section-properties-container">
      <label className="graduated-difficulty-toggle-container ov-check">
        <input
          type="checkbox"
          className="graduated-difficulty-toggle"
          checked={leveled}
          onChange={() => onChange({ leveled: !leveled })}
        />
        <i />
        {texts.levelToggleLbl}
      </label>
      <div className="graduated-difficulty-table-container">
        <table className={clsx('graduated-difficulty-table', !leveled && 'disabled-table')}>
          <thead>
            <tr>
              <th style={{ width: '30%' }}>{texts.difficultyLevelLbl}</th>
              <th style={{ width: '70%' }}>{texts.totalNumberOfQuestionsLbl}</th>
            </tr>
          </thead>
          <tbody>
            {levelling.map((entry) => (
              <tr key={entry.level.id} data-level-id={entry.level.id}>
                <td>
                  <span className={`difficulty-level level-${entry.level.name}`}>{entry.level.name}</span>
                </td>
                <td>
                  <NumberInput
                    aria-label={`${texts.difficultyLevelLbl} ${entry.level.name}`}
                    max={countAtLevel(section, entry)}
                    value={entry.correctAnswersForNextLevel}
                    disabled={!leveled}
                    onChange={(count) => setThreshold(entry, count)}
                  />
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  )
}
