/*
 * Turns known texts into the bytes that other programs would write, and expects `decodeCsv` to
 * give the same texts back. The page's language is passed along where it may help, but it doesn't
 * settle the encoding: German occurs here with three of them. Files that carry a mark are read
 * without a language.
 */
import { expect, test } from 'vitest'
import { decodeCsv } from './decodeCsv.ts'

/** Node.js only writes Latin-1. */
function encode(text: string, encoding: string): Buffer {
  // Decodes each of the 256 bytes alone, so that a sign's place in the list is its byte: ü is 252
  // in windows-1252 but 159 in macintosh. A sign that the encoding lacks would give -1 and
  // silently become byte 255, so the names may only use letters that it has.
  const decoder = new TextDecoder(encoding)
  const signs = Array.from({ length: 256 }, (_, code) => decoder.decode(Uint8Array.of(code)))
  return Buffer.from([...text].map((sign) => signs.indexOf(sign)))
}

test.each([
  ['de', 'windows-1252', 'Müller Jäger Groß Schröder Übelhör Weiß Özdemir Krüger'],
  ['de', 'macintosh', 'Müller Jäger Groß Schröder Übelhör Weiß Özdemir Björn'],
  ['fr', 'windows-1252', 'Lefèvre Zoé Noël Étienne François Benoît Anaïs Éléonore'],
  ['fr', 'macintosh', 'Lefèvre Zoé Noël Étienne François Benoît Anaïs Éléonore'],
  ['es', 'windows-1252', 'Muñoz García Ángel Íñigo Núñez Sofía Agüero Óscar'],
  ['es', 'macintosh', 'Muñoz García Peña Rodríguez Núñez Sofía Agüero José'],
  ['pt', 'windows-1252', 'João Conceição Simões Inês Magalhães Vitória Ângela Luís'],
  ['it', 'windows-1252', 'Nicolò Cantù Forlì Salomè Giosuè Zappalà Virzì Nardò'],
  ['sv', 'windows-1252', 'Sjöberg Åsa Söderström Håkansson Pär Märta Öberg Älvdal'],
  ['sv', 'macintosh', 'Sjöberg Åsa Söderström Håkansson Pär Märta Öberg Björk'],
  ['nb', 'macintosh', 'Sørensen Jørgen Kjær Østergaard Ødegård Åshild Bjørg Pål'],
  ['pl', 'windows-1250', 'Łukasz Wójcik Żaneta Paweł Śliwa Dąbrowski Błażej Zając'],
  ['cs', 'windows-1250', 'Dvořák Jiří Černý Růžička Kučera Němec Šimek Štěpán'],
  ['sl', 'windows-1250', 'Krčmar Kovač Žagar Špela Črt Potočnik Zupančič Šuštar'],
  ['hu', 'windows-1250', 'Szabó Kovács Németh Erzsébet Szűcs Ödön Fülöp Kőszegi'],
  ['ro', 'windows-1250', 'Ştefan Ionuţ Mihăiţă Brânză Ţuţea Crăciun Răzvan Bălan'],
  ['de', 'windows-1250', 'Horvatić Kovačević Marković Željko Božić Šarić Perišić Đorđe'],
  ['en', 'windows-1257', 'Živilė Žukauskaitė Čepaitė Jānis Bērziņš Kalniņš Pärt'],
  ['lt', 'windows-1257', 'Živilė Žukauskaitė Šarūnas Ąžuolas Čepaitė Rūta Jūratė Įsrutis'],
  ['tr', 'windows-1254', 'Yılmaz Şahin Çelik Öztürk Doğan Kılıç İbrahim Güneş'],
])(
  'on a page in %s, names from a file in %s keep their letters, alone and in a list: %s',
  (language, encoding, names) => {
    // The first text has all names on lines of their own, the others have one name each. A single
    // name is the harder case, as it may offer just one or two letters to judge by.
    const lists = [names.replaceAll(' ', '\r\n'), ...names.split(' ')]
    const read = lists.map((list) => decodeCsv({ bytes: encode(list, encoding), language }))
    expect(read).toEqual(lists)
  },
)

test.each([
  ['en', 'It\x92s 5 o\x92clock \x96 isn\x92t it?', 'It’s 5 o’clock – isn’t it?'],
  ['en', 'What is \xbd of 5 m\xb3?', 'What is ½ of 5 m³?'],
  ['en', 'U=R\xb7I', 'U=R·I'],
  ['en', 'The students\x92 books', 'The students’ books'],
  ['de', '5 \x80', '5 €'],
  ['de', '20 \xb0C', '20 °C'],
  ['fr', 'L\x92\x9cuvre \xe0 l\x92\xe9cole', 'L’œuvre à l’école'],
  ['es', 'N\xba;Nombre', 'Nº;Nombre'],
  ['es', '\xbfQu\xe9 hora es?', '¿Qué hora es?'],
])('on a page in %s, a question from Windows keeps its signs: %s', (language, cell, text) => {
  // Each escape becomes one byte. Read as windows-1250, the bytes of ½ and ³ would give ˝ and ł,
  // and in Latin-1 itself \x92 is a control sign instead of an apostrophe.
  expect(decodeCsv({ bytes: Buffer.from(cell, 'latin1'), language })).toBe(text)
})

test.each([
  ['little end first', '\xff\xfe', (bytes: Buffer) => bytes],
  ['big end first', '\xfe\xff', (bytes: Buffer) => bytes.swap16()],
])('what Windows calls Unicode is read, %s', (_, mark, order) => {
  // `swap16` turns the bytes of each pair around in place and needs an even number of them, which
  // UTF-16 always gives. The semicolon is 3B 00 before and 00 3B after.
  const bytes = Buffer.concat([Buffer.from(mark, 'latin1'), order(Buffer.from('佐藤;Jörg', 'utf16le'))])
  expect(decodeCsv({ bytes })).toBe('佐藤;Jörg')
})

test.each(['sep=;\r\n', '\ufeffsep=;\r\n', '"sep=,"\n', 'SEP=;;;\r\n'])(
  '%j before the header is for Excel alone',
  (line) => {
    // The line goes, along with a mark before it, but the separator it names changes nothing: the
    // header keeps its semicolon even after `sep=,`.
    expect(decodeCsv({ bytes: Buffer.from(`${line}Email;Name\r\n`) })).toBe('Email;Name\r\n')
  },
)

test('a photo among the cells holds nobody up', { timeout: 3000 }, () => {
  // The ü is a byte that UTF-8 never uses, so the encoding has to be found out despite 120,000
  // letters in one cell.
  const text = `Müller;\r\nLee;${'QUJD'.repeat(30_000)}\r\n`
  expect(decodeCsv({ bytes: Buffer.from(text, 'latin1'), language: 'de' })).toBe(text)
})
