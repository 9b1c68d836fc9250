/*
 * Turns SAML metadata into the issuer, the sign-in address and the signing certificates, or
 * refuses it. The text passes through checks in a fixed order: not blank, well-formed, of the
 * expected shape, and with something usable in it. isCertificate serves here to drop unreadable
 * certificates and is also exported for checking a single one.
 */
import { X509Certificate } from 'node:crypto'
import { XMLParser, XMLValidator } from 'fast-xml-parser'
import { z } from 'zod'
import { refusal } from '../../http/refusal.ts'

const INVALID = 'error.tenant.config.authentication.invalid.metadata'
const REDIRECT = 'urn:oasis:names:tc:SAML:2.0:bindings:HTTP-Redirect'
const LISTS = ['KeyDescriptor', 'SingleSignOnService', 'X509Certificate']

const description = z.object({
  EntityDescriptor: z.object({
    entityID: z.string(),
    IDPSSODescriptor: z.object({
      SingleSignOnService: z.array(z.object({ Binding: z.string(), Location: z.url({ protocol: /^https?$/ }) })),
      KeyDescriptor: z.array(
        z.object({
          use: z.string().default('signing'),
          KeyInfo: z.object({ X509Data: z.object({ X509Certificate: z.array(z.string()) }) }),
        }),
      ),
    }),
  }),
})

/** What an identity provider's SAML metadata say: who it is, where one signs in, and what it signs with. */
export function readMetadata(xml: string) {
  if (!xml.trim()) throw refusal(400, INVALID)
  // Entities are declared in a DOCTYPE, so refusing one before parsing means that no declared
  // entity is ever expanded.
  if (/<!DOCTYPE/i.test(xml) || XMLValidator.validate(xml) !== true) throw refusal(400, `${INVALID}.malformed.xml`)
  // Prefixes are dropped so that ds:KeyInfo and KeyInfo read alike, attributes become plain
  // properties beside the child elements, and text stays a string as the schema demands.
  const parser = new XMLParser({
    removeNSPrefix: true,
    ignoreAttributes: false,
    attributeNamePrefix: '',
    parseTagValue: false,
    // Without this the parser gives a lone element as an object and repeated ones as an array, and
    // metadata with a single key would fail the schema.
    isArray: (name) => LISTS.includes(name),
  })
  // A mismatch with the schema does not throw here. It leaves entity undefined and both lists
  // empty, which ends in the refusal below.
  const entity = description.safeParse(parser.parse(xml)).data?.EntityDescriptor
  const { SingleSignOnService: services = [], KeyDescriptor: keys = [] } = entity?.IDPSSODescriptor ?? {}
  const entryPoint = services.find(({ Binding }) => Binding === REDIRECT)?.Location
  // A key without a use counts as a signing key through the schema's default; one for encryption
  // is left out. Line breaks inside the base64 text are removed before decoding.
  const certificates = keys
    .flatMap(({ use, KeyInfo }) => (use === 'signing' ? KeyInfo.X509Data.X509Certificate : []))
    .map((text) => text.replace(/\s/g, ''))
    .filter((text) => isCertificate(Buffer.from(text, 'base64')))
  if (!entity || !entryPoint || certificates.length === 0) throw refusal(400, INVALID)
  return { issuer: entity.entityID, entryPoint, certificates }
}

export function isCertificate(content: Buffer | string): boolean {
  try {
    // The constructor throws on content that it cannot parse, which is the whole test: expiry and
    // issuer are not looked at.
    return Boolean(new X509Certificate(content))
  } catch {
    return false
  }
}
