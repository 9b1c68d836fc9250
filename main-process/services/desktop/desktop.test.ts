/*
 * Checks how the program makes itself known to a desktop. The Linux entry is run by a real shell,
 * and its file types are tried with the desktop's own tools where these are installed. The Windows
 * part only compares the list of registry keys, so it runs on every platform.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Shell } from '../../shell.ts'
import { joinDesktop } from './joinDesktop.ts'
import { linuxFiles } from './linuxFiles.ts'
import { windowsKeys } from './windowsKeys.ts'

// The folder's name holds each sign that `quote` escapes: the double quote, `$`, the backtick, the
// backslash and `%`. Node.js prints what has reached it, so a sign that is escaped once too often
// or too seldom shows in the comparison.
test.runIf(process.platform === 'linux')('a desktop entry starts the program whatever its folders are called', () => {
  const folder = '/home/maya/Année "5" $HOME `x` \\ 100%'
  const files = linuxFiles({
    command: [process.execPath, '-p', 'JSON.stringify([process.env.ORVANTA_DATA, process.argv[1]])'],
    environment: { ORVANTA_DATA: folder },
    icon: '/icon.png',
  })
  // This undoes the layers in the order in which a desktop does: doubled backslashes become single
  // ones, `%f` becomes the opened file, and `%%` becomes `%`. What is left goes to `sh`.
  const entry = files['applications/orvanta.desktop']!
  // The entry's own text is read first, then the command line in it, whose quotes are a shell's.
  const line = /^Exec=(.*)$/m.exec(entry)![1]!.replace(/\\\\/g, '\\').replace('%f', '"a b.ovl"').replace(/%%/g, '%')
  expect(JSON.parse(execFileSync('sh', ['-c', line], { encoding: 'utf8' }))).toEqual([folder, 'a b.ovl'])
  expect(entry).toContain('MimeType=application/x-orvanta-lesson;application/x-orvanta-activity;')
  expect(files['mime/packages/orvanta.xml']).toContain('type="application/x-orvanta-lesson"')
})

const hasDesktopTools = ['gio', 'update-mime-database'].every((tool) => existsSync(`/usr/bin/${tool}`))

// Tools and files are real here, but everything is written below a temporary `XDG_DATA_HOME`, so
// the user's own desktop stays as it is.
test.runIf(hasDesktopTools)(
  'a desktop opens an activity with the program, but no virtual machine of its ending',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'desktop-'))
    onTestFinished(() => {
      vi.unstubAllEnvs()
      rmSync(folder, { recursive: true })
    })
    vi.stubEnv('XDG_DATA_HOME', folder)
    const run = (tool: string, ...words: string[]) => execFileSync(tool, words, { encoding: 'utf8' })
    const system = {
      run: async (tool: string, words: string[]) => {
        // Without this tool nobody else writes the cache of programs, so the last check passes
        // only if `joinDesktop` has added its own lines.
        if (tool === 'update-desktop-database') throw new Error('Not every desktop has it')
        run(tool, ...words)
      },
    }
    const info = { platform: 'linux', execPath: process.execPath }
    await joinDesktop({ app: { info }, system } as unknown as Shell, '/orvanta/main.js')
    // These four bytes begin a zip file, while `ustar` at byte 257 marks a tar archive, as virtual
    // machines use. Both files have the same ending, so only their content can tell them apart.
    writeFileSync(join(folder, 'activity.ova'), 'PK\x03\x04')
    const machine = Buffer.alloc(1024)
    machine.write('ustar', 257)
    writeFileSync(join(folder, 'machine.ova'), machine)
    const typeOf = (name: string) => run('gio', 'info', '-a', 'standard::content-type', join(folder, name))
    expect(typeOf('activity.ova')).toContain('application/x-orvanta-activity')
    expect(typeOf('machine.ova')).not.toContain('orvanta')
    expect(run('gio', 'mime', 'application/x-orvanta-activity')).toContain('orvanta.desktop')
  },
)

test('on Windows an ending that another program has stays with it', () => {
  const keys = windowsKeys(['C:\\Program Files\\node.exe', 'C:\\Orvanta\\main.js'])
  expect(keys.filter(({ isShared }) => isShared).map(({ key, value }) => [key, value])).toEqual([
    ['HKCU\\Software\\Classes\\.ovl', 'Orvanta.lesson'],
    ['HKCU\\Software\\Classes\\.ova', 'Orvanta.activity'],
    ['HKCU\\Software\\Classes\\.ove', 'Orvanta.assessment'],
  ])
  // Each kind gives three keys in a row: its class, its command and its ending. Index 1 is
  // therefore the command of the first kind.
  expect(keys[1]!.value).toBe('"C:\\Program Files\\node.exe" "C:\\Orvanta\\main.js" "%1"')
})
