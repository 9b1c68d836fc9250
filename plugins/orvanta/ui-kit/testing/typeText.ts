/** Writes into a field as a user does: React notices only what goes past the value that it has set itself. */
export function typeText(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  const { prototype } = field.tagName === 'TEXTAREA' ? HTMLTextAreaElement : HTMLInputElement
  Object.getOwnPropertyDescriptor(prototype, 'value')!.set!.call(field, text)
  field.dispatchEvent(new Event('input', { bubbles: true }))
}
