/*
 * Edits an embeddable as a form entry and turns that entry back into a component blob. The entry
 * comes from the draft if something was typed for the present selection, otherwise from the
 * selected embeddable, or is blank. At each render blobOf tries to build the blob, and its result
 * decides whether the form can be submitted and what is sent. Submitting and cancelling both drop
 * the draft before they call the caller.
 */
import { type ChangeEvent, useState } from 'react'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { escapeHtml } from '#foundation/utils/escapeHtml.ts'
import { htmlBlob, linkBlob } from '#lesson/commands/generateComponentData.ts'
import type { Component, ComponentBlob } from '#lesson/model/Component.ts'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { Panel } from './Panel.tsx'

interface EmbeddableEntryPanelProps {
  selectedComponents: readonly Component[]
  /** With the embeddable that was being edited, if any. */
  onSubmit: (blob: ComponentBlob, edited?: Component) => unknown
  onCancel: () => unknown
}

/**
 * Looks for "<" followed directly by a letter: "<p>" counts as markup, "a < b" doesn't.
 */
const hasMarkup = (text = '') => /<[a-z]/i.test(text)

/** A web address, shown in a frame or as a link, or a piece of HTML. A selected embeddable fills the form. */
export function EmbeddableEntryPanel({
  selectedComponents: [selected],
  onSubmit,
  onCancel,
}: EmbeddableEntryPanelProps) {
  // A selected component of another type is ignored, and the form then adds a new embeddable
  // instead of changing one.
  const edited = selected?.type === COMPONENT_TYPE.EMBEDDABLE ? selected : undefined
  // The draft carries the id of the embeddable for which it was typed, or none for a new one.
  const [draft, setDraft] = useState<{ id?: string; entry: Entry }>()
  // Holds back the error for a bad address until the field has been left once, so that it doesn't
  // show during the first typing.
  const [wasLeft, setWasLeft] = useState(false)
  // A draft counts only while its embeddable is the selected one. Selecting another shows that
  // one's values, so text typed for one can't end up in the other.
  const custom = draft && draft.id === edited?.id ? draft.entry : entryOf(edited?.blob)
  const blob = blobOf(custom)
  const texts = lang.core.embeddable.entryPrompt

  // The first change copies the whole shown entry into the draft; from then on later changes of
  // the selected blob no longer show in the form.
  const change = (changes: Partial<Entry>) => setDraft({ id: edited?.id, entry: { ...custom, ...changes } })
  const text = (name: 'urlTitle' | 'urlLink' | 'html', placeholder: string) => ({
    name,
    placeholder,
    className: 'form-control',
    value: custom[name],
    onChange: ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => change({ [name]: target.value }),
  })
  // Clearing first loses nothing: the callback works with the blob of the render in which it was
  // made, and a state update doesn't alter that.
  const closing = (close: () => unknown) => () => {
    setDraft(undefined)
    setWasLeft(false)
    close()
  }
  return (
    <Panel
      title={texts.addTitle}
      submitText={edited ? texts.updateBtnLbl : texts.addBtnLbl}
      canSubmit={Boolean(blob)}
      onSubmit={closing(() => blob && onSubmit(blob, edited))}
      onCancel={closing(onCancel)}
    >
      <div className="ov-segmented">
        <button
          type="button"
          className="p-icon-chain"
          aria-pressed={!custom.isHtml}
          onClick={() => change({ isHtml: false })}
        >
          {texts.customUrlControlsLbl}
        </button>
        <button
          type="button"
          className="p-icon-embed"
          aria-pressed={custom.isHtml}
          onClick={() => change({ isHtml: true })}
        >
          {texts.customHtmlControlsLbl}
        </button>
      </div>
      {custom.isHtml ? (
        <Field label={texts.customHtmlLbl}>
          {({ id }) => <textarea id={id} rows={8} dir="ltr" required {...text('html', texts.customHtmlPlaceholder)} />}
        </Field>
      ) : (
        <>
          <Field label={texts.customUrlTitleLbl}>
            {({ id }) => <input id={id} {...text('urlTitle', texts.customUrlTitlePlaceholder)} />}
          </Field>
          <Field label={texts.customUrlLinkLbl} error={wasLeft && !blob && custom.urlLink !== '' && texts.invalidLink}>
            {({ id }) => (
              <input
                id={id}
                type="url"
                dir="ltr"
                required
                {...text('urlLink', texts.customUrlLinkPlaceholder)}
                onBlur={() => setWasLeft(true)}
              />
            )}
          </Field>
          <Field label={texts.options}>
            {({ id }) => (
              <div>
                <Tick id={id} checked={custom.isLink} onChange={(isLink) => change({ isLink })}>
                  {texts.displayLinkLbl}
                </Tick>
              </div>
            )}
          </Field>
        </>
      )}
    </Panel>
  )
}

type Entry = ReturnType<typeof entryOf>

function entryOf({ content = '', url = '', title = '', isLink = false }: ComponentBlob = {}) {
  // Content without markup isn't taken as HTML: the form then opens on the address side and the
  // HTML field stays empty.
  const isHtml = hasMarkup(content)
  return { isHtml, html: isHtml ? content : '', urlLink: url, urlTitle: title, isLink }
}

/** Nothing while the form can't be submitted. */
function blobOf({ isHtml, html, urlLink, urlTitle, isLink }: Entry): ComponentBlob | undefined {
  // Blank HTML gives nothing. Text without markup is escaped and wrapped in a paragraph, so "a <
  // b" is shown as typed instead of being read as a tag.
  if (isHtml) return html.trim() ? htmlBlob(hasMarkup(html) ? html : `<p>${escapeHtml(html)}</p>`) : undefined
  const address = toWebAddress(urlLink)
  // An address typed with "http:" keeps it. If the scheme was left out and toWebAddress returns
  // one with "http:", it is changed to "https:".
  const isSchemeTyped = /^http:/i.test(urlLink.trim())
  return address
    ? linkBlob(isSchemeTyped ? address : address.replace(/^http:/, 'https:'), { title: urlTitle.trim(), isLink })
    : undefined
}
