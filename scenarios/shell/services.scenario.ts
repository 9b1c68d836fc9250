/*
 * Signs a teacher in on a page that runs the bundled client services, against a test school server
 * and a host with the file and school services registered. The login then has to hold in three
 * places: in that page, in an online window of the same host, and after the session is cleared and
 * the page reloaded. Two failing file calls at the end show which codes reach a page.
 */
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { registerFileServices } from '#main-process/services/files/fileServices.ts'
import { createProtection, type Protection } from '#main-process/services/protection.ts'
import { registerSchoolRequests } from '#main-process/services/schoolRequests.ts'
import type { Shell } from '#main-process/shell.ts'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { bundleScript } from '../support/bundleScript.ts'
import { expect, hostScenario } from '../support/hostHarness.ts'
import { loaded } from '../support/loaded.ts'

hostScenario(
  'a teacher signs in on a page of the shell, and the other windows and later starts know it',
  async ({ host, folder }) => {
    const school = await startTestServer()
    const shell = host as unknown as Shell
    let key: string | undefined
    // Holds the key in memory, outside of the page, so it's still there after the reload below.
    const keyStore = {
      getPassword: async () => key,
      setPassword: async (password: string) => {
        key = password
      },
    }
    shell.services.provide<Protection>('protection', ['shell'], () => createProtection(async () => keyStore))
    registerFileServices(shell)
    registerSchoolRequests(shell)

    await writeFile(join(folder, 'services.js'), await bundleScript('servicesPage.ts'))
    await writeFile(
      join(folder, 'services.html'),
      '<!doctype html><title>services</title><script src="services.js"></script>',
    )
    const { page } = await host.windows.open('services', pathToFileURL(join(folder, 'services.html')).href, {
      kind: 'shell',
    })
    await loaded(page)
    await page.evaluate(`services.tenantService.tenant = ${JSON.stringify(school.url)}`)
    await page.evaluate('void (services.rememberedLogin.isWanted = true)')
    const record = await page.evaluate<{ deviceAccessToken: string }>(
      `services.authService.login('teacher', '${PASSWORD}', services.tenantService.tenant)`,
    )
    expect(await page.evaluate('services.userService.getUser()')).toMatchObject({ userLoginId: 'teacher' })

    const online = await host.windows.open('online', `${school.url}/fundara/config/security`, { kind: 'online' })
    await loaded(online.page)
    // No token is handed over here: the request has to be recognised by the session cookie that
    // the browser adds.
    const whoIsIt = `fetch('/fundara/login/user', { method: 'POST' }).then((answer) => answer.json())`
    expect(await online.page.evaluate(whoIsIt)).toMatchObject({ data: { userLoginId: 'teacher' } })

    // Without the session, signInAgain has to work from what was remembered, which is the state of
    // a later start.
    await host.cookies.clearSession(school.url)
    // The call of loaded comes first in the list, so the wait begins before the reload does.
    await Promise.all([loaded(page), page.reload()])
    expect(await page.evaluate('JSON.stringify(localStorage)')).not.toContain(record.deviceAccessToken)
    expect(await page.evaluate('services.authService.signInAgain()')).toBe(true)
    expect(await page.evaluate('services.userService.getUser(true)')).toMatchObject({ userLoginId: 'teacher' })

    // Turns a rejection into its code, with code ahead of errorCode; a call that succeeds yields
    // its own result and so fails the comparison.
    const codeOf = (call: string) =>
      `services.FileSystemUtils.${call}.catch(({ code, errorCode }) => code ?? errorCode)`
    expect(await page.evaluate(codeOf(`readFile('/missing')`))).toBe('ENOENT')
    expect(await page.evaluate(codeOf(`hasWriteAccess('/missing')`))).toBe('NO_WRITE_ACCESS')
  },
)
