import clsx from 'clsx'
import { type ChangeEvent, type ComponentProps, memo, useRef } from 'react'
import { Button } from './Button.tsx'

export interface FileButtonProps {
  onFileSelected: (files: FileList) => unknown
  text?: string
  disabled?: boolean
  wrapperCls?: string
  buttonCls?: string
  labelCls?: string
  formLabel?: string
  inputCls?: string
  fileTypes?: string
  /** Further attributes of the file input; they win over the ones above. */
  inputProps?: ComponentProps<'input'>
}

/** A button that opens the system's file picker. */
export const FileButton = memo(function FileButton({
  onFileSelected,
  text = '',
  disabled = false,
  wrapperCls = 'file-uploader',
  buttonCls = 'p-icon-file-upload',
  labelCls = 'file-uploader-label',
  formLabel = 'no-form',
  inputCls = 'file-input',
  fileTypes = 'image/*',
  inputProps = {},
}: FileButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  const handleChange = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    if (!currentTarget.files) return
    // A list of its own: the input's one empties with the reset, which lets the same file be chosen again.
    const files = copyOf(currentTarget.files)
    currentTarget.value = ''
    onFileSelected(files)
  }
  return (
    <div className={wrapperCls}>
      <Button
        buttonType={4}
        icon="upload"
        text={text}
        disabled={disabled}
        wrapperCls={clsx(buttonCls, 'file-button-base')}
        onClick={() => input.current?.click()}
      />
      <label className={labelCls} htmlFor={formLabel}>
        <input
          ref={input}
          type="file"
          className={inputCls}
          accept={fileTypes}
          aria-label={text || undefined}
          tabIndex={-1}
          onChange={handleChange}
          {...inputProps}
        />
      </label>
    </div>
  )
})

function copyOf(files: FileList): FileList {
  const transfer = new DataTransfer()
  for (const file of files) transfer.items.add(file)
  return transfer.files
}
