import './import.css'
import { useState } from 'react'
import type { ResourceItem } from '#drive/services/ResourceListService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { ImportSourceType } from '../model/Constants.ts'
import type { Question } from '../model/Question.ts'
import type { RandomDraw } from '../services/ActivityController.ts'
import { type Choice, NOTHING } from './Choice.ts'
import { ImportQuestionPanel } from './ImportQuestionPanel.tsx'
import { ImportResourceList } from './ImportResourceList.tsx'

export type ImportRequest = ({ isRandom: true } & RandomDraw) | { isRandom: false; selectedActivities: Question[] }

export interface ImportModalProps {
  isActive?: boolean
  /** The dialog stays open until its owner closes it. */
  onImportClick: (request: ImportRequest) => Promise<unknown>
  onModalExit: () => unknown
}

/** Chooses questions of assessments, item banks and lessons one by one, or has some drawn from the open one at random. */
export default function ImportModal({ isActive = false, onImportClick, onModalExit }: ImportModalProps) {
  const texts = lang.assessmentImport.modal
  const [source, setSource] = useState<Omit<RandomDraw, 'count'>>()
  /** By the source's id. */
  const [choices, setChoices] = useState<Record<string, Choice>>({})
  const [isBusy, setBusy] = useState(false)
  const choice = (source && choices[source.sourceId]) ?? NOTHING
  const selectedActivities = Object.values(choices).flatMap((one) => (one.way === 'random' ? [] : one.questions))
  const count = choice.way === 'random' ? Math.min(choice.count, choice.total) : selectedActivities.length

  const handleSource = (resource?: ResourceItem) => {
    // The list offers these kinds alone.
    const sourceType = resource?.objectType as ImportSourceType
    setSource(resource?.objectId ? { sourceId: resource.objectId, sourceType } : undefined)
  }
  const submit = async () => {
    setBusy(true)
    const request: ImportRequest =
      source && choice.way === 'random' ? { isRandom: true, count, ...source } : { isRandom: false, selectedActivities }
    await onImportClick(request).finally(() => setBusy(false))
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
          choice={choice}
          onChoose={(next) => source && setChoices({ ...choices, [source.sourceId]: next })}
        />
      </div>
      <p role="status">
        {texts.selectedQuestions}
        <b className="ov-num">{count}</b>
      </p>
    </Modal>
  )
}
