/*
 * Shows the saved schools as rows that can be ticked, edited and removed, with a blank row in
 * front for adding one. The JSON that the host hands over becomes a TenantList, which the rows
 * change directly and whose changes redraw them through MobX. Nothing goes back to the host until
 * it calls saveTenantInfo, which this page installs.
 */
import './tenants.css'
import { observer } from 'mobx-react-lite'
import { type FormEvent, useEffect, useState } from 'react'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ExternalPage } from '../../ExternalPage.tsx'
import { type TenantEntry, TenantList } from './TenantList.ts'

/** The presentation add-in's page for its list of schools. The add-in says when it is saved. */
export default observer(function TenantSelectPage() {
  const { websiteAddress, selectAddress } = lang.security.tenantSelect
  // The initializer runs on the first render only, so later renders keep what has been edited
  // instead of reading the saved list again.
  const [list] = useState(() => new TenantList(checkTenantInfo()))
  useEffect(() => {
    orVantaAppQuery.saveTenantInfo = () => {
      const saved = list.toSaved()
      // With a bad address toSaved gives undefined and the host is told nothing; the entry at
      // fault is open by then and shows its message. An empty list is still saved, as "[]".
      if (saved !== undefined) orVantaAppQuery.setTenantInfo?.(saved)
    }
  }, [list])
  return (
    <ExternalPage wrapperCls="tenant-select">
      <h1>{websiteAddress}</h1>
      <p>{selectAddress}</p>
      <ul className="ov-tenants">
        {list.entries.map((entry) => (
          <TenantRow key={entry.id} list={list} entry={entry} />
        ))}
      </ul>
    </ExternalPage>
  )
})

/**
 * Being an observer itself, a row follows the fields of its own entry without the whole page
 * rendering again.
 */
const TenantRow = observer(function TenantRow({ list, entry }: { list: TenantList; entry: TenantEntry }) {
  const texts = lang.security.tenantSelect
  // While an accepted address is being edited, this stays the last accepted one, since urlTitle
  // changes only on acceptance.
  const title = entry.urlTitle || entry.url
  // The blank row has id 0: it gets a plus sign, but no tick and no remove button.
  const isAccepted = entry.id !== 0
  const handleSubmit = (event: FormEvent) => {
    // Without this, Enter would make the browser submit the form and load the page anew, losing
    // unsaved edits.
    event.preventDefault()
    list.confirm(entry)
  }
  return (
    <li className="item">
      <div className="ov-tenants__row">
        {isAccepted && (
          <Tick
            group="tenantSelect"
            checked={Boolean(entry.selected)}
            onChange={() => list.handleSelectedChange(entry)}
          >
            <span className="ov-hidden-label">{title}</span>
          </Tick>
        )}
        <button
          type="button"
          className="list-item"
          aria-expanded={entry.editMode}
          onClick={() => list.onItemSelect(entry)}
        >
          {!isAccepted && <span className="p-icon-plus" aria-hidden="true" />}
          <span className="ov-grow">
            <bdi>{title}</bdi>
            {entry.info && <span className="item-info-desc help-block">{entry.info}</span>}
          </span>
        </button>
        {isAccepted && (
          <Button
            buttonType={3}
            wrapperCls="tenant-remove mod-icon"
            icon="p-icon-times-circle"
            tooltip={texts.remove}
            action={() => list.onItemDelete(entry)}
          />
        )}
      </div>
      {entry.editMode && (
        <form noValidate onSubmit={handleSubmit}>
          <TextField
            label={texts.editInfo}
            inputMode="url"
            maxLength={50}
            placeholder="https://school.orvanta.example"
            value={entry.url}
            error={entry.urlIsInvalid ? entry.validationMessage : undefined}
            onChange={(url) => list.onUrlChange(entry, url)}
          />
        </form>
      )}
    </li>
  )
})

function checkTenantInfo(): TenantEntry[] {
  try {
    // A host without getTenantInfo and one that returns an empty string both count as an empty
    // list.
    const saved: unknown = JSON.parse(orVantaAppQuery.getTenantInfo?.() || '[]')
    return Array.isArray(saved) ? saved : []
  } catch (error) {
    // Text that isn't JSON is logged and the page starts empty, so it can still be used.
    ErrorLog.error('TenantSelectPage -> checkTenantInfo', error)
    return []
  }
}
