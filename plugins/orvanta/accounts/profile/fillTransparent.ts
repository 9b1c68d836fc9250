/** Makes every pixel opaque, in place. What was transparent turns white: a JPEG would show it black. */
export function fillTransparent(pixels: Uint8ClampedArray): void {
  for (let at = 0; at < pixels.length; at += 4) {
    if (pixels[at + 3] === 255) continue
    for (let channel = at; channel < at + 3; channel++) pixels[channel] ||= 255
    pixels[at + 3] = 255
  }
}
