/*
 * Presents lessons to a class across several browser pages at once: the board, phones of guests
 * and signed-in students, and further devices of the teacher. The `lesson` fixture stores what is
 * shown, `present` clears the sessions and opens the board, and `attend` joins a phone by code.
 * Stories then send cards, cut networks, restart the server or leave, and wait for what the other
 * pages show. A session must be running before a phone can join, and the database is read where a
 * page cannot show the outcome.
 */
import type { Page } from 'playwright-core'
import { addSharedFolder, setMembers } from '#tenant-server/src/resources/drive/core/members.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { readLesson } from '#tenant-server/src/resources/lessons/records.ts'
import { storeLesson } from '#tenant-server/src/resources/lessons/storeLesson.ts'
import { findRunningOfTeacher, presentedIdOf } from '#tenant-server/src/resources/sessions/records.ts'
import { menuItem, openBuilder, openCardMenu, thumbnail } from '../support/builderPage.ts'
import { classPageOf } from '../support/classPage.ts'
import { driveOf } from '../support/drivePage.ts'
import { everyComponent } from '../support/everyComponent.ts'
import { storeActivity } from '../support/games.ts'
import { expect, findBarriers, LEAVE_TIME, scenario, takePicture, type Visit } from '../support/harness.ts'
import { enterCode, giveName, joinClass, leaveClass, pictureWidths } from '../support/learners.ts'
import { chooseOption, readBars, typeAnswer } from '../support/polls.ts'
import { mouseDrag } from '../support/stagePage.ts'
import { fingerDrag, pointOf } from '../support/touch.ts'

/**
 * Cards refer to a file by this address, and the first story fetches the same address from a phone
 * to see who may open it.
 */
const addressOf = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`
/**
 * The viewBox stays 400 by 300 while the width varies; the first story expects a picture 400 wide
 * at the phones.
 */
const svg = (width: number, shape: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="300" viewBox="0 0 400 300">${shape}</svg>`

/**
 * The fixtures build on one another: `attend` uses `openPhone`, and `lesson` has file scope, so it
 * is set up once and shared by the stories that ask for it.
 */
const story = scenario
  /** The teacher's lesson of three cards, the first with a picture and a background, and another file of hers. */
  .extend('lesson', { scope: 'file' }, async ({ school }) => {
    const teacher = actorFor(school.db, 'teacher')
    const add = (content: string) =>
      school.server.files.add(content, { type: 'image/svg+xml', name: 'a.svg', ownerId: teacher.user.id }).id
    const picture = add(svg(400, '<path d="M40 280 200 20 360 280z" fill="#1f9d6b"/>'))
    const background = add(svg(400, '<rect width="400" height="300" fill="#fdf3d9"/>'))
    // The words serve as heading and, after "Notes on", as the notes, so a story can tell a card
    // by either. Given styles override the 800 by 600 default, and further components follow the
    // heading.
    const card = (words: string, styles = {}, ...more: object[]) => ({
      type: 'TEACHER' as const,
      notes: `Notes on ${words}`,
      styles: { width: 800, height: 600, ...styles },
      components: [
        { type: 'text', styles: { left: 60, top: 40, width: 680, height: 90 }, blob: { content: `<h1>${words}</h1>` } },
        ...(more as never[]),
      ],
    })
    const image = {
      type: 'image',
      styles: { left: 200, top: 200, width: 400, height: 300 },
      blob: { url: addressOf(picture) },
    }
    const cards = [
      card('Triangles', { backgroundImage: addressOf(background) }, image),
      card('Squares'),
      card('Circles'),
    ]
    const { objectId } = storeLesson(teacher, { name: 'Shapes', cards })
    // A route with a section belongs to this class and its code MATH5. Stories that leave the
    // section out get a session with a code of its own and read that from the board.
    const { id: classId } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
    // It belongs to the same teacher but is on no card, so it shows that sending a card does not
    // open her other files.
    const otherFile = add(svg(1, ''))
    await school.keep()
    return { id: objectId, route: `presenter/${objectId}/section/${classId}`, background, otherFile }
  })
  /** The board, on which the teacher has just begun a new session. */
  .extend('present', ({ school, visit }) => async (route: string, more?: Visit) => {
    // Sessions left by an earlier story would otherwise still be running when the board opens.
    school.db.run('DELETE FROM class_session')
    const board = await visit({ as: 'teacher', route, ...more })
    // The code appears once the session has begun, so phones may join as soon as this returns.
    await board.locator('.session-code').waitFor()
    return board
  })
  .extend(
    'openPhone',
    ({ school, visit }) =>
      (as?: Visit['as']) =>
        visit({ as, screen: 'phone', touch: true, remote: true, address: `${school.remoteUrl}/student` }),
  )
  /** A guest of that name, or a student who is signed in. */
  .extend('attend', ({ school, openPhone }) => async (who: string, code = 'MATH5') => {
    // 'student1' is taken as a login and joins under the account's name; 'Anna' is a guest and
    // types the name. A guest's name must therefore not begin with "student".
    const isStudent = who.startsWith('student')
    const phone = await openPhone(isStudent ? (who as Visit['as']) : undefined)
    await joinClass(phone, school.remoteUrl, code, isStudent ? undefined : who)
    return phone
  })

const panelOf = (board: Page) => board.getByRole('complementary', { name: 'Class session' })
const classButton = (board: Page) => panelOf(board).getByRole('button', { name: 'Connected class' })
/**
 * The wait is LEAVE_TIME longer than 30 seconds because the count is also awaited on its way down,
 * as from 3 to 2 after the restart of the server.
 */
const countOn = (board: Page, count: number) =>
  classButton(board)
    .locator(`[data-count="${count}"]`)
    .waitFor({ timeout: LEAVE_TIME + 30_000 })
/** Whether a pen has left something on the card that is shown. */
const inked = (page: Page) =>
  page
    .locator('.ov-card-stage canvas')
    .first()
    .evaluate((canvas: HTMLCanvasElement) => {
      // An untouched canvas is zero in every channel, so one value above 0 means a stroke. It
      // looks at the first canvas on the stage alone, and getImageData throws if that canvas has
      // no width or height yet.
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
      return data.some((value) => value > 0)
    })

/**
 * Waits until the words are visible. The locator is strict, so words that stand in more than one
 * element of the stage make it fail.
 */
const cardOn = (page: Page, words: string) => page.locator('.ov-card-stage').getByText(words).waitFor()

/**
 * Turns the board to the card first, since it is the shown card that is sent. Card numbers count
 * from 1. Without `to`, the chooser's preset choice is confirmed as it stands. With `to`, the kind
 * is picked first and Send must stay disabled until a name is picked as well, so that a card
 * cannot go out to nobody.
 */
async function send(board: Page, cardNumber: number, to?: [kind: string, name: string]): Promise<void> {
  await board.getByRole('button', { name: `Card ${cardNumber}`, exact: true }).click()
  await panelOf(board).getByRole('button', { name: 'Send' }).click()
  const chooser = board.getByRole('region', { name: 'Send the card' })
  if (to) {
    await chooser.getByRole('button', { name: to[0] }).click()
    expect(await chooser.getByRole('button', { name: 'Send' }).isDisabled()).toBe(true)
    await chooser.getByText(to[1]).click()
    await takePicture(board, `live class/sending to ${to[0]}`)
  }
  // Looked up within the chooser, because the panel has a button of the same name that opens it.
  await chooser.getByRole('button', { name: 'Send' }).click()
}

story(
  'a card with its pictures reaches one group, and nothing else opens to a guest',
  async ({ lesson, present, attend }) => {
    const board = await present(lesson.route)
    const [amara, elias, dana] = await Promise.all([
      attend('student1'),
      attend('Elias Sorensen'),
      attend('Dana Haddad'),
    ])
    // A group or a person can be chosen only once they are there, so the three are awaited before
    // anything is sent.
    await countOn(board, 3)
    await board.getByRole('button', { name: 'Notes' }).click()
    await board.getByText('Notes on Triangles').waitFor()
    expect(await findBarriers(board)).toEqual([])

    const opener = panelOf(board).getByRole('button', { name: 'Send' })
    // The second press of a double click must not close the chooser again; the next line needs it
    // open. Escape then has to give the focus back to the button that opened it.
    await opener.dblclick()
    await board.getByRole('button', { name: 'All Students' }).press('Escape')
    await expect.poll(() => opener.evaluate((button) => button === document.activeElement)).toBe(true)
    await send(board, 1, ['Groups', 'Blue table'])
    for (const phone of [amara, elias])
      await expect.poll(() => pictureWidths(phone), { timeout: 20_000 }).toEqual([400])
    expect(await findBarriers(elias)).toEqual([])
    await takePicture(elias, 'live class/a card')
    // The fetch runs inside the phone's page, so it carries that phone's cookies and shows what
    // this very guest may open.
    const opens = (phone: Page, id: string) => phone.evaluate(async (path) => (await fetch(path)).ok, addressOf(id))
    // The background came with the card and opens, while the other file of the same teacher does
    // not.
    expect([await opens(elias, lesson.background), await opens(elias, lesson.otherFile)]).toEqual([true, false])
    // Being in the class is not enough: the guest outside the group is refused the same
    // background.
    expect(await opens(dana, lesson.background)).toBe(false)
    expect(await dana.getByText('You’re in').isVisible()).toBe(true)

    await send(board, 2, ['Individuals', 'Dana Haddad'])
    await cardOn(dana, 'Squares')
    // Checked after the other guest has got card 2, so a card that went astray would have had time
    // to arrive here.
    await cardOn(elias, 'Triangles')
  },
)

story(
  'whatever is on a card or polled about, a guest gets it, stays in the class and is refused nothing',
  async ({ school, present, attend, visit, tolerate }) => {
    tolerate(/sandbox|CORS|ERR_/)
    const desk = await visit({ as: 'teacher' })
    const game = await storeActivity(desk, 'FLASH_CARD', [['cat', 'le chat']])
    // The two frames stand side by side: left is 20 and 370, and at a width of 300 they leave a
    // gap of 50.
    const online = ['https://www.youtube.com/watch?v=aaaaaaaaaaa', 'https://example.org/page'].map((url, index) => ({
      ...{ type: 'webpage', blob: { url }, styles: { left: 20 + index * 350, top: 120, width: 300, height: 200 } },
    }))
    const words = { type: 'text', styles: { width: 400, height: 90 }, blob: { content: 'All of it' } }
    // The component with the id 'broken' is kept off the card.
    const everything = (await everyComponent(school, game)).filter(({ id }) => id !== 'broken')
    const cards = [
      { type: 'TEACHER' as const, components: [words, ...everything] },
      { type: 'TEACHER' as const, components: [{ ...words, blob: { content: 'Online' } }, ...online] },
    ]
    const { objectId } = storeLesson(actorFor(school.db, 'teacher'), { name: 'Everything', cards })
    const { id: classId } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
    const board = await present(`presenter/${objectId}/section/${classId}`)
    const dana = await attend('Dana Haddad')
    const refused: string[] = []
    // Listening begins after the guest has joined, so answers given during the join do not count.
    // From here on, a 401 or 403 on a card or poll is noted with its address, and the list must be
    // empty at the end.
    dana.on('response', (answer) => {
      if ([401, 403].includes(answer.status())) refused.push(`${answer.status()} ${answer.url()}`)
    })
    await send(board, 1)
    await cardOn(dana, 'All of it')
    await dana.locator('[data-component-id=game]').getByText('Flash cards').first().waitFor()
    await send(board, 2)
    await cardOn(dana, 'Online')
    // The guest gets the web page as a link named after its host.
    await dana.getByRole('link', { name: 'example.org' }).waitFor()
    await takePicture(dana, 'live class/web pages for a guest')

    await board.getByRole('button', { name: 'Poll' }).click()
    await board.getByRole('button', { name: 'Yes / No' }).waitFor()
    // Back has to close the choice of polls and leave the board where it is: the Poll button is
    // used again right after it.
    await board.goBack()
    await board.getByRole('button', { name: 'Yes / No' }).waitFor({ state: 'hidden' })
    await board.getByRole('button', { name: 'Poll' }).click()
    await board.getByRole('button', { name: 'Yes / No' }).click()
    await chooseOption(dana, 'Yes')
    expect(refused).toEqual([])
  },
)

story('Back, a reload and a lost network cost a guest nothing', async ({ lesson, present, attend, tolerate }) => {
  tolerate(/ERR_INTERNET_DISCONNECTED|WebSocket/)
  const board = await present(lesson.route)
  const dana = await attend('Dana Haddad')
  await send(board, 2)
  await cardOn(dana, 'Squares')
  await dana.getByRole('button', { name: 'Pen', exact: true }).click()
  const { x, y } = await pointOf(dana.locator('.ov-card-stage .ov-card-sheet'))
  // The stroke runs 200 pixels across the sheet around the point found, from x - 100 to x + 100,
  // so it surely leaves ink.
  await fingerDrag(dana, { x: x - 100, y: y + 40 }, { x: x + 100, y: y + 20 })
  await expect.poll(() => inked(dana)).toBe(true)
  // Both pages reload together, so neither can hand the card to the other. The count must then be
  // 1: the returning guest is the same participant, not a second one.
  await Promise.all([dana.reload(), board.reload()])
  await Promise.all([cardOn(dana, 'Squares'), cardOn(board, 'Squares'), countOn(board, 1)])
  await expect.poll(() => inked(dana)).toBe(true)
  // Back asks before it leaves the class, and Stay must leave the guest on the same card.
  await dana.goBack()
  await dana.getByRole('button', { name: 'Stay' }).click()
  await cardOn(dana, 'Squares')

  await dana.context().setOffline(true)
  await dana.getByText('Reconnecting…').waitFor()
  await takePicture(dana, 'live class/reconnecting')
  // Sent while the phone is offline. It has missed the message, so after the reconnection it must
  // fetch card 3 by itself.
  await send(board, 3)
  await dana.context().setOffline(false)
  await cardOn(dana, 'Circles')
  await classButton(board).click()
  await board.getByRole('dialog').getByRole('button', { name: 'Dana Haddad', exact: true }).waitFor()
  // After a reload and a lost connection there is still one entry for the guest in the list.
  expect(await board.locator('.ov-ocm-student-list > li').count()).toBe(1)
})

story(
  'a guest whose phone has lost the network goes on at another one, once the teacher has removed the name',
  async ({ school, lesson, present, attend, openPhone, tolerate }) => {
    // The first phone asks for its channels once more.
    tolerate(/ERR_INTERNET_DISCONNECTED|ERR_FAILED|WebSocket|refused: event bus/)
    const board = await present(lesson.route)
    const lost = await attend('Dana Haddad')
    await lost.context().setOffline(true)
    await lost.getByText('Reconnecting…').waitFor()

    const other = await openPhone()
    // Used twice with different results: first the name is still held by the phone that is
    // offline, and after the removal the same click leads into the class.
    const choose = () => other.getByRole('button', { name: 'Dana Haddad' }).click()
    await other.goto(`${school.remoteUrl}/join/MATH5`)
    await choose()
    await other.getByText('ask your teacher to remove you from the connected students').waitFor()
    await takePicture(other, 'live class/a name at another device')
    await classButton(board).click()
    const entry = board.getByRole('dialog').locator('.ov-ocm-student-list > li').filter({ hasText: 'Dana' })
    await entry.getByRole('button', { name: 'Dana Haddad', exact: true }).click()
    await entry.getByRole('button', { name: 'Remove' }).click()
    // The entry must be gone before the name is chosen again, or the second attempt would meet the
    // same refusal.
    await entry.waitFor({ state: 'detached' })
    await choose()
    await other.getByText('You’re in').waitFor()

    // The first phone must not win its name back when its network returns; it learns of the
    // removal instead.
    await lost.context().setOffline(false)
    await lost.getByText('You were removed from the class').waitFor()
  },
)

story('the class goes on after the server has started again', async ({ school, lesson, present, attend, tolerate }) => {
  tolerate(/ERR_(CONNECTION|SOCKET)|ERR_EMPTY_RESPONSE|WebSocket/)
  const board = await present(lesson.route)
  // The first of the three phones is the one that leaves; the other two stay to the end.
  const [leaving, ...staying] = await Promise.all(['student1', 'student2', 'Dana Haddad'].map((who) => attend(who)))
  await countOn(board, 3)
  await school.stop()
  // The board must have noticed the stop before the phone is closed. That phone goes while the
  // server is down, so nothing can tell the server that it left.
  await board.getByText('Reconnecting…').waitFor()
  await leaving!.close()
  await school.start()
  // From 3 to 2: the phones that are still open come back by themselves, and the closed one must
  // not be counted.
  await countOn(board, 2)
  await send(board, 2)
  for (const phone of staying) await cardOn(phone, 'Squares')
})

story(
  'a wrong code, a name in use and a removal are each told',
  async ({ school, lesson, present, attend, openPhone }) => {
    const board = await present(`presenter/${lesson.id}`)
    // Without a section in the route the session has a code of its own, which has to be read from
    // the board.
    const code = await board.locator('.session-code').innerText()
    // The name is written as markup and must be shown letter by letter.
    const al = await attend('<b>Al</b>', code)
    await al.getByText('You’re in, <b>Al</b>').waitFor()

    const other = await openPhone()
    await enterCode(other, school.remoteUrl, 'WRONG')
    await other.getByText('No class is running with this code').waitFor()
    expect(await findBarriers(other)).toEqual([])
    await takePicture(other, 'live class/a wrong code')
    await other.goto(`${school.remoteUrl}/join/${code}`)
    // The same name in capitals is refused too: names are compared without regard to case.
    await giveName(other, '<B>AL</B>')
    await other.getByText('already using this name').waitFor()
    await giveName(other, 'Bo')
    // The first guest and "Bo" make 2; the wrong code and the refused name have added nobody.
    await countOn(board, 2)

    await classButton(board).click()
    const list = board.getByRole('dialog').locator('.ov-ocm-student-list > li').filter({ hasText: '<b>Al</b>' })
    await list.getByRole('button', { name: '<b>Al</b>', exact: true }).click()
    await takePicture(board, 'live class/connected students')
    await list.getByRole('button', { name: 'Remove' }).click()
    await al.getByText('You were removed from the class').waitFor()
    await takePicture(al, 'live class/removed')
    // A reload after the removal must ask for a name again and not slip back in under the old one.
    await al.reload()
    await al.getByRole('textbox', { name: 'Your name' }).waitFor()

    // The next child at this tablet is asked for a name.
    await leaveClass(other)
    await other.getByRole('textbox', { name: 'Class code' }).waitFor()
    await other.goto(`${school.remoteUrl}/orvanta/#!/learner-class/${code}`)
    await other.getByRole('textbox', { name: 'Your name' }).waitFor()

    const shared = await attend('student2', code)
    await shared.goto(`${school.remoteUrl}/join/${code}`)
    // A signed-in student is offered the account's name; at a shared tablet, this button leads to
    // the name field instead.
    await shared.getByRole('button', { name: 'Not you?' }).click()
    await shared.getByRole('textbox', { name: 'Your name' }).waitFor()
  },
)

story('the teacher’s phone turns the card on the board and sends it', async ({ lesson, present, attend, visit }) => {
  const board = await present(lesson.route)
  const dana = await attend('Dana Haddad')
  // The board is turned before the phone opens, so the phone has to begin at card 2 and not at the
  // first.
  await board.keyboard.press('PageDown')
  await cardOn(board, 'Squares')
  const phone = await visit({ as: 'teacher', screen: 'phone', touch: true, remote: true, route: '' })
  await phone.getByRole('link', { name: 'Remote' }).click()
  await cardOn(phone, 'Squares')
  await phone.getByText('Students: 1').waitFor()
  expect(await findBarriers(phone)).toEqual([])
  await takePicture(phone, 'live class/remote')
  await phone.getByRole('button', { name: 'Next' }).click()
  await cardOn(board, 'Circles')
  await phone.getByRole('button', { name: 'Send' }).click()
  await cardOn(dana, 'Circles')

  // Paused from the phone and resumed from the board: the state belongs to the session, not to the
  // device that set it.
  await phone.getByRole('button', { name: 'Pause' }).click()
  await dana.getByText('Paused.').waitFor()
  await board.getByRole('button', { name: 'Resume the paused class' }).click()
  await dana.getByText('Paused.').waitFor({ state: 'hidden' })

  // A picture taken on the phone becomes a new card after the three of the lesson, and the board
  // turns to it, hence Card 4. The screenshot is as wide as the board's window, and the guest must
  // get it at that width of 1280.
  await phone
    .locator('input[type=file]')
    .setInputFiles({ name: 'work.png', mimeType: 'image/png', buffer: await board.screenshot() })
  await board.locator('[aria-current][aria-label="Card 4"]').waitFor()
  await phone.getByRole('button', { name: 'Send' }).click()
  await expect.poll(() => pictureWidths(dana), { timeout: 20_000 }).toEqual([1280])
})

story(
  'a poll that is begun on the phone is asked on the board’s lesson, and the phone shows its answers, steers on and leaves the next class its start',
  async ({ school, lesson, present, attend, visit }) => {
    const board = await present(lesson.route)
    const dana = await attend('Dana Haddad')
    await board.keyboard.press('PageDown')
    await cardOn(board, 'Squares')
    const phone = await visit({ as: 'teacher', screen: 'phone', touch: true, remote: true, route: '' })
    await phone.getByRole('button', { name: 'Connected class' }).click()
    await phone.getByRole('dialog').getByRole('button', { name: 'Yes / No' }).click()
    await chooseOption(dana, 'Yes')
    // One vote for Yes and none for the other two bars.
    await expect.poll(() => readBars(board)).toEqual([1, 0, 0])
    await phone.getByText('1 of 1').waitFor()
    await takePicture(phone, 'live class/a poll on the phone')
    await phone.getByRole('button', { name: 'Stop' }).click()
    // The poll was added after the card that was shown, so going back one card leads to Squares
    // again.
    await phone.getByRole('button', { name: 'Previous' }).click()
    await cardOn(board, 'Squares')

    await board.getByRole('button', { name: 'Menu' }).click()
    await board.getByText('Exit', { exact: true }).click()
    // Leaving the lesson does not end the session: its row is still there for the token to be
    // read, and the request below stops it.
    await board.locator('.session-code').waitFor({ state: 'hidden' })
    const sessionToken = school.db.value('SELECT token FROM class_session')
    await board.request.post(`${school.url}/fundara/session/stop`, { data: { sessionToken } })
    await phone.getByText('The class session has ended.').waitFor()
    // `present` clears the sessions and begins anew, while the phone still stands on the message
    // that its class has ended.
    const next = await present(lesson.route)
    await cardOn(next, 'Triangles')
    await panelOf(next).getByRole('button', { name: 'Poll' }).click()
    await panelOf(next).getByRole('button', { name: 'Yes / No' }).click()
    // It is in no session that could tell it of the answers.
    await phone.locator('.polling-thumbnail-card').waitFor()
    await takePicture(phone, 'live class/a poll of the next class')
    await phone.getByRole('button', { name: 'Exit' }).click()
    await phone.getByRole('link', { name: 'Remote' }).waitFor()
  },
)

story(
  'the teacher’s phone goes along when the board goes on to another lesson, also with another class',
  async ({ school, lesson, present, visit }) => {
    const teacher = actorFor(school.db, 'teacher')
    const words = { type: 'text', styles: { width: 400, height: 90 }, blob: { content: 'Rivers' } }
    // The first card is empty and the second has the words, so seeing "Rivers" on the board shows
    // that the phone's Next steers the new lesson.
    const cards = [{ type: 'TEACHER' as const }, { type: 'TEACHER' as const, components: [words] }]
    storeLesson(teacher, { name: 'Water', cards })
    const board = await present(lesson.route)
    const phone = await visit({ as: 'teacher', screen: 'phone', touch: true, remote: true, route: '' })
    await phone.getByRole('link', { name: 'Remote' }).click()
    await cardOn(phone, 'Triangles')
    // Leaves the lesson and starts another one from the drive. The class is asked for each time,
    // so the same helper can stay with the running class or change to another.
    const play = async (name: string, className: string) => {
      await board.getByRole('button', { name: 'Menu' }).click()
      await board.getByText('Exit', { exact: true }).click()
      await board.getByRole('banner').getByRole('link', { name: 'Drive', exact: true }).click()
      await driveOf(board).select(name)
      await driveOf(board).details.getByRole('button', { name: 'Play' }).click()
      await board.getByRole('alertdialog').getByRole('button', { name: className }).click()
      await board.locator('.session-code').waitFor()
    }
    // With the same class the session goes on, and the phone moves to the new lesson without a
    // press.
    await play('Water', 'Maths 5B')
    await phone.getByRole('heading', { name: 'Water' }).waitFor()
    await phone.getByRole('button', { name: 'Next' }).click()
    await cardOn(board, 'Rivers')

    // Another class means another session. The phone is told that the old one has ended, and it
    // follows after Try again.
    await play('Shapes', 'Science 5')
    await phone.getByText('The class session has ended.').waitFor()
    await phone.getByRole('button', { name: 'Try again' }).click()
    await cardOn(phone, 'Triangles')
    await phone.getByRole('button', { name: 'Exit' }).click()
    await phone.getByRole('link', { name: 'Remote' }).waitFor()
    const session = findRunningOfTeacher(school.db, teacher.user.id, Date.now())[0]!
    const sql = 'SELECT lesson_id FROM delivered_lesson WHERE tracker_id = ?'
    // The new session must list just the lesson presented in it, without the one from the class
    // before.
    expect([session.className, school.db.values(sql, session.trackerId)]).toEqual(['Science 5', [lesson.id]])

    // Also from something of its own, without a question: what was added there is filed by itself.
    await phone.evaluate(() => location.assign('#!/presenter/instantwhiteboard'))
    // The session of Science 5 is still running, so the whiteboard opened on the phone shows that
    // class's code.
    await phone.locator('.session-code').getByText('SCNC5').waitFor()
    const photo = { name: 'work.png', mimeType: 'image/png', buffer: await board.screenshot() }
    await phone.locator('input[type=file]').setInputFiles(photo)
    // The photo made a second card on a whiteboard that began with one.
    await phone.getByText('2 / 2').waitFor()
    await play('Water', 'Science 5')
    await phone.getByRole('heading', { name: 'Water' }).waitFor()
  },
)

story(
  'the teacher’s phone comes back to the board’s lesson from what was presented elsewhere, and the next class is left alone',
  async ({ school, lesson, present, visit, tolerate }) => {
    // The board asks for the channels of the class that has ended.
    tolerate(/ERR_INTERNET_DISCONNECTED|ERR_FAILED|WebSocket|refused: event bus/)
    const board = await present(lesson.route)
    const phone = await visit({ as: 'teacher', screen: 'phone', touch: true, remote: true, route: '' })
    await phone.getByRole('link', { name: 'Remote' }).click()
    await cardOn(phone, 'Triangles')
    const laptop = await visit({ as: 'teacher', route: '' })
    const teacher = actorFor(school.db, 'teacher').user.id
    // Gives the presented lesson of each running session. [null] therefore says two things at
    // once: one session is running, and nothing is presented in it.
    const presented = () => findRunningOfTeacher(school.db, teacher, Date.now()).map(presentedIdOf)
    const showWhiteboard = async () => {
      await laptop.evaluate(() => location.assign('#!/presenter/instantwhiteboard'))
      // The phone must have gone over to the whiteboard before the laptop leaves it, or its way
      // back would not be tried.
      await phone.getByText('1 / 1').waitFor()
      await laptop.getByRole('button', { name: 'Menu' }).click()
      await laptop.getByText('Exit', { exact: true }).click()
      await laptop.locator('.ov-lesson-presenter').waitFor({ state: 'hidden' })
      // Leaving the whiteboard clears what is presented and does not put the board's lesson back.
      // The board's next turn of a card does that.
      expect(presented()).toEqual([null])
    }
    await showWhiteboard()
    await board.keyboard.press('PageDown')
    await cardOn(phone, 'Squares')
    await phone.getByRole('button', { name: 'Next' }).click()
    await cardOn(board, 'Circles')

    await showWhiteboard()
    await board.context().setOffline(true)
    await board.getByText('Reconnecting…').waitFor()
    // Turned while offline: the board goes from Circles to Squares by itself, with nobody hearing
    // of it.
    await board.keyboard.press('PageUp')
    await cardOn(board, 'Squares')
    // The same teacher begins another class while the board cannot know of it.
    await laptop.request.post(`${school.url}/fundara/session/start`, { data: { sessionCode: 'SCNC5' } })
    // For a while its requests arrive, and it still hears nothing.
    let isDeaf = true
    // Both routes read the flag for each new connection or request, so setting it to false later
    // is enough to let the board hear again. They are in place before the network returns, so no
    // connection gets through early.
    await board.routeWebSocket(/./, (line) => void (isDeaf ? line.close() : line.connectToServer()))
    await board.route(/\/eventbus\//, (request) => (isDeaf ? request.abort() : request.fallback()))
    await board.context().setOffline(false)
    // The board still believes in its old class and reports this turn for it.
    await board.keyboard.press('PageDown')
    await cardOn(board, 'Circles')
    isDeaf = false
    await board.getByText('The class session has ended.').waitFor()
    // The report for the ended class must not have put the board's lesson into the new one, whose
    // session still presents nothing.
    expect(presented()).toEqual([null])
  },
)

story('a whiteboard outlasts a reload, and is kept when the teacher says so', async ({ school, present }) => {
  const board = await present('presenter/instantwhiteboard')
  await board.getByRole('button', { name: 'Add Card' }).click()
  // The address now ends in the id of the lesson made for the whiteboard.
  const lessonId = board.url().split('/').at(-1)!
  // The reload has to wait until the added card is stored, which shows as revision 1; earlier, it
  // would test a card that was not yet saved.
  await expect.poll(() => school.db.one('SELECT revision FROM lesson WHERE id = ?', lessonId)).toEqual({ revision: 1 })
  await board.reload()
  await board.locator('[aria-current][aria-label="Card 2"]').waitFor()

  const exit = async () => {
    await board.getByRole('button', { name: 'Menu' }).click()
    await board.getByText('Exit', { exact: true }).click()
  }
  // Escape answers the question with neither choice: the board stays open, so the teacher can ask
  // to leave a second time.
  await exit()
  await board.getByText('Save this lesson?').waitFor()
  await board.keyboard.press('Escape')
  await exit()
  await takePicture(board, 'live class/leaving')
  await board.getByRole('button', { name: 'Save as' }).click()
  await board.getByLabel('Name of the lesson').fill('Monday')
  await board.getByRole('button', { name: 'Save', exact: true }).click()
  await board.getByText('The lesson is in your drive now.').waitFor()
  const entry = school.db.one('SELECT name, place FROM drive_entry WHERE object_id = ?', lessonId)
  // The whiteboard keeps its id when it is saved: the entry in the drive points to the same lesson
  // under its new name.
  expect(entry).toEqual({ name: 'Monday', place: 'user_drive' })
})

story(
  'neither Back nor joining again loses a whiteboard unasked, and a double press leaves no dot on it',
  async ({ school, visit }) => {
    school.db.run('DELETE FROM class_session')
    const board = await visit({ as: 'teacher', route: '' })
    // Going there from the start page within the same document leaves an entry in the history,
    // which Back needs further down.
    await board.evaluate(() => location.assign('#!/presenter/instantwhiteboard'))
    await board.locator('.session-code').waitFor()
    await board.getByRole('button', { name: 'Add Card' }).click()
    await board.getByRole('button', { name: 'Pen', exact: true }).click()
    await board.goBack()
    const question = board.getByText('Save this lesson?')
    await question.waitFor()
    // The first press closes the question, and the second lands on the board with the pen in hand.
    // It must not draw.
    await board.getByRole('button', { name: 'Cancel' }).dblclick()
    await board.locator('[aria-current][aria-label="Card 2"]').waitFor()
    // Closed without Exit, so the session and its whiteboard remain for the next page to join.
    await board.close()

    const again = await visit({ as: 'teacher', route: '' })
    await again.evaluate(() => location.assign('#!/presenter/join'))
    await again.locator('.session-code').waitFor()
    // temp_lesson_id comes first where it is set; lesson_id is the fallback.
    const { id } = school.db.one<{ id: string }>('SELECT ifnull(temp_lesson_id, lesson_id) AS id FROM class_session')!
    // The lists of components must be empty, since a dot from the second press would stand in one
    // of them.
    expect(readLesson(school.db, id)?.cards.map(({ components = [] }) => components)).toEqual([[], [], []])
    await again.getByRole('button', { name: 'Menu' }).click()
    await again.getByText('Exit', { exact: true }).click()
    await again.getByText('Save this lesson?').waitFor()
    await again.getByRole('button', { name: 'Save', exact: true }).click()
    await again.getByText('The lesson is in your drive now.').waitFor()
    await again.locator('.ov-lesson-presenter').waitFor({ state: 'hidden' })
  },
)

story('what was saved at the board is left on a tablet without a question', async ({ present, visit }) => {
  const board = await present('presenter/instantwhiteboard')
  await board.getByRole('button', { name: 'Add Card' }).click()
  const tablet = await visit({ as: 'teacher', screen: 'tablet', route: 'presenter/join' })
  await tablet.locator('[aria-current][aria-label="Card 2"]').waitFor()
  // The board goes first and answers the question by saving. The tablet shows the same whiteboard
  // and must then leave without being asked, so the order of the two matters.
  for (const page of [board, tablet]) {
    await page.getByRole('button', { name: 'Menu' }).click()
    await page.getByText('Exit', { exact: true }).click()
    if (page === board) await page.getByRole('button', { name: 'Save', exact: true }).click()
    await page.locator('.ov-lesson-presenter').waitFor({ state: 'hidden' })
  }
})

story(
  'students stay in their class until the teacher agrees to change it',
  async ({ school, lesson, present, attend, visit }) => {
    await present(lesson.route)
    const dana = await attend('Dana Haddad')
    // Finds a class of the same teacher with a code other than MATH5, which the story needs as the
    // class to change to.
    const { id } = school.db.one<{ id: string }>(
      "SELECT class.id FROM class JOIN class_teacher ON class_id = class.id JOIN account ON account.id = account_id WHERE code <> 'MATH5' AND login = 'teacher'",
    )!
    const leftOver = await visit({ as: 'teacher', route: `presenter/${lesson.id}/section/${id}` })
    // Opening the other class's address does not take the students out of theirs: this board
    // counts the one guest who came to MATH5.
    await countOn(leftOver, 1)
    const page = await visit({ as: 'teacher', route: `class/tree-s=${id}` })
    await page.getByRole('button', { name: 'Open session' }).click()
    await page.getByText('Your connected students will be disconnected.').waitFor()
    await takePicture(page, 'live class/changing the class')
    // Cancel must leave the class running, and the guest is looked at before the teacher asks
    // again.
    await page.getByRole('button', { name: 'Cancel' }).click()
    await dana.getByText('You’re in').waitFor()
    await page.getByRole('button', { name: 'Open session' }).click()
    await page.getByRole('button', { name: 'Continue' }).click()
    // Only after Continue does the guest learn that the class has ended.
    await dana.getByText('The class has ended').waitFor()

    // Nobody has come to that class: the next one is begun without a question.
    await page.getByText('No students yet').waitFor()
    await page.keyboard.press('Escape')
    await page.getByRole('banner').getByRole('link', { name: 'Drive', exact: true }).click()
    await driveOf(page).select('Shapes')
    await driveOf(page).details.getByRole('button', { name: 'Play' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: 'Maths 5B' }).click()
    await page.locator('.session-code').getByText('MATH5').waitFor()
  },
)

story(
  'a colleague’s lesson is presented as a copy from the card that is being edited, and a further device joins it',
  async ({ school, visit }) => {
    const colleague = actorFor(school.db, 'teacher2')
    const folder = addSharedFolder(colleague, 'Team')
    // The folder is the colleague's; as a member of it, the teacher can open the lesson there.
    setMembers(school.db, folder, [actorFor(school.db, 'teacher').user.id])
    const words = { type: 'text', styles: { width: 400, height: 90 }, blob: { content: 'Borrowed' } }
    const cards = [{ type: 'TEACHER' as const }, { type: 'TEACHER' as const, components: [words] }]
    const original = storeLesson(colleague, { name: 'Theirs', cards }, { folderId: folder.id })
    school.db.run('DELETE FROM class_session')
    const board = await visit({ as: 'teacher', route: `planner/${original.objectId}` })
    // The second card is chosen in the builder, and the first one is empty. The tablet shows
    // "Borrowed" only if presenting began at the chosen card.
    await thumbnail(board, 2).click()
    await board.getByRole('button', { name: 'Present', exact: true }).click()
    await board.locator('.session-code').waitFor()
    const tablet = await visit({ as: 'teacher', screen: 'tablet', route: 'presenter/join' })
    await cardOn(tablet, 'Borrowed')
    await tablet.locator('.session-code').waitFor()
    await takePicture(tablet, 'live class/presenter on a tablet')
    await board.getByRole('button', { name: 'Add Card' }).click()
    // A card added at the board reaches the tablet through the joined session, and the tablet
    // turns to it as well.
    await tablet.locator('[aria-current][aria-label="Card 3"]').waitFor()
    expect(readLesson(school.db, original.objectId)?.cards).toHaveLength(3)

    await board.getByRole('button', { name: 'Menu' }).click()
    await board.getByText('Open', { exact: true }).click()
    await board.getByRole('dialog').getByText('Fractions').first().click()
    await board.getByRole('dialog').getByRole('button', { name: 'Open', exact: true }).click()
    // What was added is given up, and the board goes on to the other lesson. The tablet has to
    // follow without a step of its own.
    await board.getByRole('button', { name: 'Don’t save' }).click()
    await Promise.all([board, tablet].map((page) => cardOn(page, 'Equal parts of a whole')))
  },
)

story(
  'a team’s lesson is on the board as it was just edited, and what was written there is kept, but no poll alone',
  async ({ school, lesson, present }) => {
    const author = actorFor(school.db, 'teacher')
    const folder = addSharedFolder(author, 'Biology')
    const words = { type: 'text', styles: { width: 400, height: 90 }, blob: { content: 'Leaves' } }
    const cards = [{ type: 'TEACHER' as const, components: [words] }]
    const { objectId } = storeLesson(author, { name: 'Photosynthesis', cards }, { folderId: folder.id })
    // Swaps the lesson in the route and keeps the section, so it is presented to the same class.
    const board = await present(lesson.route.replace(lesson.id, objectId))
    const exit = async () => {
      await board.getByRole('button', { name: 'Menu' }).click()
      await board.getByText('Exit', { exact: true }).click()
    }
    await board.getByRole('button', { name: 'Poll' }).click()
    await board.getByRole('button', { name: 'Yes / No' }).click()
    await board.getByText('Awaiting Responses..').waitFor()
    await exit()
    // A running poll has to be stopped before leaving. The presenter then closes without the
    // question about saving, because a poll by itself is no reason to keep anything.
    await board.getByRole('button', { name: 'Stop it' }).click()
    await board.locator('.ov-lesson-presenter').waitFor({ state: 'hidden' })

    await openBuilder(board, objectId)
    await board.getByRole('button', { name: 'Add Card' }).click()
    await menuItem(board, 'Insert card').click()
    await thumbnail(board, 2).waitFor()
    await board.getByRole('button', { name: 'Present', exact: true }).click()
    // The builder has a second card and a pen, too.
    await board.locator('.ov-lesson-presenter').waitFor()
    await board.locator('[aria-current][aria-label="Card 2"]').waitFor()
    await board.getByRole('button', { name: 'Pen', exact: true }).click()
    // The box gives the sheet's upper left corner, and the stroke is laid 40 and 60 pixels inside
    // it.
    const { x, y } = (await board.locator('.ov-card-stage .ov-card-sheet').first().boundingBox())!
    await mouseDrag(board, { x: x + 40, y: y + 60 }, { x: x + 200, y: y + 120 })
    await exit()
    // The pen stroke makes the difference: this time leaving does ask whether to save.
    await board.getByText('Save this lesson?').waitFor()
    await board.getByRole('button', { name: 'Save', exact: true }).click()
    await board.getByText('The lesson is in your drive now.').waitFor()
    const kinds = readLesson(school.db, objectId)?.cards.flatMap(({ components }) => components.map(({ type }) => type))
    // The writing must not become a component of the lesson that the team edits. That it is kept
    // all the same shows below, when the lesson is presented again and the ink is back.
    expect(kinds).not.toContain('scribble')
    await board.getByRole('button', { name: 'Present', exact: true }).click()
    await expect.poll(() => inked(board)).toBe(true)
  },
)

story(
  'the next class finds what was written on the lesson, the moved pieces in their places, and earlier polls at its end',
  async ({ school, lesson, present, attend }) => {
    const board = await present(lesson.route)
    const dana = await attend('Dana Haddad')
    await board.getByRole('button', { name: 'Pen', exact: true }).click()
    const { x, y } = (await board.locator('.ov-card-stage .ov-card-sheet').first().boundingBox())!
    await board.mouse.move(x + 40, y + 60)
    await board.mouse.down()
    await board.mouse.move(x + 200, y + 120, { steps: 5 })
    await board.mouse.up()
    await expect.poll(() => inked(board)).toBe(true)
    // With the pen still chosen, the drag below would draw a line instead of moving the picture.
    await board.getByRole('button', { name: 'Selector', exact: true }).click()
    const picture = board.locator('.ov-card-stage .ov-card-sheet img').first()
    const { x: before } = await pointOf(picture)
    await mouseDrag(board, await pointOf(picture), { x: before + 100, y: y + 300 })
    // Measures against the place before the drag at each call. The drag is 100 pixels long, and
    // more than half of that counts as moved, so small shifts of the layout do not matter.
    const isMoved = async () => (await pointOf(picture)).x - before > 50
    expect(await isMoved()).toBe(true)
    await board.reload()
    await cardOn(board, 'Triangles')
    // Within the same class a reload must bring back both the ink and the moved picture.
    await expect.poll(async () => [await inked(board), await isMoved()]).toEqual([true, true])
    await panelOf(board).getByRole('button', { name: 'Poll' }).click()
    await panelOf(board).getByRole('button', { name: 'Text', exact: true }).click()
    await typeAnswer(dana, 'A half is bigger')
    await panelOf(board).getByRole('button', { name: 'Stop' }).click()
    await panelOf(board).getByText('Show Names').click()
    // The name is on the board in this class, which gives the last check of the story its meaning.
    await board.getByText('Dana Haddad').waitFor()
    // In the same tab, without "Exit".
    const goTo = (route: string) => board.goto(new URL(`/orvanta/#!/${route}`, board.url()).href)
    await goTo('drive')
    await board.locator('.ov-lesson-presenter').waitFor({ state: 'hidden' })
    // The guest leaves here, so no student of the first class is left when the next one begins.
    await leaveClass(dana)

    const { id } = school.db.one<{ id: string }>(
      "SELECT class.id FROM class JOIN class_teacher ON class_id = class.id JOIN account ON account.id = account_id WHERE code <> 'MATH5' AND login = 'teacher'",
    )!
    // Ends the first class in the database, so that the next address begins a session for the
    // other class.
    school.db.run('DELETE FROM class_session')
    await goTo(`presenter/${lesson.id}/section/${id}`)
    await board.locator('.session-code').waitFor()
    await cardOn(board, 'Triangles')
    // The ink goes on to the next class, but the picture is back where the lesson has it.
    await expect.poll(async () => [await inked(board), await isMoved()]).toEqual([true, false])
    await board.keyboard.press('PageDown')
    await cardOn(board, 'Squares')
    const latest = board.getByRole('button', { name: /^Maths 5B, / }).first()
    await latest.click()
    await takePicture(board, 'live class/what an earlier class has left')
    expect(await findBarriers(board)).toEqual([])
    // Answers of the earlier class stand under its name and time; the group opened above holds the
    // poll of the kind Text.
    await board.getByRole('button', { name: /^Maths 5B, .*Text/ }).click()
    await board.locator('.ov-card-stage').getByText('A half is bigger').waitFor()
    // The next class may read the answer but not who gave it.
    expect(await board.getByText('Dana Haddad').count()).toBe(0)
  },
)

story(
  'the board stays on its card while its teacher removes others in the builder',
  async ({ school, present, visit }) => {
    // The four words tell the cards apart whatever their numbers become.
    const cards = ['Rain', 'Rivers', 'Clouds', 'Seas'].map((words) => ({
      type: 'TEACHER' as const,
      components: [{ type: 'text', styles: { left: 60, top: 40, width: 680, height: 90 }, blob: { content: words } }],
    }))
    const { objectId } = storeLesson(actorFor(school.db, 'teacher'), { cards })
    const board = await present(`presenter/${objectId}`)
    await board.getByRole('button', { name: 'Card 4', exact: true }).click()
    const builder = await visit({ as: 'teacher', route: `planner/${objectId}` })
    // Cards are renumbered after a removal, so it is the last number that vanishes, whichever card
    // was removed. `last` is therefore the count before the removal.
    const remove = async (number: number, last: number) => {
      await openCardMenu(builder, number)
      await menuItem(builder, 'Remove').click()
      await thumbnail(builder, last).waitFor({ state: 'detached' })
    }
    // Rain goes and comes back with Undo. Then card 2, Rivers, is removed, and then card 1, Rain,
    // out of the three left. Clouds and Seas remain.
    await remove(1, 4)
    await builder.getByRole('button', { name: 'Undo' }).click()
    await thumbnail(builder, 4).waitFor()
    await remove(2, 4)
    await remove(1, 3)
    await board.getByRole('button', { name: 'Card 3', exact: true }).waitFor({ state: 'detached' })
    // Seas was card 4 and is now card 2. The board must follow the card and not its number.
    await cardOn(board, 'Seas')
  },
)

story(
  'a class without a list ends in the class window after its lesson, and the next group has another code',
  async ({ lesson, present, attend }) => {
    const board = await present(`presenter/${lesson.id}`)
    // Reads the code afresh at each call and gives an empty string where the element has no text,
    // so it can be polled.
    const readCode = async () => (await board.locator('.session-code').first().textContent()) ?? ''
    const first = await readCode()
    const phone = await attend('Anna', first)
    await countOn(board, 1)
    // The part before the hash stays the same, so the addresses built from it change the route
    // within the same tab.
    const home = board.url().split('#')[0]
    const inFeed = (name: string) => board.getByRole('status').getByRole('button', { name })
    // The lesson is left without Exit, so the feed still offers the way back to the presentation.
    await board.goto(`${home}#!/class`)
    await classPageOf(board).node('My feed').click()
    await inFeed('Go to presentation').click()
    await countOn(board, 1)
    await board.getByRole('button', { name: 'Menu' }).click()
    await board.getByText('Exit', { exact: true }).click()
    await inFeed('End session').waitFor()
    // After Exit nothing is presented, but the session lives on: it can still be ended, and the
    // guest is still in it.
    await inFeed('Go to presentation').waitFor({ state: 'hidden' })
    await board.getByRole('button', { name: 'Connected class: Open Class 1 connected' }).click()
    const window = board.getByRole('dialog', { name: 'Connected class' })
    await window.getByRole('button', { name: 'Anna', exact: true }).waitFor()
    // Expects one student in the question, so a guest must have joined before each use. The window
    // closing marks the end.
    const end = async () => {
      await window.getByRole('button', { name: 'End session' }).click()
      const question = board.getByRole('alertdialog', { name: 'End the session?' })
      await question.getByText('1 student has joined.').waitFor()
      await question.getByRole('button', { name: 'End session' }).click()
      await window.waitFor({ state: 'detached' })
    }
    await end()
    await phone.getByText('The class has ended').waitFor()

    await board.goto(`${home}#!/presenter/${lesson.id}`)
    // The code may still be empty while the session begins, so a first letter or digit is awaited
    // before it is read.
    await expect.poll(readCode).toMatch(/\w/)
    const next = await readCode()
    expect(next).not.toBe(first)
    await attend('Anna', next)
    await countOn(board, 1)
    await classButton(board).click()
    await end()
    await panelOf(board).getByRole('button', { name: 'Try again' }).click()
    // The class was ended from within the presentation, and Try again begins another one, which
    // must not reuse the code that has just ended.
    await expect.poll(readCode).not.toBe(next)
    expect(await findBarriers(board)).toEqual([])
  },
)

story(
  'a student who sits at the feed sees the class begin and end, and its code leads into it',
  async ({ school, lesson, present, visit }) => {
    // The feed is opened with no session running, so the button to join can come only from the
    // class begun later.
    school.db.run('DELETE FROM class_session')
    const page = await visit({ as: 'student1', route: 'class' })
    const { node, button, open } = classPageOf(page)
    await node('My feed').waitFor()
    const join = page.getByRole('button', { name: 'Join session: Maths 5B' })
    const board = await present(lesson.route)
    // It appears on the page that is already open, without a reload.
    await join.waitFor()
    await open('Maths 5B')
    await expect.poll(() => button('Join session').isEnabled()).toBe(true)
    // The code is typed in small letters and must lead into MATH5 all the same.
    await page.getByRole('textbox', { name: 'Class code' }).fill('math5')
    await page.keyboard.press('Enter')
    await countOn(board, 1)
    await page.getByText('You’re in').waitFor()

    await leaveClass(page)
    await page.goto(`${school.url}/orvanta/#!/class`)
    await node('My feed').click()
    await join.click()
    await page.getByText('You’re in').waitFor()
    await leaveClass(page)
    // Whoever has left by mistake sees the way back.
    await join.waitFor()
    // The button must be there without scrolling: the feed has come back at its top.
    expect(await page.locator('.ov-module-layout__scroller').evaluate(({ scrollTop }) => scrollTop)).toBe(0)
    await classButton(board).click()
    await board.getByRole('dialog').getByRole('button', { name: 'End session' }).click()
    await board.getByRole('alertdialog').getByRole('button', { name: 'End session' }).click()
    // When the class ends, the offer leaves the open feed as well, and the button in the class's
    // own page is disabled again.
    await join.waitFor({ state: 'detached' })
    await node('Maths 5B').click()
    await expect.poll(() => button('Join session').isDisabled()).toBe(true)
  },
)

// Asking for `lesson` sets that fixture up even though its value is not used.
story('a lesson that is gone says so, and another is chosen', async ({ lesson: _, visit }) => {
  // The id is a well-formed string of 32 zeros that is meant to match no lesson.
  const board = await visit({ as: 'teacher', route: `presenter/${'0'.repeat(32)}` })
  await board.getByRole('button', { name: 'Choose a lesson' }).click()
  await board.getByRole('dialog').getByText('Fractions').first().click()
  await board.getByRole('dialog').getByRole('button', { name: 'Open', exact: true }).click()
  await cardOn(board, 'Equal parts of a whole')
  // The session begins once a lesson has been chosen, so the board recovers without opening the
  // address again.
  await board.locator('.session-code').waitFor()
  await takePicture(board, 'live class/presenter')
})
