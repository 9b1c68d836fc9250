/** Packs pictures away from the page, whose thread would do it only when it has nothing else to do. Answers in base64. */
addEventListener('message', async ({ data: bitmap }: MessageEvent<ImageBitmap>) => {
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
  canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(bitmap)
  const picture = await canvas.convertToBlob({ type: 'image/png' })
  const reader = new FileReader()
  reader.onload = () => postMessage(String(reader.result).replace(/^[^,]*,/, ''))
  reader.readAsDataURL(picture)
})
