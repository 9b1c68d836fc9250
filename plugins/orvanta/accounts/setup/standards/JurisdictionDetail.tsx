import { useState } from 'react'
import { Awaited } from '#classes/class-page/shell/blocks.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import type { AdminJurisdiction, AdminStandard } from '#tenant-server/contract/setup.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import { showDone } from '../notices.ts'
import { Check, DetailFrame } from '../page/parts.tsx'

interface JurisdictionDetailProps {
  jurisdictionItem: AdminJurisdiction
  onDetailsDidChange: (jurisdiction: AdminJurisdiction) => void
}

/** A box for each standard of a set. */
export function JurisdictionDetail({ jurisdictionItem: jurisdiction, onDetailsDidChange }: JurisdictionDetailProps) {
  const { selectStandards, actions, toasters } = lang.standards.standardsSetup.standardsDetails
  const loaded = useLoaded(jurisdiction.id, () => StandardsService.getAdminStandards<AdminStandard>(jurisdiction.id))
  const standards = loaded.value?.data ?? []
  const [saved, setSaved] = useState<string[]>()
  const [draft, setDraft] = useState<string[]>()
  const [isSaving, setSaving] = useState(false)
  const stored = saved ?? standards.filter(({ selected }) => selected).map(({ id }) => id)
  const chosen = draft ?? stored
  const isChanged = standards.some(({ id }) => chosen.includes(id) !== stored.includes(id))
  useUnsaved(isChanged)

  const handleSave = async () => {
    if (isSaving) return
    setSaving(true)
    try {
      await StandardsService.saveAdminStandards(jurisdiction.id, chosen, stored)
      setSaved(chosen)
      showDone(toasters.saveSuccess)
      onDetailsDidChange({ ...jurisdiction, selectedStandards: chosen.length })
    } catch (failure) {
      showRefusal(failure, toasters.saveFail)
    } finally {
      setSaving(false)
    }
  }
  const buttons = (
    <>
      <Button text={actions.cancel} disabled={!isChanged} action={() => setDraft(undefined)} />
      <Button icon="p-icon-save" text={actions.save} disabled={!isChanged} isLoading={isSaving} action={handleSave} />
    </>
  )
  return (
    <DetailFrame title={jurisdiction.name} actions={buttons}>
      <p className="ov-class-note">{lang.config.standards.hint}</p>
      <Awaited answer={loaded}>
        {() => (
          <>
            <div className="ov-buttons">
              <Button text={actions.selectAll} action={() => setDraft(standards.map(({ id }) => id))} />
              <Button text={actions.selectNone} action={() => setDraft([])} />
            </div>
            <fieldset className="ov-setup-group">
              <legend>{selectStandards}</legend>
              {standards.map(({ id, title, description }) => (
                <Check
                  key={id}
                  label={title}
                  hint={description}
                  checked={chosen.includes(id)}
                  onChange={(isOn) => setDraft(isOn ? [...chosen, id] : chosen.filter((other) => other !== id))}
                />
              ))}
            </fieldset>
          </>
        )}
      </Awaited>
    </DetailFrame>
  )
}
