/*
 * Plays three arrivals in a real page: a new teacher who comes from a Drive folder, a sign-in link
 * that carries a foreign code, and an add-in that remembers addresses. The provider's own pages
 * are answered by sendBack, which returns the browser at once with a code of the story's choice.
 * The cloud and the provider behind the server start once and serve the whole file.
 */
import { startStandInCloud } from '#tenant-server/src/resources/drive/outside/standInCloud.ts'
import { startStandInProvider } from '#tenant-server/src/resources/signInProviders/standInProvider.ts'
import type { ServerOptions } from '#tenant-server/src/server.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { press } from '../support/marketplace.ts'

const story = scenario
  .extend('cloud', { scope: 'file' }, async ({ complaints: _ }, { onCleanup }) => {
    const cloud = await startStandInCloud()
    onCleanup(cloud.close)
    return cloud
  })
  .extend('moreOptions', { scope: 'file' }, async ({ cloud }, { onCleanup }): Promise<ServerOptions> => {
    const { settings, close } = await startStandInProvider()
    onCleanup(close)
    // One running provider serves both entries; the second differs only in its name, Clever.
    return {
      signInProviders: [settings, { ...settings, provider: 'Clever' }],
      driveSources: cloud.sources,
      privateHosts: ['127.0.0.1'],
    }
  })

/** The page of a provider that knows who is there, and so sends them back at once. */
function sendBack(code: string, asked: string) {
  // The state must go back as it came, so that the answer fits the request. Asked with
  // redirect_uri=X and state=s, the code 'given' leads to X?code=given&state=s. An address without
  // redirect_uri throws here.
  const { searchParams } = new URL(asked)
  const back = new URL(searchParams.get('redirect_uri')!)
  back.search = new URLSearchParams({ code, state: searchParams.get('state')! }).toString()
  // Stringifying a URL gives its address in quotes, ready to stand as the script's argument.
  return { contentType: 'text/html', body: `<script>location.replace(${JSON.stringify(back)})</script>` }
}

story('a new teacher comes from Google Drive and makes a lesson in her folder', async ({ visit, cloud, school }) => {
  const page = await visit({ route: 'landing/google-folder-id=id:maths' })
  // Set on the context, not the page, so it also holds for the second page opened below.
  await page
    .context()
    .route('https://accounts.google.com/**', (route) => route.fulfill(sendBack('given', route.request().url())))
  await page.locator('.show-valid').waitFor()
  await takePicture(page, 'accounts/landing')
  expect(await findBarriers(page)).toEqual([])
  await press(page, 'Sign in with Google')
  await page.getByRole('checkbox', { name: /tips/ }).check()
  // The terms box is still open, so this press must bring the message and no account.
  await press(page, 'Create account')
  await page.getByText('Please check this box to proceed.').waitFor()
  await takePicture(page, 'accounts/terms')
  await page.getByRole('checkbox', { name: /I have read/ }).check()
  await press(page, 'Create account')
  await page.getByLabel('Name').fill('Tides')
  await takePicture(page, 'accounts/google builder')
  expect(await findBarriers(page)).toEqual([])
  await press(page, 'Create')
  await page.waitForURL(/planner/)
  await page.getByText('Tides').first().waitFor()
  // Splice takes the entries out as it reads them, so the list shared by the file's stories is
  // left empty.
  expect(cloud.created.splice(0)).toMatchObject([{ name: 'Tides', parents: ['id:maths'] }])
  // The tips box ticked before the account was made is stored as 1.
  expect(school.db.one("SELECT email_opt_in FROM account WHERE login = 'maya@example.org'")).toEqual({
    email_opt_in: 1,
  })

  // Known by now, she is handed over by another school's page, for a folder that is gone.
  const again = await page.context().newPage()
  // A page of the same context shares its cookies, so she is still signed in here.
  await again.goto(`${school.url}/#!/landing/google-folder-id=gone/autologin=true`)
  await again.getByLabel('Name').fill('Lost')
  await press(again, 'Create')
  await again.getByText('folder is no longer there').waitFor()
  await takePicture(again, 'accounts/google error')
  await again.goto(`${school.url}/orvanta/#!/google-builder/google-folder-id=gone`)
  await again.getByRole('link', { name: 'Not you?' }).click()
  await again.waitForURL(/landing\/google-folder-id=gone$/)
  // The request carries the page's cookies, so 401 shows that the link ended the session itself
  // and didn't just change the route.
  expect((await again.request.post(`${school.url}/fundara/login/user`)).status()).toBe(401)
})

story("a link with somebody else's code signs in only whom Clever knows to be there", async ({ visit, school }) => {
  // The select makes one row for the account with that login, and none if there is no such
  // account.
  const link = "INSERT INTO provider_identity SELECT 'Clever', ?, id FROM account WHERE login = ?"
  school.db.run(link, 'noor-1', 'teacher2')
  school.db.run(link, 'impostor-1', 'publisher')
  const page = await visit({ address: 'about:blank' })
  await page.route('https://clever.com/**', (route) => route.fulfill(sendBack('code-of-noor', route.request().url())))
  // The address brings a code and a state that this browser never asked for. Clever's page,
  // answered above, gives code-of-noor instead, and the account that appears tells which of the
  // two codes counted.
  await page.goto(`${school.url}/?code=code-of-an-impostor&state=made-up#!/sso`)
  await page.getByRole('button', { name: 'Ravi Moreau' }).waitFor({ timeout: 30_000 })
})

story('the presentation add-in keeps two addresses', async ({ visit, school }) => {
  const page = await visit({ address: 'about:blank', screen: 'phone' })
  // An init script runs again on each load, before the page's own scripts. The text lies in
  // localStorage, so it outlives the reload below while the object is made anew.
  await page.addInitScript(`window.orVantaAppQuery = {
    getLoginSettings: () => '{}',
    getTenantInfo: () => localStorage.tenants ?? '',
    setTenantInfo: (text) => { localStorage.tenants = text },
  }`)
  await page.goto(`${school.url}/orvanta/#!/tenant-select`)
  for (const address of ['https://hill.example', 'https://dale.example']) {
    await page.getByRole('button', { name: /Add an address/ }).click()
    await page.getByRole('textbox').fill(address)
    await page.keyboard.press('Enter')
  }
  // The object above has no saveTenantInfo, so the page must have added it by now.
  await page.evaluate('orVantaAppQuery.saveTenantInfo()')
  await page.reload()
  // After the reload the address added last is the chosen one, and both are still listed.
  expect(await page.getByRole('radio', { name: 'https://dale.example' }).isChecked()).toBe(true)
  expect(await page.getByRole('radio').count()).toBe(2)
  await takePicture(page, 'accounts/tenants')
})
