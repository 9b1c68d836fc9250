import { QRCodeSVG } from 'qrcode.react'
import { type ComponentProps, memo } from 'react'

type QrCodeProps = Pick<ComponentProps<typeof QRCodeSVG>, 'value' | 'size' | 'bgColor' | 'fgColor' | 'level'>

/** Black on white unless told otherwise: a camera reads it, not a person. */
export const QrCode = memo(function QrCode({ size = 180, level = 'L', ...props }: QrCodeProps) {
  return <QRCodeSVG size={size} level={level} {...props} />
})
