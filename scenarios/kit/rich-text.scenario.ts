/*
 * Works the rich text editors as a writer would, with keys, toolbar, pointer, touch and paste, and
 * checks the HTML they store. On most pages a "Stored HTML" box mirrors the value: filling it
 * loads a text into the editor, and reading it shows what the editor has written. `enter` must put
 * the caret in place before keys are typed, and `formulaDialog` must have seen the focus in the
 * math field before a formula is. Pages without that box are judged by the sample's log of calls
 * or by what is on the screen.
 */
import type { Locator, Page } from 'playwright-core'
import { STORED_FORMS } from '#ui-kit/rich-text/core/storedForms.ts'
import { callsOf, expect, findBarriers, sample, story, takePicture } from '../support/galleryHarness.ts'
import { pointOf, tap } from '../support/touch.ts'

/**
 * The size of 120 by 80 matters to the resizing story, which expects the ratio of 3 to 2 to be
 * kept.
 */
const PICTURE =
  '<svg xmlns="http://www.w3.org/2000/svg" width="120" height="80"><path d="M0 0h120v80H0z" fill="teal"/></svg>'
/**
 * The script, the error handler and the link's address would each set `window.ran` if they were
 * run. The formula lacks its closing brace on purpose and has to survive as text.
 */
const HARMFUL =
  '<p>one<script>window.ran = true</script> <img src="data:image/png," onerror="window.ran = true"> ' +
  '<a href="javascript:window.ran = true">two</a> <span class="mathquill-embedded-latex">\\frac{1</span></p>'

/**
 * The LaTeX must come already escaped as in HTML, such as `x&lt;1` for x<1, because the result is
 * compared with stored HTML.
 */
const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`
const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true })
const sourceOf = (page: Page) => page.getByRole('textbox', { name: 'Stored HTML' })
/**
 * Gives back the poll and not a promise; it checks nothing until the caller adds a matcher and
 * awaits it.
 */
const stored = (page: Page) => expect.poll(() => sourceOf(page).inputValue())
const textOf = (page: Page) => page.locator('[contenteditable="true"].ov-rich-text').first()
const focusIn = (text: Locator) => expect.poll(() => text.evaluate((element) => element.matches(':focus'))).toBe(true)

/** The editor learns of a moved caret a moment after the key. */
async function move(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key)
  // The inner callback runs a frame after the outer one, so a whole frame has passed since the
  // last key.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
}

async function enter(page: Page, text = textOf(page)): Promise<void> {
  // Near the corner, since a click would otherwise land in the middle of the editor, where a
  // picture or formula may be.
  await text.click({ position: { x: 14, y: 14 } })
  // The editor puts its selection in order shortly after it has got the focus.
  await page.evaluate(() => new Promise((done) => setTimeout(done, 25)))
}

/**
 * Waits for the focus in the math field, as keys sent earlier would go elsewhere. The locator is
 * looked up anew at each use, so one result also serves when the dialog is opened again.
 */
async function formulaDialog(page: Page): Promise<Locator> {
  const dialog = page.getByRole('dialog', { name: 'Math Formula' })
  await dialog.locator('math-field:focus').waitFor()
  return dialog
}

const servePictures = (page: Page) =>
  page.route('https://example.org/**', (route) => route.fulfill({ contentType: 'image/svg+xml', body: PICTURE }))

story('a text with a list, an indent and a formula is the same after each saving', async ({ open }) => {
  const page = await open('?kit=Editor')
  const { keyboard } = page
  await enter(page)
  await keyboard.type('Leaves need ')
  await keyboard.press('Control+b')
  await keyboard.type('light')
  // Turns off what Control+b turned on, so that bold covers "light" alone.
  await button(page, 'Bold').click()
  await button(page, 'Indent').click()
  await keyboard.press('Enter')
  await button(page, 'Bullet List').click()
  await keyboard.type('air\nfresh')
  await keyboard.press('Tab')
  // The first Enter makes an empty item, and the next two leave the inner and then the outer list,
  // so "If" stands in a paragraph of its own.
  await keyboard.type('\n\n\nIf ')
  await button(page, 'Math Formula').click()
  const dialog = await formulaDialog(page)
  await button(dialog, 'QWERTY').click()
  await button(dialog, 'x').click()
  await button(dialog, 'Numbers').click()
  await button(dialog, '<').click()
  await button(dialog, '1').click()
  await takePicture(page, 'rich text formula')
  await button(dialog, 'Insert').click()
  await focusIn(textOf(page))
  // The indent is stored as four no-break spaces at the start of the paragraph, and the formula's
  // < as an entity.
  const html = `<p>${'\u00a0'.repeat(4)}Leaves need <strong>light</strong></p><ul><li>air<ul><li>fresh</li></ul></li></ul><p>If ${formula('x&lt;1')}</p>`
  await stored(page).toBe(html)
  await page.locator('.gallery-shown .katex').waitFor()
  await takePicture(page, 'rich text editor')

  // Emptied first, so that the same HTML counts as a change and is really loaded anew.
  await sourceOf(page).fill('')
  await sourceOf(page).fill(html)
  await textOf(page).locator('.katex').click()
  await formulaDialog(page)
  await keyboard.type('dx+1/')
  await button(dialog, 'Insert').click()
  await stored(page).toMatch(/^<p>\u00a0{4}Leaves.*x&lt;1.*d.*x.*frac/)
  await textOf(page).locator('.katex .mfrac').waitFor()

  await button(page, 'Math Formula').click()
  await formulaDialog(page)
  await keyboard.type('y')
  await keyboard.press('Escape')
  // Escape on a changed formula asks before it is dropped, and "No" leads back to the field. Once
  // Backspace has taken the y away nothing is changed, so the next Escape closes the dialog
  // without asking.
  await button(page.getByRole('alertdialog'), 'No').press('Enter')
  await focusIn(dialog.locator('math-field'))
  await keyboard.press('Backspace')
  await keyboard.press('Escape')
  await dialog.waitFor({ state: 'detached' })
  await focusIn(textOf(page))
})

story('a formula takes the keys that came before its field, and raises just a whole number', async ({ open }) => {
  const page = await open('?kit=Editor')
  // The executor of a promise runs at once, so `release` holds the real function before anything
  // can call it.
  let release = () => {}
  const isHeld = new Promise<void>((done) => {
    release = done
  })
  // Holds back the module of the math field, so that `2^` is typed while the dialog has no field
  // yet. These keys must be kept and come first in the formula.
  await page.route(/MathFieldInterface/, async (route) => {
    await isHeld
    await route.continue()
  })
  await enter(page)
  await button(page, 'Math Formula').click()
  await page.keyboard.type('2^')
  release()
  await formulaDialog(page)
  // Digits after ^ stay together, so the kept `2^` and 10 give `2^{10}`. In `x^2y` the letter ends
  // the raised part and y stays on the line.
  await page.keyboard.type('10+x^2y,x_1=log(8)')
  await page.keyboard.press('Enter')
  await page.keyboard.type(' holds')
  await stored(page).toBe(`<p>${formula('2^{10}+x^2y,x_1=\\log\\left(8\\right)')} holds</p>`)
})

story(
  'a formula takes each sign that a key gives, wherever it lies, and a command as it was left',
  async ({ open }) => {
    const page = await open('?kit=Editor')
    await enter(page)
    await button(page, 'Math Formula').click()
    const dialog = await formulaDialog(page)
    const keyboard = await page.context().newCDPSession(page)
    // Sends a key with any pairing of sign and place, as other keyboard layouts have them. An
    // empty `text` makes it a raw key press, which enters no character.
    const press = (
      key: string,
      code: string,
      { text = key, ...more }: { text?: string; modifiers?: number; windowsVirtualKeyCode?: number } = {},
    ) => keyboard.send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', key, code, text, ...more })
    await press('x', 'KeyX')
    // Beside the left Shift in Germany, and its dead ^ with a blank.
    await press('<', 'IntlBackslash')
    await press('5', 'Digit5')
    await press('Dead', 'Backquote', { text: '' })
    await press(' ', 'Space', { text: '^' })
    await press('2', 'Digit2')
    await press('+', 'BracketRight')
    await press('9', 'Digit9')
    // Modifier 2 is Ctrl in this protocol. Z lies at the place of KeyY here, as on a German
    // keyboard, and must still undo, which takes away the 9 just typed.
    const control = { text: '', modifiers: 2, windowsVirtualKeyCode: 90 }
    await press('z', 'KeyY', control)
    // In Turkey, and in Italy.
    await press('1', 'Digit1')
    await press(',', 'Backslash')
    await press('5', 'Digit5')
    await press('°', 'Quote', { modifiers: 8 })
    // The blank ends the command, 1 goes into the numerator and Tab moves on to the denominator,
    // where the composed n lands.
    await page.keyboard.type('+\\frac 1')
    await page.keyboard.press('Tab')
    // As in Vietnam, where words are composed.
    await keyboard.send('Input.imeSetComposition', { text: 'n', selectionStart: 1, selectionEnd: 1 })
    await keyboard.send('Input.insertText', { text: 'n' })
    await page.keyboard.press('ArrowRight')
    // No key ends this command before "Insert" is pressed; it must be taken as it stands.
    await page.keyboard.type('+\\beta')
    await button(dialog, 'Insert').click()
    await page.keyboard.type('.')
    await stored(page).toBe(`<p>${formula('x&lt;5^2+1,5\\degree+\\frac{1}{n}+\\beta')}.</p>`)
  },
)

story.for(['Editor', 'RichTextField'])('%s opens every stored form silently and keeps it', async (kit, { open }) => {
  const page = await open(`?kit=${kit}`)
  await servePictures(page)
  await sourceOf(page).fill(Object.values(STORED_FORMS).join(''))
  await textOf(page).locator('.katex').first().waitFor()
  await takePicture(page, `rich text forms ${kit}`)
  // Loading a text isn't an edit, so the owner hears nothing of it.
  expect(await callsOf(sample(page, kit))).toEqual([])
  await enter(page)
  // One typed letter makes the editor write out its whole content, which shows whether the loaded
  // forms come back unchanged.
  await page.keyboard.type('q')
  await stored(page).toContain('q')
  const html = await sourceOf(page).inputValue()
  const { table, prompt, blank, indent, lists, blocks, pictureBlock } = STORED_FORMS
  for (const form of [table, prompt, blank, indent, lists, blocks, pictureBlock, formula('x&lt;1'), 'alt="Leaf"']) {
    expect(html).toContain(form)
  }
})

story.for(['Editor', 'RichTextField'])('nothing runs that is loaded or pasted into %s', async (kit, { open }) => {
  const page = await open(`?kit=${kit}`)
  await sourceOf(page).fill(HARMFUL)
  await enter(page)
  // The paste goes behind the loaded text, so that both copies remain to be counted below.
  await move(page, 'End')
  await textOf(page).evaluate((text, html) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/html', `${html}<table><tr><td><b style="color: red">cell</b></td></tr></table>`)
    text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, HARMFUL)
  // Waiting for the pasted cell makes sure that the paste has been handled before anything is said
  // to be absent. The cell keeps its bold, as `strong`, and loses its colour.
  await stored(page).toContain('<td><strong>cell</strong></td>')
  expect(await sourceOf(page).inputValue()).not.toMatch(/script|onerror/)
  // Three pieces of text, loaded once and pasted once, make 6: the words stay though the markup
  // around them goes.
  expect((await textOf(page).textContent())!.match(/one|two|\\frac\{1/g)).toHaveLength(6)
  expect(await page.evaluate(() => 'ran' in window)).toBe(false)
})

story('the model of an older view follows a table, a resized picture and undo', async ({ open }) => {
  const page = await open('?kit=richTextBinding')
  await servePictures(page)
  await sourceOf(page).fill('<p>Notes <img src="https://example.org/a.png" style="max-width: 600px"></p><p>end</p>')
  const picture = textOf(page).locator('img[src]')
  await picture.waitFor()
  await enter(page)
  await move(page, 'Control+End')
  await button(page, 'Table').click()
  await page.getByRole('dialog').getByText('First row is a header').click()
  await takePicture(page, 'rich text table dialog')
  await button(page, 'OK').click()
  await focusIn(textOf(page))
  await move(page, 'a', 'Tab', 'b')
  await stored(page).toContain('<tr><th>a</th><th>b</th></tr>')
  // Splitting at `<tr>` gives one piece more than there are rows, hence the subtraction.
  const rows = () => expect.poll(async () => (await sourceOf(page).inputValue()).split('<tr>').length - 1)
  // The top row is made of `th`, so the first `td` lies in the second row.
  await textOf(page).locator('td').first().click({ button: 'right' })
  await takePicture(page, 'rich text cell menu')
  await page.getByRole('menuitem', { name: 'Insert row below' }).click()
  await rows().toBe(4)

  await picture.click()
  const corner = await pointOf(page.getByTitle('Drag to resize'))
  await page.mouse.move(corner.x, corner.y)
  await page.mouse.down()
  await page.mouse.move(corner.x + 60, corner.y, { steps: 3 })
  await page.mouse.up()
  // 60 pixels to the right make the width 120 + 60 = 180, and the height follows in proportion: 80
  // × 180 / 120 = 120. The size replaces the old style.
  await stored(page).toContain('a.png" width="180" height="120">')
  // The drag went in three moves but is one step to undo. The next undo takes back the inserted
  // row, from 4 to 3.
  await button(page, 'Undo').click()
  await stored(page).toContain('a.png" style="max-width: 600px">')
  await button(page, 'Undo').click()
  await rows().toBe(3)

  await picture.dblclick({ position: { x: 10, y: 10 } })
  await page.getByLabel('Alternative text').fill('Leaf')
  await takePicture(page, 'rich text picture')
  await page.keyboard.press('Enter')
  await stored(page).toContain('alt="Leaf"')
  await focusIn(textOf(page))
  await sourceOf(page).fill('')
  await expect.poll(() => textOf(page).innerText()).toBe('\n')
})

story('formats, colours, signs and formulas are chosen from the toolbar', async ({ open }) => {
  const page = await open('?kit=richTextBinding')
  await enter(page)
  await move(page, 'Control+a')
  await button(page, 'Font Size').click()
  await page.getByRole('menuitemradio', { name: '18' }).click()
  await button(page, 'Text Color').click()
  await takePicture(page, 'rich text colours')
  await button(page, '#012B97').click()
  await button(page, 'Paragraph Format: Paragraph').focus()
  await move(page, 'Enter')
  // The menu must open on the format in use, so that one ArrowDown reaches the first heading.
  await focusIn(page.getByRole('menuitemradio', { name: 'Paragraph' }))
  await move(page, 'ArrowDown', 'Enter')
  await stored(page).toBe('<h1><span style="font-size: 18px; color: #012B97">Notes</span></h1>')
  await enter(page)
  await move(page, 'End')
  await button(page, 'Special Character').click()
  await takePicture(page, 'rich text signs')
  expect(await findBarriers(page)).toEqual([])
  await page.getByRole('menuitem', { name: '€' }).click()

  await button(page, 'Edit Formula').click()
  const dialog = await formulaDialog(page)
  await page.keyboard.type('a<b')
  // The dialog shows the sign itself; it becomes an entity in the stored HTML.
  await expect.poll(() => dialog.getByRole('code').textContent()).toBe('a<b')
  await takePicture(page, 'rich text equation window')
  await button(dialog, 'Insert').click()
  await stored(page).toContain(
    `Notes€</span><span style="color: #012B97"><span style="font-size:18px">${formula('a&lt;b')}`,
  )
  await textOf(page).locator('.katex').dblclick()
  await formulaDialog(page)
  await button(dialog, 'Backspace').click()
  await button(dialog, '7').click()
  await button(dialog, 'Insert').click()
  // `[^&]*` allows no other entity after €, so the old formula must have been replaced and not
  // joined by a second one.
  await stored(page).toMatch(/€[^&]*a&lt;7[^&]*$/)
})

story('a link is added, changed and removed; a script address is refused', async ({ open }) => {
  const page = await open('?kit=RichTextField')
  const address = page.getByLabel('Web or email address')
  await enter(page)
  await button(page, 'Link').click()
  await address.fill('javascript:go()')
  await address.press('Enter')
  // A refused address leaves the dialog open, so the same field can be filled again.
  await page.getByRole('alert').waitFor()
  await takePicture(page, 'rich text link')
  await address.fill('example.org')
  await page.getByLabel('Text to show').fill('Home')
  await address.press('Enter')
  // A bare host name gets https put before it. Further down, an address with @ gets mailto
  // instead, and the shown text stays as it was.
  await stored(page).toMatch(/href="https:\/\/example.org".*>Home</)
  await button(page, 'Link').click()
  await address.fill('ann@example.org')
  await address.press('Enter')
  await stored(page).toMatch(/^<p><a href="mailto:ann@example.org".*>Home</)
  await button(page, 'Link').click()
  await button(page, 'Remove link').click()
  await stored(page).toBe('<p>Home</p>')
})

story('two cloze editors keep their own prompts, six at most', async ({ open }) => {
  const page = await open('?kit=clozeEditor')
  const section = sample(page, 'clozeEditor')
  // Fixed ids make the log predictable. The first editor starts with a1 and a2, so it takes c to f
  // to reach six, and g is left over.
  await page.route('**/uuid/generate*', (route) => route.fulfill({ json: { data: ['c', 'd', 'e', 'f', 'g'] } }))
  const first = page.getByRole('textbox', { name: 'first' })
  await enter(page, first)
  await page.keyboard.type('x')
  await expect.poll(() => callsOf(section)).toEqual(['first(["a1","a2"])'])
  const insert = button(page, 'Insert Cloze Answer').first()
  for (let count = 3; count <= 6; count++) {
    await insert.click()
    // Each prompt must have arrived before the next press, as its id comes from a request.
    await expect.poll(() => first.locator('input').count()).toBe(count)
  }
  await expect.poll(() => insert.isDisabled()).toBe(true)
  await takePicture(page, 'rich text cloze')
  await enter(page, page.getByRole('textbox', { name: 'second' }))
  await page.keyboard.type('x')
  // The second editor reports its own b1 alone, although the first has gained four prompts
  // meanwhile.
  await expect
    .poll(async () => (await callsOf(section)).slice(-2))
    .toEqual(['first(["a1","a2","c","d","e","f"])', 'second(["b1"])'])
})

story('a shared toolbar acts on the editor that has the focus; an option shows its own meanwhile', async ({ open }) => {
  const page = await open('?kit=rubricEditor')
  const description = page.getByRole('textbox', { name: 'Description' })
  await enter(page, description)
  await button(page, 'Bold').click()
  // Typed without a click back into the text: the toolbar must leave the focus, and the bold just
  // switched on, with the description.
  await page.keyboard.type('Clear')
  await expect.poll(() => description.locator('strong').allTextContents()).toEqual(['Clear'])
  await takePicture(page, 'rich text rubric')

  const options = await open('?kit=optionEditor')
  await enter(options)
  await button(options, 'Italics').click()
  await options.keyboard.type('Yes')
  await takePicture(options, 'rich text option')
  // A click elsewhere takes the focus away. The text must have been reported by then, and the
  // option's toolbar hides.
  await options.getByRole('heading', { name: 'optionEditor' }).click()
  await expect
    .poll(async () => (await callsOf(sample(options, 'optionEditor'))).at(-1))
    .toBe('onChange("<p><em>Yes</em></p>")')
  await button(options, 'Italics').waitFor({ state: 'hidden' })
})

story('a dash begins a list on a card, and a long comment opens on request', async ({ open }) => {
  const page = await open('?kit=PluginEditor')
  await enter(page)
  // "- " starts a bullet list, two Enters leave it, and "1. " starts a numbered one.
  await page.keyboard.type('- one\n\n1. two')
  await expect.poll(() => page.locator('ul > li, ol > li').allTextContents()).toEqual(['one', 'two'])

  const feed = await open('?kit=TruncateWithEllipsis', 'phone')
  const height = async () => (await feed.locator('.ov-truncate__content-container').boundingBox())!.height
  expect(await height()).toBe(43)
  await button(feed, 'Show More').click()
  // The button changes its name once the text is open, so the height isn't measured too early.
  await button(feed, 'Show Less').waitFor()
  expect(await height()).toBeGreaterThan(200)
})

story('a finger alone writes a fraction with a Greek letter, which Arabic leaves unturned', async ({ open }) => {
  const page = await open('?kit=Editor&dir=rtl&lang=ar', 'phone', true)
  await tap(page, textOf(page))
  const [bold, tool] = [button(page, 'Bold'), button(page, 'Math Formula')]
  await tool.waitFor()
  // From right to left the first button lies furthest to the right, so Bold has the greater x.
  expect((await pointOf(bold)).x).toBeGreaterThan((await pointOf(button(page, 'Underline'))).x)
  await tap(page, tool)
  const dialog = await formulaDialog(page)
  await tap(page, button(dialog, '1/x'))
  await takePicture(page, 'rich text phone numbers')
  await tap(page, dialog.getByRole('button', { name: /Keypad/ }))
  await tap(page, page.getByRole('option', { name: 'Greek Symbols' }))
  // The key "1/x" has left the cursor below the line of the fraction. Theta goes there, "Move
  // right" steps out, and alpha follows the fraction.
  for (const key of ['theta', 'Move right', 'alpha']) await tap(page, button(dialog, key))
  await takePicture(page, 'rich text phone greek')
  // A long formula moves along with its cursor.
  const more = '+x'.repeat(12)
  await page.keyboard.type(more)
  const field = dialog.locator('math-field')
  const end = (element: Element) => element.getBoundingClientRect().right
  // The caret must lie inside the field's right edge, which holds after 24 more signs if the
  // formula has moved along.
  expect(await field.locator('.ML__caret').evaluate(end)).toBeLessThan(await field.evaluate(end))
  await tap(page, button(dialog, 'Insert'))
  await stored(page).toBe(`<p>${formula(`\\frac{1}{\\theta}\\alpha${more}`)}</p>`)
  const shown = textOf(page).locator('.katex-html')
  // The formula still runs from left to right within the Arabic page, with θ to the left of α.
  expect((await pointOf(shown.getByText('θ'))).x).toBeLessThan((await pointOf(shown.getByText('α'))).x)
  await takePicture(page, 'rich text phone')
})
