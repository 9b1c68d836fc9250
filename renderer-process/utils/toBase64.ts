/** The content as it travels to main, which takes text. */
export async function toBase64(data: Blob): Promise<string> {
  const reader = new FileReader()
  await new Promise((resolve, reject) => {
    reader.onload = resolve
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(data)
  })
  const address = reader.result as string
  // The type before it may hold commas, too: a film with sound names both its codecs.
  return address.slice(address.lastIndexOf(',') + 1)
}
