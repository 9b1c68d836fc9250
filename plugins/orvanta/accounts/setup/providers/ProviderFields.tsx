/*
 * Draws the form for one provider record and reports edits without storing them. The chosen type
 * decides which inputs appear, through `flags` and a few members of the type itself; without a
 * type only the drop-down is shown. Text and switch edits leave through `onChange` as an object
 * with the one changed member, which the caller must merge into its record. A change of type takes
 * the separate path `onTypeChange`, since it affects more than one member.
 */
import type { ComponentProps } from 'react'
import { Facts } from '#classes/class-page/shell/blocks.tsx'
import { lang } from '#foundation/locale/lang.ts'
import type {
  AuthenticationProviderRecord,
  ProviderSecrets,
  ProviderSettings,
  ProviderType,
} from '#tenant-server/contract/setup.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { Check } from '../page/parts.tsx'
import type { ProviderFlags } from './providerFlags.ts'

interface ProviderFieldsProps {
  record: AuthenticationProviderRecord
  types: ProviderType[]
  flags: ProviderFlags
  typeError?: string
  /**
   * Called with undefined when the user goes back to the entry that stands for no choice.
   */
  onTypeChange: (type?: ProviderType) => void
  onChange: (changes: AuthenticationProviderRecord) => unknown
}

/**
 * Limits the `text` helper to members that are edited as text; the switches have their own short
 * list in `check`.
 */
type TextMember = keyof ProviderSettings | keyof ProviderSecrets | 'providerName'

/** The inputs that a provider's type needs. */
export function ProviderFields({ record, types, flags, typeError, onTypeChange, onChange }: ProviderFieldsProps) {
  const { labels, choose, operatorHint, accountsHint } = lang.tenantAdmin.authentication
  const { readOnly } = record
  // Stays undefined while the record has no type or one that is not among `types`; the inputs
  // below the drop-down are then left out.
  const type = types.find(({ id }) => id === record.authProviderId)
  // The entry put in front shifts all places by one, which is why `onSelect` subtracts 1: the
  // entry at 2 gives `types[1]`, and the first gives `types[-1]`, which is undefined. Both lists
  // must keep the same order. Its id '' is also what the drop-down's value falls back to when
  // there is no type.
  const entries = [{ id: '', name: choose }, ...types.map(({ id, shortName }) => ({ id, name: shortName }))]
  // `more` is spread last, so it can replace the defaults, as the password settings do with
  // `autoComplete`. A missing member is shown as '', which keeps the input controlled from the
  // start.
  const text = (member: TextMember, label: string, more?: Partial<ComponentProps<typeof TextField>>) => (
    <TextField
      label={label}
      autoComplete="off"
      readOnly={readOnly}
      value={record[member] ?? ''}
      onChange={(value) => onChange({ [member]: value })}
      {...more}
    />
  )
  // Shared by the OAuth secret and the LDAP admin password. The hint appears only when the record
  // says that a secret is stored.
  const secret = {
    type: 'password',
    autoComplete: 'new-password',
    hint: record.hasSecret ? labels.secretKept : undefined,
  }
  // The member's name becomes the key of the change, so ticking 'active' reports `{ active: true
  // }`.
  const check = (member: 'active' | 'uiLoginEnabled' | 'driveEnabled', label: string) => (
    <Check
      label={label}
      checked={record[member]}
      disabled={readOnly}
      onChange={(isOn) => onChange({ [member]: isOn })}
    />
  )
  // LDAP sets two flags' worth of conditions: its own inputs come from `isLDAP`, and the metadata
  // input excludes it, since `isSAMLorLDAP` covers both. The login switch needs both `isUILogin`
  // and `keepsLogin`, while the drive switch needs only `keepsDrive`. For a read-only record the
  // OAuth secret is left out altogether, whereas the other text inputs stay visible but locked.
  return (
    <div className="ov-stack">
      {readOnly && <p className="ov-class-note">{operatorHint}</p>}
      <Field label={labels.type} error={typeError}>
        {(control) => (
          <DropdownList
            {...control}
            data={entries}
            textField="name"
            valueField="id"
            readOnly={readOnly}
            value={entries.find(({ id }) => id === (type?.id ?? ''))}
            onSelect={(entry) => onTypeChange(types[entries.indexOf(entry as never) - 1])}
          />
        )}
      </Field>
      {type && (
        <>
          {flags.isUILogin && <p className="ov-class-note">{accountsHint}</p>}
          {text('providerName', labels.providerName, { maxLength: 100 })}
          {flags.isOAUTH && text('key', labels.key)}
          {flags.isOAUTH && !readOnly && text('secret', labels.secret, secret)}
          {flags.isLDAP && (
            <>
              {text('url', labels.url, { hint: labels.urlHint })}
              {text('base', labels.base)}
              {text('filter', labels.filter, { hint: labels.filterHint })}
              {text('adminUser', labels.adminUser)}
              {text('adminPassword', labels.adminPassword, secret)}
              {text('certificate', labels.certificate, { isMultiline: true, hint: labels.certificateHint })}
            </>
          )}
          {flags.isSAMLorLDAP && !flags.isLDAP && text('metadata', labels.metadata, { isMultiline: true })}
          {type.shortName === 'adfs' && text('buttonColorCode', labels.buttonColor, { type: 'color' })}
          <div>
            {check('active', labels.active)}
            {flags.isUILogin && flags.keepsLogin && check('uiLoginEnabled', labels.uiLogin)}
            {flags.keepsDrive && check('driveEnabled', labels.drive)}
          </div>
          {type.returnAddresses.length > 0 && (
            <Facts
              facts={[
                [labels.returnAddress, type.returnAddresses.map((address) => <code key={address}>{address}</code>)],
              ]}
            />
          )}
        </>
      )}
    </div>
  )
}
