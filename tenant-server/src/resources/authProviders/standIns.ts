/*
 * Provides a directory server and an ADFS for tests, without outside services. encode and decode
 * handle the tag-length-contents format, with which the directory speaks over a local socket and
 * the ADFS builds its certificate. The directory must be started inside a running test, which
 * closes it at the end. The ADFS opens no connection: it hands out metadata and writes answers
 * signed with the matching key.
 */
import { generateKeyPairSync, randomUUID, sign } from 'node:crypto'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { signXml } from '@node-saml/node-saml/lib/xml.js'
import { onTestFinished } from 'vitest'

/** A value in the encoding that directories and certificates share: its tag, its length, its contents. */
function encode(tag: number, ...contents: (Buffer | string | number[])[]): Buffer {
  const body = Buffer.concat(contents.map((content) => Buffer.from(content)))
  const { length } = body
  // Lengths below 128 take one byte; longer ones are led by a byte that tells how many follow. So
  // 5 gives [5], 200 gives [0x81, 200] and 300 gives [0x82, 1, 44]. Two length bytes reach up to
  // 65535.
  const size = length < 0x80 ? [length] : length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff]
  return Buffer.concat([Buffer.from([tag, ...size]), body])
}

/**
 * Splits bytes into the values that lie side by side, one level deep. To look inside a value,
 * decode its body again.
 */
function decode(bytes: Buffer): { tag: number; body: Buffer }[] {
  if (bytes.length === 0) return []
  // The reverse of the length rule in encode. For 0x82, 1, 44 digits is 2, the body starts at 4
  // and end is 4 + 300 = 304. For a plain 3 digits is 0 and end is 5.
  const digits = bytes[1]! < 0x80 ? 0 : bytes[1]! - 0x80
  const end = 2 + digits + (digits ? bytes.readUIntBE(2, digits) : bytes[1]!)
  return [{ tag: bytes[0]!, body: bytes.subarray(2 + digits, end) }, ...decode(bytes.subarray(end))]
}

const [SEQUENCE, TEXT, NUMBER] = [0x30, 0x04, 0x02]
const [BIND, SEARCH, EQUALS] = [0x60, 0x63, 0xa3]

/** Answers like a directory that knows Noor. As real ones do, it lets in whoever gives no password. */
export async function startStandInDirectory() {
  const passwords: Record<string, string> = { 'cn=reader': 'reader-secret', 'uid=noor': 'from-directory' }
  const server = createServer((socket) =>
    socket.on('data', (bytes) => {
      // Reads one message from each chunk of data: the outer sequence is opened, and its first two
      // values are the message's id and the operation.
      const [id, operation] = decode(decode(bytes)[0]!.body)
      // Repeats the id of the request, by which the client matches a reply to what it asked.
      const reply = (tag: number, ...contents: Buffer[]) =>
        socket.write(encode(SEQUENCE, encode(NUMBER, id!.body), encode(tag, ...contents)))
      // Closes an operation with a result code and two empty texts, which LDAP places after the
      // code and which must be present.
      const finish = (tag: number, code: number) => reply(tag, encode(0x0a, [code]), encode(TEXT), encode(TEXT))
      const fields = decode(operation!.body)
      if (operation?.tag === BIND) {
        const [name, password] = [String(fields[1]?.body), String(fields[2]?.body)]
        // Code 0 is success and 49 is LDAP's code for invalid credentials. An unknown name with a
        // password also gets 49, as the lookup yields undefined.
        finish(0x61, !password || passwords[name] === password ? 0 : 49)
      } else if (operation?.tag === SEARCH) {
        // Any filter with a wildcard finds her too.
        const isFound = fields[6]?.tag !== EQUALS || String(decode(fields[6].body)[1]?.body) === 'noor'
        if (isFound) reply(0x64, encode(TEXT, 'uid=noor'), encode(SEQUENCE))
        // Sent whether or not she was found: a search without a match is a success with no entry
        // before it.
        finish(0x65, 0)
      } else socket.end()
    }),
  )
  // Port 0 lets the system choose a free port, so tests can run side by side. The address can be
  // read once the server is listening.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  const url = `ldap://127.0.0.1:${(server.address() as AddressInfo).port}`
  // The names are those of the provider form, so the result can be spread into a request that
  // saves a directory.
  return { url, base: 'o=school', filter: '(uid={0})', adminUser: 'cn=reader', adminPassword: 'reader-secret' }
}

interface Assertion {
  requestId: string
  audience: string
  email: string
  isSigned?: boolean
}

/** Writes and signs like an ADFS, with a key of its own. */
export function standInAdfs() {
  const issuer = 'http://adfs.school.example/trust'
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const algorithm = encode(SEQUENCE, Buffer.from('06092a864886f70d01010b0500', 'hex'))
  const name = encode(SEQUENCE, encode(0x31, encode(SEQUENCE, Buffer.from('0603550403', 'hex'), encode(0x0c, 'adfs'))))
  const validity = encode(SEQUENCE, encode(0x17, '200101000000Z'), encode(0x17, '490101000000Z'))
  const key = publicKey.export({ type: 'spki', format: 'der' })
  // The same name is given as issuer and as subject, and the content is signed with the key it
  // describes: the certificate is self-signed.
  const content = encode(SEQUENCE, encode(NUMBER, [1]), algorithm, name, validity, name, key)
  const certificate = encode(SEQUENCE, content, algorithm, encode(0x03, [0], sign('sha256', content, privateKey)))
  // Holds what readMetadata insists on: an entityID, a signing certificate and a sign-in address
  // with the redirect binding.
  const metadata = `<EntityDescriptor xmlns="urn:oasis:names:tc:SAML:2.0:metadata" entityID="${issuer}"><IDPSSODescriptor>
    <KeyDescriptor use="signing"><ds:KeyInfo xmlns:ds="http://www.w3.org/2000/09/xmldsig#"><ds:X509Data>
      <ds:X509Certificate>${certificate.toString('base64')}</ds:X509Certificate></ds:X509Data></ds:KeyInfo></KeyDescriptor>
    <SingleSignOnService Binding="urn:oasis:names:tc:SAML:2.0:bindings:HTTP-Redirect" Location="https://adfs.school.example/ls"/>
  </IDPSSODescriptor></EntityDescriptor>`

  const answer = ({ requestId, audience, email, isSigned = true }: Assertion): string => {
    // The assertion holds from now for 60,000 milliseconds, so a test that checks it must do so
    // within a minute.
    const [now, soon] = [0, 60_000].map((later) => new Date(Date.now() + later).toISOString())
    const xml = `<Response xmlns="urn:oasis:names:tc:SAML:2.0:protocol" ID="_${randomUUID()}" Version="2.0" InResponseTo="${requestId}">
      <Status><StatusCode Value="urn:oasis:names:tc:SAML:2.0:status:Success"/></Status>
      <Assertion xmlns="urn:oasis:names:tc:SAML:2.0:assertion" ID="_${randomUUID()}" Version="2.0" IssueInstant="${now}">
        <Issuer>${issuer}</Issuer>
        <Subject><NameID>${email}</NameID><SubjectConfirmation Method="urn:oasis:names:tc:SAML:2.0:cm:bearer">
          <SubjectConfirmationData InResponseTo="${requestId}" NotOnOrAfter="${soon}" Recipient="${audience}"/>
        </SubjectConfirmation></Subject>
        <Conditions NotBefore="${now}" NotOnOrAfter="${soon}"><AudienceRestriction><Audience>${audience}</Audience></AudienceRestriction></Conditions>
      </Assertion></Response>`
    const assertion = "//*[local-name()='Assertion']"
    // The signature covers the assertion, not the response around it, and goes right after the
    // Issuer, where the SAML schema expects it.
    const place = { reference: `${assertion}/*[local-name()='Issuer']`, action: 'after' } as const
    const pem = privateKey.export({ type: 'pkcs8', format: 'pem' })
    const signing = { privateKey: pem, signatureAlgorithm: 'sha256', digestAlgorithm: 'sha256' } as const
    // With isSigned false the same text goes out without a signature. Either way it is base64, as
    // a SAML answer is posted.
    return Buffer.from(isSigned ? signXml(xml, assertion, place, signing) : xml).toString('base64')
  }
  return { metadata, answer }
}
