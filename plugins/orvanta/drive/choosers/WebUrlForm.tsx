/*
 * Lets the user type a title and a web address and hands both to the owner as a `WebLink`. The raw
 * text stays in the form's own state, while the owner gets the normalised address or an empty
 * string, so an empty `url` tells it that the link can't be used yet.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { toWebAddress, withScheme } from '../services/toWebAddress.ts'

export interface WebLink {
  type: 'link'
  title: string
  url: string
}

/** A title and a link. Every keystroke is reported; the `url` is empty until it is a web address. */
export function WebUrlForm({ onUrlChange }: { onUrlChange: (link: WebLink) => unknown }) {
  const texts = lang.resourceAttachment.webUrlForm
  const [typed, setTyped] = useState({ title: '', url: '' })
  // Set when the address field is first left and not reset, so nobody is told off halfway through
  // the first typing.
  const [isChecked, setChecked] = useState(false)
  const change = (next: typeof typed) => {
    setTyped(next)
    onUrlChange({ type: 'link', title: next.title, url: toWebAddress(next.url) ?? '' })
  }
  // An empty address counts as unfinished, not as wrong, and shows no error.
  const isWrong = isChecked && typed.url.trim() !== '' && !toWebAddress(typed.url)
  return (
    <form className="ov-stack" onSubmit={(event) => event.preventDefault()}>
      <TextField
        label={texts.inputTitle}
        placeholder={texts.inputTitlePlaceholder}
        value={typed.title}
        onChange={(title) => change({ ...typed, title })}
      />
      <TextField
        label={texts.inputLinkTitle}
        placeholder={texts.inputLinkTitlePlaceholder}
        inputMode="url"
        value={typed.url}
        error={isWrong ? stringFormat(lang.drive.details.errors.urlRequired, withScheme(typed.url)) : undefined}
        onChange={(url) => change({ ...typed, url })}
        onBlur={() => setChecked(true)}
      />
    </form>
  )
}
