/*
 * Shows the user's connect code with one button that makes a code or removes the existing one. The
 * loaded code is the starting point, and the result of a later request takes its place. Nothing is
 * registered with the section form, so these actions never make the section dirty.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { ProfileService } from '#marketplace/publishing/ProfileService.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import type { SectionProps } from './section.ts'

export function ConnectCodeSection({ store }: SectionProps) {
  const { title, bodyText } = lang.user.editAccount.fieldLabels.connectCode.infoBox
  return (
    <>
      <ConnectCodeControl reportProfileOutOfDate={store.reportProfileOutOfDate} />
      <div className="alert">
        <span className="p-icon-info-circle" aria-hidden="true" />
        <div>
          <b>{title}</b>
          <p>{bodyText}</p>
        </div>
      </div>
    </>
  )
}

/** The code is made and removed at once, without a Save. */
function ConnectCodeControl({ reportProfileOutOfDate }: { reportProfileOutOfDate: () => void }) {
  const { fieldLabels, buttons, toasters } = lang.user.editAccount
  const { value: loaded } = useLoaded('own', ProfileService.getConnectCode)
  const [changed, setChanged] = useState<string>()
  const [isBusy, setIsBusy] = useState(false)
  // The `??` matters: after a removal `changed` is '', which must win over the loaded code. With
  // 'AB12' loaded and then removed, `||` would bring 'AB12' back.
  const connectCode = changed ?? (typeof loaded === 'string' ? loaded : '')

  const handleClick = async () => {
    // Ignores clicks while a request is under way, so that a second one can't make or remove a
    // code on top of the first.
    if (isBusy) return
    setIsBusy(true)
    const request = connectCode ? ProfileService.removeConnectCode() : ProfileService.generateConnectCode()
    // A rejected request becomes undefined, so it ends in the same failure branch as an answer
    // without data.
    const data = await request.then(
      (answer) => answer.data,
      () => undefined,
    )
    setIsBusy(false)
    if (data) {
      // A text is the new code. Any other truthy answer confirms a removal and clears the field.
      setChanged(typeof data === 'string' ? data : '')
      reportProfileOutOfDate()
    } else {
      // connectCode still holds the value from the time of the click, so the message fits the
      // action that was tried.
      showNotice({
        type: 'error',
        text: toasters.connectCode[connectCode ? 'removeConnectCodeFail' : 'createConnectCodeFail'],
      })
    }
  }
  return (
    <Field label={fieldLabels.connectCodeLabel}>
      {({ id }) => (
        <div className="ov-section-form__line">
          <input
            id={id}
            name="connectCode"
            className="form-control connect-code-input"
            value={connectCode}
            readOnly
            disabled={!connectCode}
          />
          <Button
            wrapperCls="connect-code-button"
            text={connectCode ? buttons.connectCodeRemoveCodeBtn : buttons.connectCodeNewCodeBtn}
            isLoading={isBusy}
            action={handleClick}
          />
        </div>
      )}
    </Field>
  )
}
