/*
 * Draws the captcha's signs and some crossing curves onto a canvas and returns it as a PNG. The
 * font is registered from inlined data at load, before any drawing can ask for it by name.
 */
import { randomInt } from 'node:crypto'
import font from '@fontsource-variable/commissioner/files/commissioner-latin-wght-normal.woff2?inline'
import { createCanvas, GlobalFonts } from '@napi-rs/canvas'

const [WIDTH, HEIGHT] = [480, 140]
const INKS = ['#3b2a5e', '#14606b', '#7a2e1f', '#1f4f8f']

// A server may have no fonts of its own.
GlobalFonts.register(Buffer.from(font.slice(font.indexOf(',') + 1), 'base64'), 'Captcha')

/** A PNG of a few signs, each tilted and shifted, with lines across them. */
export function drawCaptcha(signs: string): Promise<Buffer> {
  const canvas = createCanvas(WIDTH, HEIGHT)
  const pen = canvas.getContext('2d')
  const chooseInk = () => {
    pen.fillStyle = pen.strokeStyle = INKS[randomInt(INKS.length)]!
  }
  pen.fillStyle = '#f4f2f8'
  pen.fillRect(0, 0, WIDTH, HEIGHT)
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  pen.lineWidth = 3
  for (const [index, sign] of Array.from(signs).entries()) {
    pen.save()
    chooseInk()
    pen.font = `${randomInt(76, 96)}px Captcha`
    // Five signs have their centres at 80, 160, 240, 320 and 400 of 480, each then moved by up to
    // 8 sideways and 16 up or down.
    pen.translate((WIDTH * (index + 1)) / (signs.length + 1) + randomInt(-8, 9), HEIGHT / 2 + randomInt(-16, 17))
    // Between -0.35 and 0.35 radians, about 20 degrees either way.
    pen.rotate(randomInt(-35, 36) / 100)
    pen.fillText(sign, 0, 0)
    pen.strokeText(sign, 0, 0)
    // Undoes the shift and tilt, which would otherwise add up from sign to sign.
    pen.restore()
  }
  const anyHeight = () => randomInt(HEIGHT)
  for (let line = 0; line < 5; line++) {
    chooseInk()
    pen.beginPath()
    pen.moveTo(0, anyHeight())
    pen.bezierCurveTo(WIDTH / 3, anyHeight(), (WIDTH * 2) / 3, anyHeight(), WIDTH, anyHeight())
    pen.stroke()
  }
  return canvas.encode('png')
}
