/*
 * Shows one drop-down for each shared folder and reports the picks to the parent. A pick goes into
 * local state and, as part of the complete list, to onChange, so the parent can simply replace
 * what it held. A folder without a pick shows the proposed colleague and is missing from the
 * reported list.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Heir, LeftFolder, Named } from '#tenant-server/contract/setup.ts'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'

interface HeirChoiceProps {
  folders: readonly LeftFolder[]
  /** Those that differ from what the school proposes. */
  onChange: (heirs: Heir[]) => void
}

/** Who takes over what an account has in shared folders, when it is closed or deleted. */
export function HeirChoice({ folders, onChange }: HeirChoiceProps) {
  const [heirs, setHeirs] = useState<Heir[]>([])
  const choose = (folderId: string, userId: string) => {
    // An earlier pick for the same folder is taken out first, so a folder occurs at most once in
    // the list.
    const others = heirs.filter((heir) => heir.folderId !== folderId)
    setHeirs([...others, { folderId, userId }])
    onChange([...others, { folderId, userId }])
  }
  // This return has to stay below useState, since hooks must run in the same order on each render.
  if (folders.length === 0) return null
  return (
    <fieldset className="ov-setup-group ov-stack">
      <legend>{lang.config.actions.chooseHeirs}</legend>
      {folders.map(({ id, name, heirs: colleagues, proposed }) => (
        <Field key={id} label={name}>
          {(control) => (
            <DropdownList
              {...control}
              data={colleagues}
              valueField="id"
              textField="name"
              value={heirs.find(({ folderId }) => folderId === id)?.userId ?? proposed}
              onChange={(colleague) => choose(id, (colleague as Named).id)}
            />
          )}
        </Field>
      ))}
    </fieldset>
  )
}
