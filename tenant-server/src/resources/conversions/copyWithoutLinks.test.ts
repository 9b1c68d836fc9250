/*
 * Packs small archives, runs copyWithoutLinks on them and reads the copy. The first tests are
 * about relations and damaged ends, the last about drawings, whose links must go while the photos
 * within them stay.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { temporaryFolder } from '../../testServer.ts'
import { readZip } from '../../zip/readZip.ts'
import { zipOf } from '../imports/testImports.ts'
import { copyWithoutLinks } from './copyWithoutLinks.ts'

// Web addresses stay although they are external; of files, just those inside the document do.
// Spelling a letter as &#x66; or &#69; changes nothing, since the values are decoded before they
// are judged. &amp; comes back as &#38;, which is the same character.
test.each([
  ['media/a%20b.png', '', 'media/a%20b.png'],
  ['https://example.org/?a=1&amp;b=%C3%A9', 'TargetMode="External"', 'https://example.org/?a=1&#38;b=%C3%A9'],
  ['&#x66;ile:///etc/passwd', "TargetMode='External'", 'about:blank'],
  ['..%2Fschool.sqlite', 'TargetMode="&#69;xternal"', 'about:blank'],
])('a document that refers to %s %s gets %s in its copy', async (target, mode, left) => {
  const [from, to] = ['a.pptx', 'b.pptx'].map((name) => join(temporaryFolder(), name)) as [string, string]
  const relations = `<r:Relationships xmlns:r="r"><r:Relationship Id="a" Target="${target}" ${mode}/></r:Relationships>`
  writeFileSync(from, await zipOf({ 'ppt/_rels/a.xml.rels': relations, 'ppt/a.xml': '<a/>' }))
  await copyWithoutLinks(from, to)
  await readZip(to, async ({ bytes }) => {
    // The closing quote is left out, because about:blank is followed by a hash of the old address.
    expect((await bytes('ppt/_rels/a.xml.rels')).toString()).toContain(` Target="${left}`)
    expect((await bytes('ppt/a.xml')).toString()).toBe('<a/>')
  })
})

test('a table that links to two others still tells them apart', async () => {
  const [from, to] = ['a.xlsx', 'b.xlsx'].map((name) => join(temporaryFolder(), name)) as [string, string]
  const linkTo = (name: string) =>
    `<Relationships><Relationship Id="a" Target="${name}" TargetMode="External"/></Relationships>`
  writeFileSync(from, await zipOf({ '1.rels': linkTo('7a.xlsx'), '2.rels': linkTo('7b.xlsx') }))
  await copyWithoutLinks(from, to)
  // The two differ in nothing but their address, so equal bytes would mean that both had got the
  // same replacement.
  await readZip(to, async ({ bytes }) => expect(await bytes('1.rels')).not.toEqual(await bytes('2.rels')))
})

test('a document to which a website has added a line is copied without it', async () => {
  const [from, to] = ['a.docx', 'b.docx'].map((name) => join(temporaryFolder(), name)) as [string, string]
  // Two bytes after the end of the archive, which have to be cut off before it opens.
  writeFileSync(from, Buffer.concat([await zipOf({ 'word/document.xml': '<a/>' }), Buffer.from('\r\n')]))
  await copyWithoutLinks(from, to)
  await readZip(to, async ({ bytes }) => expect((await bytes('word/document.xml')).toString()).toBe('<a/>'))
})

const svg = (image: string) => Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg"><image ${image}/></svg>`)
/**
 * Declares a PNG whatever the bytes are, so that a drawing can be hidden behind the name of a
 * photo.
 */
const inAddress = (bytes: Buffer) => `xlink:href="data:image/png;base64,${bytes.toString('base64')}"`
const photo = svg(inAddress(Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')))
const hidden = inAddress(svg('href="file:///a.png"'))
/**
 * Has the mark that ends an archive, but not the one that begins its parts, and so must be copied
 * unchanged.
 */
const likeArchive = Buffer.from('\x89PNG\r\n\x1a\n\0PK\x05\x06\0', 'latin1')
/**
 * &#114; is an "r", so a search for href doesn't find this one.
 */
const byEntity = Buffer.from(`<!DOCTYPE svg [<!ENTITY a "<image h&#114;ef='file:///a.png'/>">]><svg>&a;</svg>`)

// All are called a.png, since the content decides and not the name. "none" replaces "href" within
// the text and leaves the rest as it was; the packed drawing comes back unpacked.
test.each([
  ['stays', photo, photo],
  ['stays where it is a photo with the letters that end an archive', likeArchive, likeArchive],
  [
    'goes where it is a file',
    svg('title=">" href = "&#102;ile:///a.png"'),
    svg('title=">" none = "&#102;ile:///a.png"'),
  ],
  ['goes from a packed one', gzipSync(svg("href='file:///a.png'")), svg("none='file:///a.png'")],
  ['goes where it is a drawing that may name others', svg(hidden), svg(hidden.replace('href', 'none'))],
  ['goes with all of it where its name is veiled', byEntity, ''],
])('a picture in a drawing %s', async (_, drawing, left) => {
  const [from, to] = ['a.docx', 'b.docx'].map((name) => join(temporaryFolder(), name)) as [string, string]
  writeFileSync(from, await zipOf({ 'word/media/a.png': drawing }))
  await copyWithoutLinks(from, to)
  await readZip(to, async ({ bytes }) => expect((await bytes('word/media/a.png')).toString()).toBe(left.toString()))
})
