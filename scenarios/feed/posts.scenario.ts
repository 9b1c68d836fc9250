/*
 * Plays out a class feed in real browser pages, with a teacher's and a student's page open on the
 * same school. Each scenario wraps its pages with `feedOf`, acts on one of them and then waits for
 * the result to turn up on the same page, on the other one or in `school.db`. The steps build on
 * each other: a post made early on is looked up by its text later, so a changed text has to be
 * changed in every lookup. Expected failures are announced through `tolerate` before the step that
 * causes them.
 */
import sharp from 'sharp'
import { LARGEST_ATTACHMENT } from '#tenant-server/contract/feed.ts'
import { plainPdf } from '#tenant-server/src/resources/conversions/plainPdf.ts'
import { classPageOf } from '../support/classPage.ts'
import { feedOf, mathsRoute } from '../support/feedPage.ts'
import { answerPrompt, gameOn } from '../support/games.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { tap } from '../support/touch.ts'

scenario(
  'a teacher posts with attachments, and a student opens, keeps and comments them',
  async ({ visit, school, tolerate }) => {
    const page = await visit({ as: 'teacher', route: mathsRoute(school) })
    const teacher = feedOf(page)
    await teacher.post('Puzzle of the week').waitFor()
    await takePicture(page, 'feed/teacher')
    expect(await findBarriers(page)).toEqual([])

    // The width of 640 comes back further down as the `naturalWidth` of the picture that the
    // student opens.
    const picture = await sharp({ create: { width: 640, height: 480, channels: 3, background: 'teal' } })
      .png()
      .toBuffer()
    const pdf = plainPdf([['Homework']], { width: 595, height: 842 })
    await teacher.attach([
      { name: 'board.png', buffer: picture },
      { name: 'sheet.pdf', buffer: pdf },
    ])
    await teacher.button('Attach from your drive').click()
    await page.getByRole('dialog').getByText('Fractions', { exact: true }).click()
    await teacher.button('Attach').click()
    // The address is typed key by key with a word after it, and the editor is then expected to
    // have made an attachment of the link by itself.
    await teacher.message.pressSequentially('Read http://127.0.0.1/more first')
    await teacher.attachment(teacher.editor, '127.0.0.1').waitFor()
    await takePicture(page, 'feed/writing')
    // The double click must make a single post. The count of rows at the end of the scenario would
    // be 2 if both clicks had posted.
    await teacher.button('Post').dblclick()
    const posted = teacher.post('http://127.0.0.1/more')
    // The post has four attachments: the picture, the PDF, the lesson from the drive and the typed
    // link. Three are shown, so the button has to say 4 - 3 = 1 more.
    await teacher.button('1 more attachment', posted).waitFor()

    const phone = await visit({ as: 'student1', screen: 'phone', route: mathsRoute(school) })
    const amara = feedOf(phone)
    const seen = amara.post('http://127.0.0.1/more')
    await amara.attachment(seen, 'board.png').waitFor()
    await takePicture(phone, 'feed/student')
    const file = /downloadResourceFile\?resourceId=\w+$/
    // An aborted route makes the browser report ERR_FAILED, so this has to be tolerated before the
    // route is set up.
    tolerate(/ERR_FAILED/)
    await phone.route(file, (route) => route.abort())
    await amara.attachment(seen, 'board.png').click()
    await phone.getByRole('dialog').getByText('Please try back at a later time.').waitFor()
    await amara.button('Close').click()
    // With the route gone, a second click on the same attachment has to load it: the failure
    // before must not stick.
    await phone.unroute(file)
    await amara.attachment(seen, 'board.png').click()
    // An image has a `naturalWidth` of 0 until it is loaded, hence the polling instead of a single
    // look.
    await expect
      .poll(() =>
        phone
          .getByRole('dialog')
          .getByRole('img')
          .evaluate((img: HTMLImageElement) => img.naturalWidth),
      )
      .toBe(640)
    await amara.button('Close').click()
    // The wait starts before the click and is awaited after it, as a download that begins at once
    // would otherwise be missed.
    const download = phone.waitForEvent('download')
    await amara.attachment(seen, 'sheet.pdf').click()
    expect((await download).suggestedFilename()).toBe('sheet.pdf')
    await amara.choose(amara.button('More for sheet.pdf'), 'Add to Resources')
    await seen.locator('.loaded-green-icon').waitFor()
    // The query names no owner, so the whole school may hold just one entry of this name: the one
    // that the student added.
    expect(school.db.all("SELECT 1 FROM drive_entry WHERE name = 'sheet.pdf'")).toHaveLength(1)

    await amara.attachment(seen, 'Fractions').click()
    const preview = phone.getByRole('dialog', { name: 'Fractions' })
    await preview.getByRole('button', { name: 'Next' }).click()
    await takePicture(phone, 'feed/lesson on a phone')
    await preview.getByRole('button', { name: 'Next' }).click()
    // `count()` doesn't wait. Only once this button is there is the card drawn, and a count of 0
    // for the answer means that it is hidden and not merely late.
    await preview.getByRole('button', { name: 'Show the answer' }).waitFor()
    expect(await preview.getByText('are green').count()).toBe(0)
    await preview.getByRole('button', { name: 'Show the answer' }).click()
    await preview.getByText('are green').waitFor()
    await amara.comment(preview, 'I like card two')
    await preview.getByRole('listitem').getByText('I like card two').waitFor()
    await preview.getByRole('button', { name: 'Close' }).press('Escape')
    await phone.locator('.ov-feed-preview-wrapper').waitFor({ state: 'detached' })
    // The comment was written inside the preview, and has to stand under the post in the feed as
    // well.
    await seen.getByRole('listitem').getByText('I like card two').waitFor()
    await amara.choose(amara.button('More for Fractions', seen), 'Open Lesson')
    await phone.getByRole('heading', { level: 1, name: 'Fractions' }).waitFor()
    // The lesson's own page shows no comments, although the feed has one on the post that carries
    // the lesson.
    await phone.getByText('No comments to show').waitFor()
    await takePicture(phone, 'feed/viewer')

    await teacher.choose(teacher.button('More options', posted), 'Edit Post')
    const dialog = page.getByRole('dialog', { name: 'Edit Post' })
    // Typing adds to the text that is there, where `fill` would replace it. The last query still
    // looks for the old words.
    await dialog.getByRole('textbox').pressSequentially('By Friday: ')
    await takePicture(page, 'feed/editing')
    await teacher.button('Post', dialog).click()
    await dialog.waitFor({ state: 'detached' })
    // Pages that are open during the restart lose their requests and sockets, so these messages
    // are allowed from here on.
    tolerate(/ERR_(CONNECTION|SOCKET)|ERR_EMPTY_RESPONSE|ERR_INCOMPLETE|WebSocket/)
    await school.restart()
    await page.reload()
    // Server and page have both started anew, so the edited text and the comment can't come from
    // the memory of either.
    await teacher.post('By Friday:').getByText('I like card two').waitFor()
    // One row shows two things: the double click posted once, and the edit changed that post
    // instead of adding another.
    expect(school.db.all("SELECT 1 FROM post WHERE text LIKE '%Read %'")).toHaveLength(1)
  },
)

scenario('a student takes a comment back, and sees what was delivered once it is shared', async ({ visit, school }) => {
  const page = await visit({ as: 'student1', route: mathsRoute(school) })
  const amara = feedOf(page)
  const puzzle = amara.post('Puzzle of the week')
  // The comment to be deleted is among the folded ones, so the list is opened before it is looked
  // for.
  await amara.button('5 more comments', puzzle).click()
  // The button is searched within the one list item, as other comments may have a Delete button
  // too.
  await amara.button('Delete', puzzle.getByRole('listitem').filter({ hasText: 'Or twelve slices' })).click()
  await amara.button('Delete', page.getByRole('alertdialog')).click()
  await puzzle.getByText('Or twelve slices').waitFor({ state: 'detached' })
  // The post exists already, as the teacher shares it below, but the student must not see it yet.
  // `count()` doesn't wait; the steps before it have shown that the feed is loaded.
  expect(await amara.post('Nature and numbers').count()).toBe(0)

  await amara.attachment(amara.post('Which is one half?'), 'Poll').click()
  await page.getByRole('dialog').locator('.polling-card').getByText('Which is one half?').waitFor()
  await takePicture(page, 'feed/poll')
  await amara.button('Close').click()
  await amara.attachment(amara.post('Fractions in the kitchen'), 'Assignment').click()
  await page.getByRole('dialog', { name: 'Assignment Preview Modal' }).getByText('Rewrite it for two.').waitFor()
  await takePicture(page, 'feed/assignment')

  const desk = await visit({ as: 'teacher', route: mathsRoute(school) })
  const teacher = feedOf(desk)
  // The teacher is still told of five folded comments. The deleted one keeps its place and its
  // words here, marked as deleted, while it is gone from the student's page.
  await teacher.button('5 more comments').click()
  await desk.getByRole('listitem').filter({ hasText: 'Or twelve slices' }).getByText('Student Deleted').waitFor()
  await takePicture(desk, 'feed/comments')
  await teacher.choose(teacher.button('More options', teacher.post('Nature and numbers')), 'Share With Class')
  await teacher.post('Nature and numbers').getByRole('img', { name: 'Shared with the class' }).waitFor()
  // The open feed shows it without being asked.
  await amara.post('Nature and numbers').waitFor()

  // The class page stands on the board, and letters don't.
  await classPageOf(desk).node('My feed').click()
  await teacher.post('Your ruler is on my desk').waitFor()
  // Bringing the last post into view is what makes the feed go on, so the post below is waited for
  // only after this.
  await desk.getByRole('article').last().scrollIntoViewIfNeeded()
  await teacher.post('You can be proud').waitFor()
  await teacher.button('Search posts').click()
  await desk.getByRole('combobox', { name: 'Search posts' }).fill('Ben')
  await takePicture(desk, 'feed/choosing')
  await desk.getByRole('option', { name: 'Ben Castillo' }).click()
  await desk.keyboard.press('Escape')
  await teacher.button('Search').click()
  // The list must hold exactly one post. Any other article that the search left standing would
  // make the arrays differ in length.
  await expect.poll(() => desk.getByRole('article').allInnerTexts()).toEqual([expect.stringContaining('Your ruler')])
})

scenario(
  'limits are told, and nothing that is typed is lost while the server is down',
  async ({ visit, school, tolerate }) => {
    const page = await visit({ as: 'teacher', route: mathsRoute(school) })
    const { attachment, button, comment, editor, message, post } = feedOf(page)
    await post('Puzzle of the week').waitFor()
    // Made in the page: a file this large takes long to get there.
    await editor.locator('input[type=file]').evaluate((input: HTMLInputElement, size) => {
      // The files of an input can only be set to a `FileList`, and a `DataTransfer` is a way to
      // build one by script.
      const picked = new DataTransfer()
      picked.items.add(new File([new ArrayBuffer(size)], 'film.mp4'))
      // With the film that makes twelve files. The film is one byte over the size limit, and the
      // notes numbered 0 to 10 are one more than the ten that a post may have.
      for (let number = 0; number < 11; number++) picked.items.add(new File(['Notes'], `${number}.txt`))
      input.files = picked.files
      // Setting `files` by script fires no event, so the page would not notice the choice without
      // this one.
      input.dispatchEvent(new Event('change', { bubbles: true }))
    }, LARGEST_ATTACHMENT + 1)
    await page.getByRole('alertdialog').getByText('only allows 10 attachments').waitFor()
    await button('Close').click()
    // A file that is refused stays in the editor with its reason until it is removed by its
    // button.
    const film = editor.locator('.ov-attachment').filter({ hasText: 'Upload Failed - file size is too large' })
    await film.getByRole('button').click()
    // The markup has to be shown as plain text; the post is found by it later.
    await message.fill('Ten notes <script>alert(1)</script>')
    // A trial click waits until the button could be clicked, but doesn't click. The button has to
    // be ready before the server goes away.
    await button('Post').click({ trial: true })

    tolerate(/ERR_(CONNECTION|SOCKET)|ERR_EMPTY_RESPONSE|ERR_INCOMPLETE|WebSocket/)
    await school.stop()
    // Post and comment are both sent while the server is down. They have to wait in the page and
    // arrive after the start without another click.
    await button('Post').click()
    await comment(post('Puzzle of the week'), 'Still here')
    await page.getByText('No connection to the school. Trying again…').waitFor()
    await school.start()
    await post('Puzzle of the week').getByRole('listitem').getByText('Still here').waitFor()
    // Three attachments are shown and seven folded, which makes the ten notes that were kept.
    await button('7 more attachments', post('Ten notes <script>')).waitFor()
    expect(await message.innerText()).not.toContain('Ten notes')
  },
)

scenario(
  'what is begun outlasts a page that the phone throws away, and a post that is deleted',
  async ({ visit, school }) => {
    const board = await visit({ as: 'teacher', route: mathsRoute(school) })
    const teacher = feedOf(board)
    await teacher.message.fill('Wrong file')
    await teacher.button('Post').click()
    const phone = await visit({ as: 'student1', screen: 'phone', route: mathsRoute(school) })
    const amara = feedOf(phone)
    // A locator is looked up anew at each use, so it can still be asked for this post after the
    // teacher has deleted it.
    const post = amara.post('Wrong file')
    await post.getByRole('textbox', { name: 'Add a comment…' }).fill('Which page is it?')

    await teacher.message.fill('The right file')
    await teacher.attach([{ name: 'page.pdf', buffer: plainPdf([['Page 7']], { width: 595, height: 842 }) }])
    await teacher.attachment(teacher.editor, 'page.pdf').waitFor()
    await expect.poll(() => teacher.button('Post').isEnabled()).toBe(true)
    // Whoever throws a page away asks nobody.
    board.on('dialog', (dialog) => dialog.accept())
    await board.reload()
    // Text and attachment both come back after the reload, and the post can be sent without
    // attaching the file again.
    await teacher.attachment(teacher.editor, 'page.pdf').waitFor()
    expect(await teacher.message.textContent()).toBe('The right file')
    await teacher.button('Post').click()
    await amara.post('The right file').waitFor()

    await teacher.choose(teacher.button('More options', teacher.post('Wrong file')), 'Delete')
    await teacher.button('Delete', board.getByRole('alertdialog')).click()
    await teacher.post('Wrong file').waitFor({ state: 'detached' })
    // A later post serves as a signal: once it has reached the phone, the feed there has moved on
    // past the deletion.
    await teacher.message.fill('Thanks')
    await teacher.button('Post').click()
    await amara.post('Thanks').waitFor()
    // The begun comment keeps the deleted post on the student's page, with the words still in its
    // box.
    expect(await post.getByRole('textbox').textContent()).toBe('Which page is it?')
    // Sending the comment can't succeed any more, and the student has to be told so.
    await amara.button('Comment', post).click()
    await phone.getByRole('alert').waitFor()
    await takePicture(phone, 'feed/comment on a deleted post')
  },
)

scenario('a picture, a link and a game of the drive are posted without a text', async ({ visit, school, tolerate }) => {
  const page = await visit({ as: 'teacher', route: mathsRoute(school) })
  const { attachment, button, editor, post } = feedOf(page)
  // The link's page is out of reach.
  await page.route(/getIframe/, (route) => route.abort())
  tolerate(/ERR_FAILED|attachLink/)
  await button('Attach from your drive').click()
  // All three are picked in one opening of the dialog and attached together.
  for (const name of ['The water cycle', 'Clouds from above', 'Animals in French'])
    await page.getByRole('dialog').getByText(name).click()
  await button('Attach').click()
  await attachment(editor, 'example.org').waitFor()
  await button('Post').click()
  // Without a text, the post is found by the name of one of its attachments.
  await attachment(post('The water cycle'), 'example.org').waitFor()

  const phone = await visit({ as: 'student1', screen: 'phone', touch: true, route: mathsRoute(school) })
  const amara = feedOf(phone)
  await tap(phone, amara.attachment(amara.post('The water cycle'), 'Animals in French'))
  await answerPrompt(phone, 'Play', 'tap')
  await gameOn(phone).getByRole('button').first().waitFor()
  await takePicture(phone, 'feed/game on a phone')
  await tap(phone, amara.button('Add To Resources'))
  // Two entries are expected: the teacher's, from which the game was attached, and the one that
  // the student has just added.
  await expect.poll(() => school.db.all("SELECT 1 FROM drive_entry WHERE name = 'Animals in French'")).toHaveLength(2)
})
