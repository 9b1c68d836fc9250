import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { linuxFiles } from './linuxFiles.ts'
import { windowsKeys } from './windowsKeys.ts'

test.runIf(process.platform === 'linux')('a desktop entry starts the program whatever its folders are called', () => {
  const folder = '/home/maya/Année "5" $HOME `x` \\ 100%'
  const files = linuxFiles({
    command: [process.execPath, '-p', 'JSON.stringify([process.env.ORVANTA_DATA, process.argv[1]])'],
    environment: { ORVANTA_DATA: folder },
    icon: '/icon.png',
  })
  const entry = files['applications/orvanta.desktop']!
  // The entry's own text is read first, then the command line in it, whose quotes are a shell's.
  const line = /^Exec=(.*)$/m.exec(entry)![1]!.replace(/\\\\/g, '\\').replace('%f', '"a b.ovl"').replace(/%%/g, '%')
  expect(JSON.parse(execFileSync('sh', ['-c', line], { encoding: 'utf8' }))).toEqual([folder, 'a b.ovl'])
  expect(entry).toContain('MimeType=application/x-orvanta-lesson;application/x-orvanta-activity;')
  expect(files['mime/packages/orvanta.xml']).toContain('type="application/x-orvanta-lesson"')
})

test('on Windows an ending that another program has stays with it', () => {
  const keys = windowsKeys(['C:\\Program Files\\node.exe', 'C:\\Orvanta\\main.js'])
  expect(keys.filter(({ isShared }) => isShared).map(({ key, value }) => [key, value])).toEqual([
    ['HKCU\\Software\\Classes\\.ovl', 'Orvanta.lesson'],
    ['HKCU\\Software\\Classes\\.ova', 'Orvanta.activity'],
    ['HKCU\\Software\\Classes\\.ove', 'Orvanta.assessment'],
  ])
  expect(keys[1]!.value).toBe('"C:\\Program Files\\node.exe" "C:\\Orvanta\\main.js" "%1"')
})
