/*
 * Plays the lesson builder in a browser, from a new lesson with styled text to drag exercises,
 * notes and small screens. A scenario either starts on the bare planner route or puts a lesson in
 * place with storeLesson and opens it with openBuilder. It then works the page through the support
 * helpers and compares the result with what the page shows and what the school has stored. An edit
 * reaches the store some time after the click, so stored values are usually read again and again
 * by expect.poll. Places on a card are given in card units, which onCard turns into points on the
 * page.
 */
import type { Component } from '#lesson/model/Component.ts'
import {
  button,
  carouselOn,
  chooseForSelection,
  menuItem,
  openBuilder,
  openCardMenu,
  openPanel,
  panelOn,
  shape,
  text,
  thumbnail,
  untilSaved,
} from '../support/builderPage.ts'
import { drawPicture } from '../support/everyComponent.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { presentToClass } from '../support/presenting.ts'
import {
  askSchool,
  cardOn,
  componentOn,
  mouseDrag,
  onCard,
  storedCards,
  storedComponents,
  storeLesson,
} from '../support/stagePage.ts'
import { fingerDrag, pointOf, tap } from '../support/touch.ts'
import { uploadsOn } from '../support/uploadsWindow.ts'

/**
 * Computed styles give colours in this form, so the button named #ff0000 has to be compared as
 * rgb.
 */
const RED = 'rgb(255, 0, 0)'

scenario('a new lesson with a theme, a layout and styled text outlasts a restart', async ({ visit, school }) => {
  const countLessons = () => school.db.all("SELECT 1 FROM drive_entry WHERE object_type = 'LESSON'").length
  // Counted before the visit, because opening the bare planner route already makes a lesson.
  // Together with the count after the restart this shows that all the edits went into one lesson,
  // not into several.
  const before = countLessons()
  const page = await visit({ as: 'teacher', route: 'planner/' })
  const { keyboard } = page
  await cardOn(page).waitFor()
  const lesson = page.url().split('/').at(-1)!
  await page.getByRole('textbox', { name: 'Rename' }).fill('Comparing')
  await keyboard.press('Enter')

  await button(await openPanel(page, 'Theme'), 'Dark').click()
  await button(page, 'Add Card').click()
  await takePicture(page, 'builder/layouts')
  await menuItem(page, 'Comparison').click()
  const boxes = cardOn(page).locator('.ov-component')
  await expect.poll(() => boxes.count()).toBe(3)

  await boxes.nth(1).dblclick()
  // The double click opens the text for editing. Without waiting for the focus, the first letters
  // would be typed into nothing.
  await cardOn(page).locator('[contenteditable="true"]:focus').waitFor()
  await keyboard.type('Which is less')
  // Selects the last word, so that "less" becomes bold and red while "Which is" keeps the colour
  // of the theme. The end of the scenario relies on this difference.
  await keyboard.press('Control+Shift+ArrowLeft')
  // The promise resolves in the second animation frame, by which time the first one has been
  // drawn. This gives the page time to take note of the new selection before the toolbar acts on
  // it.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
  await button(page, 'Bold').click()
  await button(page, 'Text Color').click()
  await takePicture(page, 'builder/text colour')
  await button(page, '#ff0000').click()
  await expect.poll(() => button(page, 'Bold').getAttribute('aria-pressed')).toBe('true')
  // Drops the selection and puts the caret behind the text. Otherwise the space would replace the
  // word that was just styled.
  await keyboard.press('End')
  await keyboard.type(' ')
  await button(page, 'Math Formula').click()
  const dialog = page.getByRole('dialog', { name: 'Math Formula' })
  await dialog.locator('math-field:focus').waitFor()
  await keyboard.type('a<b')
  await button(dialog, 'Insert').click()
  // The formula is stored inside JSON as escaped markup, hence &lt; for the typed sign. The added
  // card is the second one, which is 1 here and 2 for thumbnail.
  await expect.poll(async () => JSON.stringify(await storedComponents(page, lesson, 1))).toContain('a&lt;b')
  await untilSaved(page)

  // Leaving the builder first makes the later goto a full load. The planner address differs from
  // others of the site only behind the hash, and a change there alone would keep the old document
  // with its state in memory.
  await page.goto('about:blank')
  await school.restart()
  await page.goto(`${school.url}/orvanta/#!/planner/${lesson}`)
  await page.getByRole('heading', { name: 'Comparing' }).waitFor()
  expect(countLessons()).toBe(before + 1)
  await thumbnail(page, 2).click()
  await cardOn(page).locator('.katex').waitFor()
  // Gives the computed colour and font weight of the element that holds the words, so inherited
  // theme colours are seen as well as those set by hand.
  const lookOf = (words: string) =>
    cardOn(page)
      .getByText(words)
      .evaluate((word) => [getComputedStyle(word).color, getComputedStyle(word).fontWeight])
  const [dark] = await lookOf('Which is')
  await takePicture(page, 'builder/dark theme')
  expect(await findBarriers(page)).toEqual([])

  await button(await openPanel(page, 'Theme'), 'Light').click()
  // Text without a colour of its own has to follow the change from Dark to Light. The word
  // coloured by hand must keep its red and its weight of 700, which is bold.
  await expect.poll(async () => (await lookOf('Which is'))[0]).not.toBe(dark)
  expect(await lookOf('less')).toEqual([RED, '700'])
})

scenario('shapes are aligned, grouped and duplicated, and a slider is one step of undo', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [
    shape('a', 'rect', { left: 100, top: 60 }),
    shape('b', 'rect', { left: 200, top: 150 }),
    shape('c', 'rect', { left: 300, top: 400 }),
  ])
  const shapes = async () => (await storedComponents(page, lesson)).filter(({ type }) => type === 'shape')
  // Sorted as strings, not as numbers, so that the stacking order of the shapes does not matter.
  // This is why "300 60" comes after "300 400" in the list below.
  const places = async () => (await shapes()).map(({ styles }: Component) => `${styles.left} ${styles.top}`).sort()
  const drag = async (from: [number, number], to: [number, number]) =>
    mouseDrag(page, await onCard(page, ...from), await onCard(page, ...to))
  await openBuilder(page, lesson)

  // A drag that starts on an empty spot of the card draws a selection frame, here around all three
  // shapes.
  await drag([20, 20], [780, 580])
  await button(page, 'Align Right').first().click()
  await chooseForSelection(page, 'Align', 'Distribute vertically')
  // Aligning right moves the shapes to the rightmost left of 300. Distributing keeps the outer
  // tops of 60 and 400 and puts the middle one halfway: (60 + 400) / 2 = 230.
  const originals = ['300 230', '300 400', '300 60']
  await expect.poll(places).toEqual(originals)
  // A drag over no distance is a click on the empty card and clears the selection. The next frame
  // ends at 330, so it takes in the shapes at 60 and 230 but not the one at 400, which stays out
  // of the group.
  await drag([20, 20], [20, 20])
  await drag([20, 20], [780, 330])
  await chooseForSelection(page, 'Group')
  await drag([20, 20], [780, 580])
  await chooseForSelection(page, 'Duplicate')
  await expect.poll(async () => (await shapes()).length).toBe(6)
  // The copy of the shape outside the group: its top is still in the four hundreds, but its place
  // is none of the originals'. It is noted now because it must not move with the copied group.
  const looseCopy = (await places()).find((place) => / 4\d\d$/.test(place) && !originals.includes(place))

  await drag([20, 20], [20, 20])
  // Takes hold of one shape of the copied group and moves it 250 to the right. Both its members
  // have to pass 500, while the originals and the loose copy stay where they were, so the copy is
  // a group of its own.
  await drag([380, 110], [630, 110])
  await expect.poll(async () => (await shapes()).filter(({ styles }) => Number(styles.left) > 500).length).toBe(2)
  expect(await places()).toEqual(expect.arrayContaining([...originals, looseCopy]))

  await button(page, 'Shapes').click()
  await takePicture(page, 'builder/shapes')
  await button(page, 'Triangle').click()
  await expect.poll(async () => (await shapes()).length).toBe(7)
  // The state just before the slider moves. A drag passes through several values, yet a single
  // Undo has to bring back exactly this state, so the whole drag may take up one step of the
  // history.
  const opaque = await shapes()
  await button(page, 'Opacity').click()
  const slider = await pointOf(page.getByRole('slider', { name: 'Opacity' }))
  await mouseDrag(page, slider, { x: slider.x - 40, y: slider.y })
  await expect.poll(shapes).not.toEqual(opaque)
  await takePicture(page, 'builder/opacity')
  await button(page, 'Undo').click()
  await expect.poll(shapes).toEqual(opaque)
})

scenario('cards are sorted by finger, the cover passes on, and a ratio fits every card', async ({ visit }) => {
  const page = await visit({ as: 'teacher', touch: true })
  const lesson = await storeLesson(page, ...['one', 'two', 'three', 'four'].map((name) => [text(name, name)]))
  // One list for each card, with the card itself first and its student cards, the tracks, behind
  // it. Each is named by the id of its first component, which storeLesson was given as the card's
  // word.
  const order = async () =>
    (await storedCards(page, lesson)).map((card) => [card, ...(card.tracks ?? [])].map((one) => one.components[0]!.id))
  const lifted = page.locator('.ov-carousel-dragging').first()
  await openBuilder(page, lesson)

  await fingerDrag(page, thumbnail(page, 3), button(carouselOn(page), 'Start'), lifted)
  await expect.poll(order).toEqual([['three'], ['one'], ['two'], ['four']])
  await tap(page, button(page, 'Show or hide student cards'))
  // After the first move the order is three, one, two, four. Thumbnail 4 is therefore "four", and
  // card 2, which receives it, is "one".
  await fingerDrag(page, thumbnail(page, 4), button(page, 'Add a student card to card 2'), lifted)
  await expect.poll(order).toEqual([['three'], ['one', 'four'], ['two']])
  await takePicture(page, 'builder/student cards')

  await openCardMenu(page, 3)
  await menuItem(page, 'Set as cover card').click()
  await openCardMenu(page, 3)
  await menuItem(page, 'Remove').click()
  await page.getByText('You removed the cover card').waitFor()
  // Read after the message about the removed cover, so this is the first of the cards that remain.
  // The school has to name it as the new cover.
  const [first] = await storedCards(page, lesson)
  await expect
    .poll(() => askSchool(page, '/lesson/findById', { id: lesson }))
    .toMatchObject({ coverCard: { id: first!.id } })

  const panel = await openPanel(page, 'Card Resolutions')
  await panel.getByText('16:9').click()
  await button(panel, 'Apply').click()
  // Student cards are counted too, as they must get the new size like the others. Four cards less
  // the removed one make the three that are expected.
  const sizes = async () =>
    (await storedCards(page, lesson)).flatMap((card) => [card, ...(card.tracks ?? [])]).map(({ styles }) => styles)
  await expect.poll(sizes).toMatchObject(Array(3).fill({ width: 1280, height: 720 }))
})

scenario('components get actions, which forget what is deleted', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const picture = { left: 400, top: 80, width: 200, height: 150 }
  const lesson = await storeLesson(
    page,
    [
      shape('star', 'star', { left: 80, top: 80, height: 100 }),
      { id: 'picture', type: 'image', blob: { url: '/orvanta/images/defaultbg.jpg' }, styles: picture },
      shape('other', 'rect', { left: 450, top: 300 }),
      shape('onward', 'rect', { left: 80, top: 460 }),
    ],
    [text('second', 'Second')],
    [text('third', 'Third')],
  )
  // Gives the actions as one string, so that a check can look for a target or a kind of action
  // anywhere inside. A component without actions gives "{}".
  const actionsOf = async (id: string) =>
    JSON.stringify((await storedComponents(page, lesson)).find((one) => one.id === id)!.blob.actions ?? {})
  const panel = panelOn(page)
  await openBuilder(page, lesson)

  await componentOn(page, 'star').click()
  await chooseForSelection(page, 'Actions')
  await panel.getByLabel('Action', { exact: true }).selectOption('Show and hide')
  // Saving before anything is picked must be refused with a message, and the panel stays open for
  // the picks that follow.
  await button(panel, 'Save').click()
  await panel.getByText('Pick at least one component to show or hide.').waitFor()
  // Clicks at a point instead of on the locator. Playwright's own click would wait until nothing
  // covers the component, whereas here whatever lies on top at that point gets the click, as with
  // a real mouse.
  const press = async (id: string) => {
    const { x, y } = await pointOf(componentOn(page, id))
    await page.mouse.click(x, y)
  }
  await press('other')
  // Nothing in this scenario ticks the box: picking a component to show marks it as hidden until
  // then, which the preview confirms further down.
  await panel.getByRole('checkbox', { name: 'Hidden until then', checked: true }).waitFor()
  const hideList = panel.getByRole('region', { name: 'Hide' })
  await button(hideList, 'Pick').click()
  await press('picture')
  await button(hideList, 'Remove').waitFor()
  await takePicture(page, 'builder/actions')
  expect(await findBarriers(page)).toEqual([])
  await button(panel, 'Save').click()

  await componentOn(page, 'onward').click()
  await chooseForSelection(page, 'Actions')
  await panel.getByLabel('Action', { exact: true }).selectOption('Go to card')
  await panel.getByLabel('Go to').selectOption('A card that I pick')
  // While a target card is being picked, a click on a thumbnail names that card and does not open
  // it. The shape "onward" of the first card must therefore still be in view afterwards.
  await thumbnail(page, 3).click()
  await panel.getByText('Third').waitFor()
  expect(await componentOn(page, 'onward').isVisible(), 'the card stays').toBe(true)
  await button(panel, 'Save').click()
  await expect.poll(() => actionsOf('onward')).toContain('goToCard')

  await button(page, 'Preview').click()
  const preview = page.locator('.ov-lesson-presenter-preview')
  await button(preview, 'Exit').waitFor()
  // The preview starts with "other" hidden. Pressing the star shows it and hides the picture, and
  // "onward" then leads straight to the third card, past the second.
  await componentOn(page, 'other').waitFor({ state: 'hidden' })
  await press('star')
  await componentOn(page, 'other').waitFor()
  await componentOn(page, 'picture').waitFor({ state: 'hidden' })
  await press('onward')
  await preview.getByText('Third').waitFor()
  await takePicture(page, 'builder/preview')
  await page.goBack()
  await thumbnail(page, 1).click()

  // Actions refer to a component by the targetId in its blob, not by its id. The picture was
  // stored second, hence index 1.
  const { targetId } = (await storedComponents(page, lesson))[1]!.blob
  expect(await actionsOf('star')).toContain(targetId)
  await componentOn(page, 'picture').click()
  await componentOn(page, 'other').click({ modifiers: ['Shift'] })
  await page.keyboard.press('Delete')
  // Deleting the picture must also take it out of the star's actions, or they would point at
  // nothing. Undo has to bring back both, the component and the reference to it.
  await expect.poll(() => actionsOf('star')).not.toContain(targetId)
  await button(page, 'Undo').click()
  await componentOn(page, 'picture').waitFor()
  await expect.poll(() => actionsOf('star')).toContain(targetId)
})

scenario('a drag exercise that was tried in the preview comes to the class unsolved', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher', touch: true })
  // The basket covers 500 to 700 across and 200 to 400 down. A drop at 600, 300 is therefore in
  // its middle, and one at 300, 500 is outside.
  const lesson = await storeLesson(page, [
    shape('basket', 'rect', { left: 500, top: 200, width: 200, height: 200 }),
    shape('apple', 'circle', { left: 100, top: 100 }),
    shape('loose', 'triangle', { left: 100, top: 400 }),
  ])
  const panel = panelOn(page)
  await openBuilder(page, lesson)
  await tap(page, componentOn(page, 'basket'))
  await chooseForSelection(page, 'Actions')
  await panel.getByLabel('Action', { exact: true }).selectOption('Drag and drop')
  await tap(page, await pointOf(componentOn(page, 'apple')))
  await button(panel, 'Remove').waitFor()
  await tap(page, button(panel, 'Save'))

  // Turns a point on the page back into card units, so that places can be compared even when the
  // card is drawn at another size. With the card's corner at x 200 and a scale of 0.5, a point at
  // x 500 gives (500 - 200) / 0.5 = 600. Rounding absorbs fractions of a pixel.
  const placeOf = async (id: string) => {
    const [at, origin] = [await pointOf(componentOn(page, id)), await onCard(page, 0, 0)]
    const scale = (await onCard(page, 1, 0)).x - origin.x
    return [(at.x - origin.x) / scale, (at.y - origin.y) / scale].map(Math.round)
  }
  const places = async () => [await placeOf('apple'), await placeOf('loose')]
  const unsolved = await places()
  const drag = async (id: string, x: number, y: number) =>
    fingerDrag(page, componentOn(page, id), await onCard(page, x, y))
  await tap(page, button(page, 'Preview'))
  const exit = button(page.locator('.ov-lesson-presenter-preview'), 'Exit')
  await exit.waitFor()
  await drag('apple', 300, 500)
  // Dropped beside the basket, the apple returns to its start. The triangle has no part in the
  // exercise and stays wherever it is let go.
  await expect.poll(places).toEqual(unsolved)
  await drag('apple', 600, 300)
  await drag('loose', 400, 100)
  await expect.poll(places).toEqual([
    [600, 300],
    [400, 100],
  ])
  await tap(page, exit)
  await expect.poll(places).toEqual(unsolved)
  await tap(page, button(page, 'Preview'))
  await exit.waitFor()
  await drag('apple', 600, 300)
  await expect.poll(() => placeOf('apple')).toEqual([600, 300])
  const stored = async () =>
    Math.round(Number((await storedComponents(page, lesson)).find(({ id }) => id === 'apple')!.styles.left))
  // Accepts whatever dialog comes up from here on, so that a question about leaving the page
  // cannot hold up the reload. It has to be registered before the reload.
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  // The preview was left by a reload this time, not by Exit, and the solved state must be gone all
  // the same.
  await expect.poll(places).toEqual(unsolved)

  await presentToClass(page, school, lesson)
  await expect.poll(places).toEqual(unsolved)
  await drag('apple', 600, 300)
  await expect.poll(() => placeOf('apple')).toEqual([600, 300])
  // In front of the class a move does outlast a reload, unlike in the preview. The last check
  // shows that it is still kept apart from the lesson, where the apple's left remains 100.
  await page.reload()
  await componentOn(page, 'apple').waitFor()
  await expect.poll(() => placeOf('apple')).toEqual([600, 300])
  await tap(page, button(page, 'Menu'))
  await tap(page, page.getByText('Exit', { exact: true }))
  expect(await stored()).toBe(100)
})

scenario('a picture of the drive, a background and properties reach the lesson', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [text('lonely', 'Water')])
  const panel = panelOn(page)
  await openBuilder(page, lesson)

  // The panel can hold the same words in parts that are hidden at the moment, so those are left
  // out.
  const shown = (words: string) => panel.getByText(words).filter({ visible: true })
  await componentOn(page, 'lonely').click()
  await button(page, 'Insert').click()
  await panel.getByRole('option', { name: /Science/ }).press('Enter')
  await shown('The water cycle').waitFor()
  // The text on the card is still selected while the panel has the focus. Backspace must not
  // delete it, which the later check for a text on the first card would notice.
  await page.keyboard.press('Backspace')
  await takePicture(page, 'builder/insert')
  await shown('The water cycle').click()
  await button(panel, 'Insert in new card').click()
  await expect
    .poll(async () => (await storedCards(page, lesson)).map(({ components }) => components[0]?.type))
    .toEqual(['text', 'image'])

  await openCardMenu(page, 1)
  await takePicture(page, 'builder/card menu')
  await menuItem(page, 'Change background').click()
  await panel.getByRole('heading', { name: /background/i }).waitFor()
  await takePicture(page, 'builder/background')
  await shown('Colors').click()
  await shown('sky blue').click()
  await takePicture(page, 'builder/colours')
  await button(panel, 'Select').click()
  await expect.poll(async () => (await storedCards(page, lesson))[0]!.styles.backgroundColor).toBe('#58DCFD')

  await openPanel(page, 'Lesson Properties')
  await panel.getByLabel('Description').fill('Rain and rivers')
  await panel.getByRole('combobox', { name: 'Countries' }).scrollIntoViewIfNeeded()
  await takePicture(page, 'builder/pickers')
  // Types letter by letter, so that the field gets key events and offers its matches as it would
  // to a person.
  await panel.getByRole('combobox', { name: 'Subject' }).pressSequentially('Scien')
  await page.getByRole('option', { name: 'Science', exact: true }).click()
  await panel.getByRole('combobox', { name: 'Tags' }).fill('rain')
  await page.keyboard.press('Enter')
  // Enter turns the typed word into a tag and Tab leaves the field, so that nothing is left open
  // over the panel when it is saved.
  await page.keyboard.press('Tab')
  await takePicture(page, 'builder/properties')
  await button(panel, 'Save').click()
  await expect
    .poll(() => askSchool(page, '/lesson/findById', { id: lesson }))
    .toMatchObject({ description: 'Rain and rivers', subject: { name: 'Science' }, tags: 'rain' })
})

scenario('a zoomed card pans, and its notes follow the selection and take a picture', async ({ visit }) => {
  const page = await visit({ as: 'teacher' })
  const lesson = await storeLesson(page, [text('near', 'Near')], [text('far', 'Far')])
  await openBuilder(page, lesson)
  // The box of the card before zooming. Reset View has to bring back precisely this place and
  // size.
  const fitted = (await cardOn(page).boundingBox())!
  for (let step = 0; step < 5; step++) await button(page, 'Zoom In').click()
  const zoomed = (await cardOn(page).boundingBox())!
  expect(zoomed.width).toBeGreaterThan(1.3 * fitted.width)
  // Wheel events go to whatever is under the pointer, so it has to be moved over the card first.
  // Turning the wheel down pushes the card up, which makes its y smaller.
  await page.mouse.move(700, 400)
  await page.mouse.wheel(0, 80)
  await expect.poll(async () => (await cardOn(page).boundingBox())!.y).toBeLessThan(zoomed.y)
  await takePicture(page, 'builder/zoomed')
  await button(page, 'Reset View').click()
  await expect.poll(() => cardOn(page).boundingBox()).toEqual(fitted)

  const notes = (await openPanel(page, 'Card Notes')).getByRole('textbox')
  await notes.fill('Begin slowly')
  await thumbnail(page, 2).click()
  // The same text box serves whichever card is selected. Filling it before the first card's words
  // have gone could write the second note onto the first card.
  await expect.poll(() => notes.textContent()).not.toContain('Begin slowly')
  await notes.fill('Then faster')
  const stored = async () => (await storedCards(page, lesson)).map((card) => card.notes)
  await expect.poll(stored).toEqual(['<p>Begin slowly</p>', '<p>Then faster</p>'])

  await button(panelOn(page), 'Add Resource').click()
  const picker = page.getByRole('region', { name: 'Select a resource' })
  const picture = { name: 'clouds.png', content: await drawPicture(40, 30) }
  // The click is handed over as a function, so that the helper decides when it happens and can be
  // ready for the file.
  await uploadsOn(page).choose(() => button(picker, 'Upload').click(), picture)
  await notes.locator('img[src*="downloadResourceFile"]').waitFor()
})

scenario('a student builds on a phone, without what is for teachers', async ({ visit }) => {
  const page = await visit({ as: 'student1', route: 'planner/', screen: 'phone', touch: true })
  await cardOn(page).waitFor()
  // Counting does not wait for anything, so it makes sense only after the card has appeared.
  // Before that, zero buttons would prove nothing.
  expect(await page.getByRole('button', { name: /^(Share|Present)$/ }).count()).toBe(0)
  await tap(page, button(page, 'Shapes'))
  await takePicture(page, 'builder/phone')
  await tap(page, button(page, 'Triangle'))
  await expect.poll(() => storedComponents(page, page.url().split('/').at(-1)!)).toMatchObject([{ type: 'shape' }])
  // scrollWidth grows as soon as something sticks out to the side, so a wider page would fail
  // here.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)
})

scenario('tools for which a tablet has no room are behind a button at the end of their bar', async ({ visit }) => {
  const page = await visit({ as: 'teacher', screen: 'tablet' })
  await openBuilder(page, await storeLesson(page, []))
  const bar = page.locator('.ov-tools-bar.mod-top')
  // Asks which element lies at the middle of the tool. Playwright calls a tool visible even if it
  // is scrolled out of its bar, while elementFromPoint then finds something else, or null outside
  // the window, and contains gives false for both.
  const isInSight = (name: string) =>
    button(bar, name).evaluate((tool) => {
      const { left, top, width, height } = tool.getBoundingClientRect()
      return tool.contains(document.elementFromPoint(left + width / 2, top + height / 2))
    })
  await button(bar, 'Clear').waitFor()
  expect(await isInSight('Clear')).toBe(false)
  await bar.locator('.ov-scroll-end .p-icon-caret-right').click()
  await expect.poll(() => isInSight('Clear')).toBe(true)
  await bar.hover()
  // Turning the wheel upwards over the bar has to bring its beginning back into sight.
  await page.mouse.wheel(0, -600)
  await expect.poll(() => isInSight('Select')).toBe(true)
})
