const drawings = new Map<string, string>()

/** A CSS cursor made of one of the kit's icons, with a rim that sets it off from any ground. */
export function iconCursor(iconClass: string, color: string, size: number, hotX: number, hotY: number): string {
  const drawing = drawingOf(iconClass)
  if (!drawing) return 'crosshair'
  const rim = /^(#000|#000000|black)$/i.test(color) ? '#efefef' : '#000000'
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 24 24" fill="none" ` +
    `stroke-linecap="round" stroke-linejoin="round"><g stroke="${rim}" stroke-width="3.5">${drawing}</g>` +
    `<g stroke="${color.replace(/["<&]/g, '')}" stroke-width="2">${drawing}</g></svg>`
  return `url("data:image/svg+xml,${encodeURIComponent(picture)}") ${hotX} ${hotY}, crosshair`
}

/** The paths of an icon, out of the style sheet that masks with them. */
function drawingOf(iconClass: string): string | undefined {
  if (!drawings.has(iconClass)) {
    const probe = Object.assign(document.createElement('span'), { className: iconClass, hidden: true })
    document.body.append(probe)
    const address = /,(.*)["']\)/.exec(getComputedStyle(probe).getPropertyValue('--ov-icon'))?.[1] ?? ''
    probe.remove()
    const drawing = /<svg[^>]*>(.*)<\/svg>/s.exec(decodeURIComponent(address))?.[1]
    if (drawing) drawings.set(iconClass, drawing)
  }
  return drawings.get(iconClass)
}
