import './import.css'
import { useState } from 'react'
import type { ResourceItem } from '#drive/services/ResourceListService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { ImportSourceType } from '../model/Constants.ts'
import type { Question } from '../model/Question.ts'
import type { RandomDraw } from '../services/ActivityController.ts'
import { type Choice, countOf, NOTHING } from './Choice.ts'
import { ImportQuestionPanel } from './ImportQuestionPanel.tsx'
import { ImportResourceList } from './ImportResourceList.tsx'

type Source = Omit<RandomDraw, 'count'>

/** What is taken from one source. */
export type ImportRequest = ({ isRandom: true } & RandomDraw) | { isRandom: false; selectedActivities: Question[] }

export interface ImportModalProps {
  isActive?: boolean
  /** Called for each source until one fails. What has come is chosen no longer: a second press brings only the rest. */
  onImportClick: (request: ImportRequest) => Promise<boolean>
  /** By the user, or once all has come. */
  onModalExit: () => unknown
}

/** Chooses questions of assessments, item banks and lessons, from each one by one or at random. */
export default function ImportModal({ isActive = false, onImportClick, onModalExit }: ImportModalProps) {
  const texts = lang.assessmentImport.modal
  const [source, setSource] = useState<Source>()
  /** By the source's id. */
  const [choices, setChoices] = useState<Record<string, { source: Source; choice: Choice }>>({})
  const [isBusy, setBusy] = useState(false)
  const chosen = Object.values(choices).filter(({ choice }) => countOf(choice) > 0)
  const count = chosen.reduce((sum, { choice }) => sum + countOf(choice), 0)

  const handleSource = (resource?: ResourceItem) => {
    // The list offers these kinds alone.
    const sourceType = resource?.objectType as ImportSourceType
    setSource(resource?.objectId ? { sourceId: resource.objectId, sourceType } : undefined)
  }
  const submit = async () => {
    setBusy(true)
    for (const { source, choice } of chosen) {
      const hasCome = await onImportClick(
        choice.way === 'random'
          ? { isRandom: true, ...source, count: choice.count }
          : { isRandom: false, selectedActivities: choice.questions },
      )
      // One that fails comes last at the next press, and holds up no other.
      setChoices(({ [source.sourceId]: _, ...others }) =>
        hasCome ? others : { ...others, [source.sourceId]: { source, choice } },
      )
      if (!hasCome) return setBusy(false)
    }
    onModalExit()
  }
  return (
    <Modal
      active={isActive}
      showHeader
      showFooter
      wrapperCls="ab-import"
      headerText={texts.title}
      cancelButtonText={texts.cancel}
      submitButtonText={texts.import}
      disableSubmit={isBusy || count === 0}
      submitButtonAction={submit}
      onClose={onModalExit}
    >
      <div className="ab-import__columns" aria-busy={isBusy}>
        <ImportResourceList onResourceDidSelect={handleSource} onSearchDidClear={() => handleSource()} />
        <ImportQuestionPanel
          key={source?.sourceId}
          source={source}
          choice={(source && choices[source.sourceId]?.choice) ?? NOTHING}
          onChoose={(choice) => source && setChoices({ ...choices, [source.sourceId]: { source, choice } })}
        />
      </div>
      <p role="status">
        {texts.selectedQuestions}
        <b className="ov-num">{count}</b>
      </p>
    </Modal>
  )
}
