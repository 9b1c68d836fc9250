const TEMPLATE = 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'
const STRIPPED = /^[0-9a-f]{12}4[0-9a-f]{3}[89ab][0-9a-f]{15}$/i
const DASHED = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i

/** A new id for a record: 32 hexadecimal digits, or 36 characters with dashes. */
export function generateHouseId(strip = true): string {
  // The quick way is missing on pages of a plain http host.
  const id = 'randomUUID' in crypto ? crypto.randomUUID() : drawId()
  return strip ? id.replaceAll('-', '') : id
}

function drawId(): string {
  const random = crypto.getRandomValues(new Uint8Array(TEMPLATE.length))
  return TEMPLATE.replace(/[xy]/g, (letter, index: number) => {
    const digit = random[index]! & 15
    return (letter === 'x' ? digit : (digit & 3) | 8).toString(16)
  })
}

/** Odd numbers far apart: each gives 32 bits of an id. */
const FACTORS = [0x9e3779b1, 0x85ebca77, 0xc2b2ae3d, 0x27d4eb2f]

/** The id that these names lead to, the same on every machine. */
export function deriveHouseId(...names: string[]): string {
  const text = names.join('\n')
  const sums = FACTORS.map((factor) => {
    let sum = factor
    for (const sign of text) {
      sum = Math.imul(sum ^ sign.codePointAt(0)!, factor)
      sum ^= sum >>> 15
    }
    return (sum >>> 0).toString(16).padStart(8, '0')
  })
  const digits = sums.join('')
  return `${digits.slice(0, 12)}4${digits.slice(13, 16)}8${digits.slice(17)}`
}

export function generateHouseList(count: number, strip = true): string[] {
  return Array.from({ length: count }, () => generateHouseId(strip))
}

export function validateHouseId(id: unknown, strip = true): id is string {
  if (typeof id !== 'string' || (id !== id.toLowerCase() && id !== id.toUpperCase())) return false
  const variant = id.charAt(strip ? 16 : 19)
  return (strip ? STRIPPED : DASHED).test(id) && variant === variant.toLowerCase()
}

export function assertHouseId(id: string, strip = true): string {
  if (validateHouseId(id, strip)) return id
  throw new Error(`'${id} is not compliant with RFC 4122 v4. Did you use generate()?'`)
}
