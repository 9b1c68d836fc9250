/** Packs pictures beside the page, which draws the next one meanwhile. Answers in base64. */
addEventListener('message', async ({ data: bitmap }: MessageEvent<ImageBitmap>) => {
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
  canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(bitmap)
  const reader = new FileReader()
  reader.onload = () => postMessage(String(reader.result).replace(/^[^,]*,/, ''))
  reader.readAsDataURL(await canvas.convertToBlob({ type: 'image/png' }))
})
