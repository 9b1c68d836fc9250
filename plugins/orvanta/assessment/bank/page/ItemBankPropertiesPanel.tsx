/*
 * Renders the form for a bank's own name, categorization and description. It keeps no state: the
 * values come from item, and an edit goes up through onEdit as a function from one bank to the
 * next. Messages come from findBankFaults, and only once valid is false, so a new bank is not
 * marked as faulty before it has been checked.
 */
import { lang } from '#foundation/locale/lang.ts'
import { BANK_LIMITS } from '#tenant-server/contract/itemBanks.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { CategorizationForm } from '../detail/CategorizationForm.tsx'
import { type FormProps, QuestionFormBase } from '../detail/QuestionFormBase.tsx'
import type { ActivityBank } from '../services/ActivityBank.ts'
import { sharedTexts } from '../texts.ts'
import { findBankFaults } from './findBankFaults.ts'

export interface ItemBankPropertiesPanelProps extends FormProps<ActivityBank> {
  isNewItemBank: boolean
  /** False after a check has failed. */
  valid: boolean
}

/** The bank's own name, filing and description. */
export function ItemBankPropertiesPanel({ item, isNewItemBank, valid, onEdit }: ItemBankPropertiesPanelProps) {
  // Spreads the bank handed to the callback, not the item of this render, so an edit does not put
  // back stale values of the other fields.
  const change = (fields: Partial<ActivityBank>) => onEdit((bank) => ({ ...bank, ...fields }))
  // Worked out anew on each render while valid is false, so a message goes as soon as its text is
  // right: a name of spaces gives the required message, and one typed letter removes it.
  const faults = valid ? {} : findBankFaults(item)
  return (
    <QuestionFormBase title={lang.bank.builder.properties}>
      <div className="ov-bank-fields mod-padded">
        {isNewItemBank && (
          <p className="alert">
            <span className="p-icon-info-circle" aria-hidden />
            {lang.bank.builder.newHint}
          </p>
        )}
        <TextField
          name="name"
          required
          autoFocus={isNewItemBank}
          autoComplete="off"
          label={sharedTexts().titleLbl}
          maxLength={BANK_LIMITS.name}
          readOnly={item.isProtected}
          error={faults.name}
          value={item.name ?? ''}
          onChange={(name) => change({ name })}
        />
        <h3>{sharedTexts().categorizationLbl}</h3>
        <CategorizationForm item={item} onCategorizationDidChange={change} />
        <TextField
          name="description"
          isMultiline
          label={sharedTexts().descriptionLbl}
          maxLength={BANK_LIMITS.description}
          readOnly={item.isProtected}
          error={faults.description}
          value={item.description ?? ''}
          onChange={(description) => change({ description })}
        />
      </div>
    </QuestionFormBase>
  )
}
