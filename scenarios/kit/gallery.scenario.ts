/*
 * Goes through a gallery of interface elements, each on show in a section of its own, and uses
 * them as a person would: by mouse, finger and keyboard. The first stories open the whole gallery
 * and check it at large; the later ones mostly ask for one element by query. A section records the
 * calls its element makes, and many checks compare that list, so the order and the number of calls
 * count as well as what is seen. Where nothing should happen, a story waits a while or does
 * something else before it looks.
 */
import { callsOf, expect, findBarriers, sample, story, takePicture } from '../support/galleryHarness.ts'
import { Fingers, pointOf } from '../support/touch.ts'

story('every element is shown, and everybody can use it', async ({ open }) => {
  const page = await open()
  // Compares the texts and not their number, so a failure shows what the alerts say.
  expect(await page.locator('.gallery-sample > .alert-danger').allTextContents()).toEqual([])
  expect(await findBarriers(page)).toEqual([])
})

story.for([
  ['phone', ''],
  ['phone', '?dir=rtl&lang=ar'],
  ['tablet', '?dir=rtl&lang=ar'],
] as const)('nothing reaches beyond a %s page %s', async ([screen, query], { open }) => {
  const page = await open(query, screen)
  // How much wider the content is than the window; 0 means that nothing can be scrolled sideways.
  const widest = await page.evaluate(() => document.documentElement.scrollWidth - document.documentElement.clientWidth)
  await takePicture(page, `kit ${screen} ${query}`)
  const wide = await page
    .locator('[data-kit]')
    .evaluateAll((sections) =>
      sections.filter((one) => one.scrollWidth > innerWidth).map((one) => one.getAttribute('data-kit')),
    )
  // The names of the sections that are too wide serve as the message, so a failure points to the
  // element to look at.
  expect(widest, wide.join()).toBe(0)
})

story('a dialog keeps the focus, and stays until its owner hides it', async ({ open }) => {
  const page = await open('?kit=OVAriaModal')
  const section = sample(page, 'OVAriaModal')
  await section.getByRole('button').click()
  const dialog = page.getByRole('dialog', { name: 'Class 7B' })
  await expect.poll(() => callsOf(section)).toEqual(['onEnter()'])
  // More presses than the dialog is likely to have stops, so that the focus has to come round and
  // can't slip out behind the last one.
  for (let presses = 0; presses < 4; presses++) {
    await page.keyboard.press('Tab')
    expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true)
  }
  await page.keyboard.press('Escape')
  await page.mouse.click(5, 5)
  // Escape and the click outside both only report the wish to leave. The dialog is still there,
  // and its Close button can be pressed next.
  await expect.poll(() => callsOf(section)).toEqual(['onEnter()', 'onExit()', 'onExit()'])
  await dialog.getByRole('button', { name: 'Close' }).click()
  await dialog.waitFor({ state: 'detached' })
  // Once the dialog is gone, the focus has to be back on the button that opened it.
  expect(await section.getByRole('button').evaluate((element) => element === document.activeElement)).toBe(true)
})

story('questions are answered newest first', async ({ open }) => {
  const page = await open('?kit=ConfirmationModal')
  const section = sample(page, 'ConfirmationModal')
  await section.getByRole('button', { name: 'Ask twice' }).click()
  // Both questions are asked by one press, "End session" first. The later one lies on top and is
  // the one Escape answers.
  await page.getByRole('alertdialog', { name: 'Save answers' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByRole('alertdialog', { name: 'Save answers' }).waitFor({ state: 'detached' })
  await page.getByRole('alertdialog', { name: 'End session' }).getByRole('button', { name: 'Yes' }).click()
  // The calls come in the order of the answers, not of the asking. Escape gives null, which can be
  // told from pressing a button.
  await expect.poll(() => callsOf(section)).toEqual(['second(null)', 'first("yes")'])
})

story('a question that is longer than its window is read to its end by keyboard', async ({ open }) => {
  const page = await open('?kit=ConfirmationModal')
  await page.getByRole('button', { name: 'Ask at length' }).click()
  const question = page.getByRole('alertdialog', { name: 'Unlock rubric' })
  // Waits until "No" has the focus, then steps back from it to what comes before the buttons. From
  // there the End key scrolls the long text.
  await question.getByRole('button', { name: 'No' }).and(page.locator(':focus')).press('Shift+Tab')
  await page.keyboard.press('End')
  const last = question.getByText('Essay of week 40')
  // Polls because scrolling takes time; the last row counts as read only when its lower edge is
  // within the window.
  await expect.poll(() => last.evaluate((row) => row.getBoundingClientRect().bottom < innerHeight)).toBe(true)
  await takePicture(page, 'a long question')
  expect(await findBarriers(page)).toEqual([])
})

story('one menu is open at a time, and a slow press still chooses', async ({ open }) => {
  const page = await open('?kit=DropdownButton')
  const section = sample(page, 'DropdownButton')
  const menu = page.locator('.ov-popover-menu')
  await section.getByRole('button', { name: 'Card' }).click()
  await section.getByRole('button', { name: 'Stays open' }).click()
  // Opening the second menu has to close the first, which may take a moment to disappear.
  await expect.poll(() => menu.count()).toBe(1)

  await menu.getByRole('menuitem', { name: 'Duplicate' }).click()
  // Gives the menu time to go, if it were to close; looking at once would find it even while it
  // was closing.
  await page.waitForTimeout(400)
  expect(await menu.count()).toBe(1)
  await page.mouse.click(5, 5)
  await menu.waitFor({ state: 'detached' })

  await section.getByRole('button', { name: 'Card' }).click()
  // Deleting stands apart.
  const [above, last] = await Promise.all(
    ['Insert', 'Delete'].map((name) => menu.getByRole('menuitem', { name }).boundingBox()),
  )
  // More than 10 pixels must lie between the two items, so the gap is wider than if they merely
  // followed one another.
  expect(last!.y).toBeGreaterThan(above!.y + above!.height + 10)
  // Holds the button down for half a second before letting go, as a slow hand does.
  await menu.getByRole('menuitem', { name: 'Delete' }).click({ delay: 500 })
  // The menu hasn't gone yet, and opens again.
  await section.getByRole('button', { name: 'Card' }).click()
  await menu.getByRole('menuitem', { name: 'Delete' }).click()
  await menu.waitFor({ state: 'detached' })
  // One call from the slow press and one from the quick one; neither is lost, and neither counts
  // twice.
  expect((await callsOf(section)).filter((call) => call === 'onSelect("delete")')).toHaveLength(2)
})

story('a menu is walked through, chosen from and left by keyboard', async ({ open }) => {
  const page = await open('?kit=DropdownButton')
  const section = sample(page, 'DropdownButton')
  const trigger = section.getByRole('button', { name: 'Card' })
  const focused = () => page.evaluate(() => document.activeElement!.textContent)
  await trigger.press('Enter')
  await expect.poll(focused).toContain('Duplicate')
  // The letter leads to "Insert", Enter opens what belongs to it, and the arrow moves on within
  // that to "Blank card".
  for (const key of ['i', 'Enter', 'ArrowDown']) await page.keyboard.press(key)
  expect(await focused()).toBe('Blank card')
  await page.keyboard.press('Enter')
  // Choosing closes the menu and gives the focus back to its button, which is why its text is read
  // here.
  await expect.poll(focused).toBe('Card')
  expect((await callsOf(section)).at(-1)).toBe('onSelect("blank")')
})

story.for(['left: 0; top: 0', 'right: 0; top: 0', 'left: 0; bottom: 0', 'right: 0; bottom: 0'])(
  'a menu at %s of the screen is all in sight and beside its button',
  async (corner, { open }) => {
    const page = await open('?kit=DropdownButton')
    const trigger = sample(page, 'DropdownButton').getByRole('button', { name: 'Card' })
    // The corner is handed over as an argument, as the function runs in the page and can't see the
    // test's variables. Moving the parent takes the button along.
    await trigger.evaluate((element, place) => {
      element.parentElement!.style.cssText = `position: fixed; z-index: 1; ${place}`
    }, corner)
    await trigger.click()
    const menu = (await page.locator('.ov-popover-menu').boundingBox())!
    const button = (await trigger.boundingBox())!
    const { width, height } = page.viewportSize()!
    expect(menu.x).toBeGreaterThanOrEqual(0)
    expect(menu.y).toBeGreaterThanOrEqual(0)
    expect(menu.x + menu.width).toBeLessThanOrEqual(width)
    expect(menu.y + menu.height).toBeLessThanOrEqual(height)
    // The menu lies wholly below the button or wholly above it, so it never covers what opened it.
    // At the bottom of the screen only the second can hold.
    expect(menu.y >= button.y + button.height || menu.y + menu.height <= button.y).toBe(true)
  },
)

story('a form with a field of each kind yields one record', async ({ open }) => {
  const page = await open('?kit=Form')
  const form = sample(page, 'Form')
  const choose = async (field: string, option: string) => {
    await form.getByRole('combobox', { name: field }).click()
    await page.getByRole('option', { name: option }).click()
    // Closes the list, which otherwise could stay open over the fields that come next.
    await page.keyboard.press('Escape')
  }
  await form.getByLabel('Class name').fill('7B')
  await form.getByRole('button', { name: 'Subject' }).click()
  await page.getByRole('option', { name: 'Music' }).click()
  // Two letters are enough: the field completes them to "Physics", and Tab takes that over as the
  // choice.
  await form.getByRole('combobox', { name: 'Room' }).pressSequentially('Ph')
  await page.keyboard.press('Tab')
  await choose('Clubs', 'Mathematics')
  await choose('Clubs', 'Physics')
  await form.getByLabel('Notes').fill('Bring a ruler')
  await form.getByRole('checkbox').check()
  // This field's value must not turn up in the record; the comparison below would fail on an extra
  // entry.
  await form.getByLabel('Kept from the form').fill('secret')

  // Numbers the subjects by their place in the list, from 1: Music is the second and gets the id
  // s2.
  const [maths, music, physics] = ['Mathematics', 'Music', 'Physics'].map((name, index) => ({
    id: `s${index + 1}`,
    name,
  }))
  // The form reports on every change, so the last call holds the finished record. The pattern
  // takes all between the outer brackets, which is read as JSON.
  const record = /^formDidChange\((.*)\)$/.exec((await callsOf(form)).at(-1)!)![1]!
  expect(JSON.parse(record)).toEqual({
    name: '7B',
    subject: music,
    room: physics,
    clubs: [maths, physics],
    notes: 'Bring a ruler',
    open: true,
  })
})

story(
  'typed text is completed from the list, but not under a screen keyboard that still composes it',
  async ({ open }) => {
    const page = await open('?kit=Combobox')
    const field = sample(page, 'Combobox').getByRole('combobox').first()
    await field.pressSequentially('est')
    // Three letters were typed and the whole name stands in the field.
    expect(await field.inputValue()).toBe('Estonian')
    await field.fill('')
    // Composing text as a screen keyboard does isn't among the page's ordinary key presses, so it
    // is sent over the browser's own debugging protocol.
    const browser = await page.context().newCDPSession(page)
    // Each step replaces the text being composed, as it grows letter by letter, with the cursor
    // behind it. Completing it here would get in the way of the keyboard, so the field must hold
    // just "est".
    for (const text of ['e', 'es', 'est']) {
      await browser.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    }
    expect(await field.inputValue()).toBe('est')
  },
)

story('a card is dragged by mouse and by finger, and a refusal shows', async ({ open }) => {
  const page = await open('?kit=DnD', undefined, true)
  const section = sample(page, 'DnD')
  const card = (text: string) => section.locator('.list-item', { hasText: text })
  await card('One').dragTo(card('Three'))
  await expect.poll(() => callsOf(section)).toEqual(['onDrop("One", "Three")'])

  const fingers = await Fingers.on(page)
  // Returns with the finger still down, so the caller can look at the page in mid-drag and has to
  // lift it afterwards.
  const dragByFinger = async (from: string, to: string) => {
    const [start, end] = [await pointOf(card(from)), await pointOf(card(to))]
    await fingers.press(start)
    // The picture shows that the press has become a drag; sliding any sooner could pass for
    // scrolling.
    await page.locator('.ov-touch-drag-picture').waitFor()
    await fingers.slide(start, end)
  }
  await dragByFinger('Two', 'One')
  await fingers.lift()
  await expect.poll(() => callsOf(section)).toEqual(['onDrop("One", "Three")', 'onDrop("Two", "One")'])

  await dragByFinger('Three', 'Refuses all')
  // The refusal is looked for before the finger is lifted, while the card is still held over the
  // row.
  await section.locator('.row-not-droppable', { hasText: 'Refuses all' }).waitFor()
  await fingers.lift()
  await page.locator('.ov-touch-drag-picture').waitFor({ state: 'detached' })
  // The refused drop must add nothing to the two calls from before. The picture has gone by now,
  // so the drag is over.
  expect(await callsOf(section)).toHaveLength(2)
})

story('a list of ten thousand rows is scrolled to its end, and keeps what is selected', async ({ open }) => {
  const page = await open('?kit=DataList')
  const section = sample(page, 'DataList')
  await section.getByRole('button', { name: 'Show 10,000 rows' }).click()
  const frame = section.locator('[data-sample="long"]')
  // Matched exactly, because a looser match would also take a row whose text merely contains these
  // words.
  await frame.getByText('2 Mei-Ling Chen', { exact: true }).click()
  await frame.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await frame.getByText('10000 Дмитро Коваленко').click()
  // Only a small part of the ten thousand rows may be in the document at once, or scrolling would
  // become slow.
  expect(await frame.locator('li').count()).toBeLessThan(200)
  await frame.evaluate((element) => element.scrollTo(0, 0))
  // Rows far from view aren't kept in the document, so the mark on this one can't live in its
  // element alone and must be there again on return.
  await frame.locator('[aria-current]', { hasText: '2 Mei-Ling Chen' }).waitFor()
  await frame.locator('[aria-current]', { hasText: '1 Amara Okafor' }).waitFor()
})

story('a list asks for its next page near the end, and drops a late reply', async ({ open }) => {
  const page = await open('?kit=DataList')
  const section = sample(page, 'DataList')
  const pages = section.locator('[data-sample="pages"]')
  await pages.getByText('20 Mei-Ling Chen').waitFor()
  // Reaching the end of the first twenty is what brings the next page; row 21 can only come from
  // it.
  await pages.evaluate((element) => element.scrollTo(0, element.scrollHeight))
  await pages.getByText('21 Γιώργος Παππάς').waitFor()
  await pages.locator('[aria-current]', { hasText: '1 Amara Okafor' }).waitFor()

  const searches = section.locator('[data-sample="late"]')
  await searches.getByRole('button', { name: 'Search slowly' }).click()
  await searches.getByRole('button', { name: 'Search fast' }).click()
  await searches.getByText('The newest reply').waitFor()
  // Leaves time for the slow reply to arrive after the fast one. Only then does an unchanged list
  // show that it was dropped.
  await page.waitForTimeout(600)
  expect(await searches.getByRole('listitem').allTextContents()).toEqual(['The newest reply'])
})

story('what was typed in a tab is still there after another one', async ({ open }) => {
  const page = await open('?kit=Tabs')
  const section = sample(page, 'Tabs')
  await section.getByRole('textbox').fill('Amara')
  await section.getByRole('tab', { name: 'Students' }).press('ArrowRight')
  await section.getByText('Three groups').waitFor()
  // The field is gone from the document while the other tab is shown, so what was typed has to be
  // kept elsewhere.
  expect(await section.getByRole('textbox').count()).toBe(0)
  await page.keyboard.press('ArrowLeft')
  expect(await section.getByRole('textbox').inputValue()).toBe('Amara')
  expect(await callsOf(section)).toEqual(['onSelect(1)', 'onSelect(0)'])
})

story('a question is dragged to another section, refused above the first, and moved by keyboard', async ({ open }) => {
  const page = await open('?kit=SortableTree')
  const section = sample(page, 'SortableTree')
  const rows = section.getByRole('treeitem')
  // Takes hold of the row by its handle. The position is measured from the upper left corner of
  // the target row, so its height decides between dropping above and below.
  const drag = async (from: string, to: string, position: { x: number; y: number }) => {
    const handle = rows.filter({ hasText: from }).locator('.move-handle')
    await handle.dragTo(rows.filter({ hasText: to }), { targetPosition: position })
  }
  await drag('third angle', 'Label the angle', { x: 100, y: 40 })
  // The second number is the place after the move. The question leaves place 1, the rows behind it
  // move up, and it ends at 4, just after "Label the angle".
  await expect.poll(() => callsOf(section)).toEqual(['onDrop(1, 4)'])
  expect(await rows.allTextContents()).toEqual([
    'Section 1',
    expect.stringContaining('two right angles'),
    'Section 2',
    'Label the angle.',
    expect.stringContaining('third angle'),
    'The end ',
  ])
  // A point 4 pixels down lies at the upper edge of the first section. A question there would
  // belong to no section, so no further call may come.
  await drag('Label the angle', 'Section 1', { x: 100, y: 4 })
  expect(await callsOf(section)).toHaveLength(1)

  // One step up exchanges the question with the one before it, from place 4 to 3. The focus has to
  // go along, so that a further press would move the same question.
  await rows.filter({ hasText: 'third angle' }).press('Alt+ArrowUp')
  await expect.poll(() => callsOf(section)).toEqual(['onDrop(1, 4)', 'onDrop(4, 3)'])
  expect(await page.evaluate(() => document.activeElement?.textContent)).toContain('third angle')
})

story('a video’s address can’t bring a foreign page, and foreign text can’t run', async ({ open }) => {
  const page = await open()
  expect(await sample(page, 'VideoPlayer').locator('iframe').count()).toBe(0)
  const text = sample(page, 'SanitizedHtml')
  expect(await text.locator('script, [onerror]').count()).toBe(0)
  // Harmless markup such as the bold word must survive, so cleaning may not simply strip every
  // tag.
  expect(await text.locator('span', { hasText: 'Two angles' }).innerHTML()).toBe('<p>Two <b>angles</b> are known </p>')
})
