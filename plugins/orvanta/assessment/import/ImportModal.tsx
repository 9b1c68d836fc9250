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

export type ImportRequest = ({ isRandom: true } & RandomDraw) | { isRandom: false; selectedActivities: Question[] }

export interface ImportModalProps {
  isActive?: boolean
  /** The dialog stays open until its owner closes it. */
  onImportClick: (request: ImportRequest) => Promise<unknown>
  onModalExit: () => unknown
}

/** Chooses questions of an assessment, an item bank or a lesson, one by one or at random. */
export default function ImportModal({ isActive = false, onImportClick, onModalExit }: ImportModalProps) {
  const texts = lang.assessmentImport.modal
  const [source, setSource] = useState<Omit<RandomDraw, 'count'>>()
  const [choice, setChoice] = useState<Choice>(NOTHING)
  const [isBusy, setBusy] = useState(false)

  const handleSource = (resource?: ResourceItem) => {
    if (resource?.objectId === source?.sourceId) return
    // The list offers these kinds alone.
    const sourceType = resource?.objectType as ImportSourceType
    setSource(resource?.objectId ? { sourceId: resource.objectId, sourceType } : undefined)
    setChoice(NOTHING)
  }
  const submit = async () => {
    if (!source) return
    setBusy(true)
    const request: ImportRequest =
      choice.way === 'random'
        ? { isRandom: true, count: choice.count, ...source }
        : { isRandom: false, selectedActivities: choice.questions }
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
      disableSubmit={isBusy || countOf(choice) === 0}
      submitButtonAction={submit}
      onClose={onModalExit}
    >
      <div className="ab-import__columns" aria-busy={isBusy}>
        <ImportResourceList onResourceDidSelect={handleSource} onSearchDidClear={() => handleSource()} />
        <ImportQuestionPanel key={source?.sourceId} source={source} choice={choice} onChoose={setChoice} />
      </div>
    </Modal>
  )
}
