/*
 * Invites parents by mail, either with a personal link for each student or with general words for
 * a class. Both ways first open the post, which refuses when there is no mail, claims the
 * addresses and prepares the words and a letter maker. They then send all letters together and
 * report by address what didn't work, so that one bad address doesn't fail the rest.
 */
import { Validators } from '#foundation/constants/Validators.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import texts from '#strings/en-US/class.json'
import { translateInto } from '#strings/loadLocaleBundles.ts'
import { CLASS_REFUSALS, type InvitationResult, type SectionRecord } from '../../../contract/classes.ts'
import { REST_ROOT } from '../../../contract/paths.ts'
import { newSecret } from '../../auth/secrets.ts'
import { findEmail } from '../../auth/users.ts'
import { languageOf } from '../../http/languageOf.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { findStudents, toDetails } from '../classes/records.ts'
import { type Asking, attendsClass, denied } from '../classes/rights.ts'
import { findSchool } from '../configuration/school.ts'
import { isParent, keepInvitation } from './records.ts'

type TeacherCall = Call & Asking

/** Mails each address a link by which it becomes a parent of its student. */
export async function inviteByStudent(
  call: TeacherCall,
  section: SectionRecord,
  invitations: readonly { studentId: string; emails: string[] }[],
): Promise<InvitationResult> {
  const { db, now } = call
  // Serves twice: to check that the students belong to the class, and to name them in the letters.
  const students = new Map(findStudents(db, section.id).map((student) => [student.id, student]))
  // One student from outside the class refuses the whole request, before any address is claimed or
  // mailed.
  if (!invitations.every(({ studentId }) => students.has(studentId))) throw denied()
  // Doubles are dropped for each student, not over the whole list: an address given for two
  // siblings gets two letters and so counts twice.
  const addresses = invitations.flatMap(({ emails }) => distinct(emails))
  const { home, words, teacher, letter, sendAll } = await openPost(call, section, addresses)
  const [linked, invalid]: [string[], string[]] = [[], []]
  const letters = []
  for (const { studentId, emails } of invitations) {
    for (const email of distinct(emails)) {
      if (!Validators.email(email)) invalid.push(email)
      else if (isParent(db, studentId, email)) linked.push(email)
      else {
        // Every letter has a key of its own, so a link stands for one address and one student.
        const key = newSecret()
        const link = `${home}${REST_ROOT}/parent/invitation?key=${key}`
        const content = stringFormat(words.child, teacher, students.get(studentId)?.displayName)
        // The key and the student travel with the letter, because the invitation is kept only once
        // its letter has left.
        letters.push({ ...letter(email, [content, `${words.confirm}\n${link}`, words.ignore]), key, studentId })
      }
    }
  }
  // An address that wasn't reached leaves no invitation behind and comes back in the result.
  const unreached = await sendAll(letters, ({ to: email, key, studentId }) => {
    // The student may have been removed while the mail left.
    if (attendsClass(db, studentId, section.id)) keepInvitation(db, now, key, { classId: section.id, studentId, email })
  })
  return toResult({
    [CLASS_REFUSALS.parentLinked]: linked,
    [CLASS_REFUSALS.parentAddress]: invalid,
    [CLASS_REFUSALS.parentUnreached]: unreached,
  })
}

/** Mails the words of the printed sheet. It links nobody: without an app, parents answer with their child's name. */
export async function inviteBySection(
  call: TeacherCall,
  section: SectionRecord,
  emails: string[],
): Promise<InvitationResult> {
  const { words, teacher, letter, sendAll } = await openPost(call, section, distinct(emails))
  const { parentAppUrl: app } = call.settings
  const steps = [words.stepOne, words.stepTwo, words.stepThree]
  // With an app, the letter has numbered steps and the class's invite code. Without one it asks
  // parents to write to the teacher, whose name stands in when there is no address.
  const paragraphs = app
    ? [
        stringFormat(words.class, teacher),
        [words.getStarted, ...steps.map((step, index) => `${index + 1}. ${step}`)].join('\n'),
        `${stringFormat(words.code, toDetails(call.db, call.user.id, section).inviteCode)}\n${stringFormat(words.app, app)}`,
        words.end,
      ]
    : [stringFormat(words.write, teacher, findEmail(call.db, call.user.id) ?? teacher)]
  const valid = distinct(emails).filter(Validators.email)
  // No callback is given here, as there is no key or student to keep.
  const unreached = await sendAll(valid.map((email) => letter(email, paragraphs)))
  return toResult({
    [CLASS_REFUSALS.parentAddress]: distinct(emails).filter((email) => !valid.includes(email)),
    [CLASS_REFUSALS.parentUnreached]: unreached,
  })
}

async function openPost(call: TeacherCall, section: SectionRecord, addresses: string[]) {
  const { settings, headers, user } = call
  const { mail } = settings
  // Comes before all else, so that a school without mail gets this refusal and not a half-done
  // job.
  if (!mail) throw refusal(409, 'error.mail.not.available')
  const language = languageOf(headers)
  const { header, greeting, content, getStarted, new: first, end } = texts.invitePDF
  // Lifts the wording for a class out of the nested texts, so that all words can be translated as
  // one flat set. Where the sets below share a key, the later one wins.
  const steps = { stepOne: first.stepOne, stepTwo: first.stepTwo.class, stepThree: first.stepThree.class }
  const words = await translateInto(language, {
    header,
    greeting,
    getStarted,
    end,
    ...content,
    ...steps,
    ...texts.parentMail,
  })
  // Claims before any letter is written. An address that has had too many mails refuses the whole
  // request, so the others in it get nothing either.
  mail.claim(call, addresses.filter(Validators.email))
  const teacher = formatUserFullname(user)
  const invitation = stringFormat(words.header, teacher, section.title)
  // A subject is a single line, so line breaks and runs of spaces in a name or title become one
  // space: "Maths  5B" turns into "Maths 5B".
  const subject = `${findSchool(call.db).name}: ${invitation}`.replace(/\s+/g, ' ')
  // Replies go to the teacher, not to the address that the server sends from.
  const letter = (to: string, paragraphs: string[]) => ({
    to,
    replyTo: findEmail(call.db, user.id),
    subject,
    text: [words.greeting, ...paragraphs].join('\n\n'),
  })
  return { home: mail.home(), words, teacher, letter, sendAll: mail.sendAll }
}

function distinct(emails: string[]): string[] {
  return [...new Map(emails.map((email) => [email.toLowerCase(), email])).values()]
}

/**
 * Groups without addresses are left out, so an empty list of errors means that every letter went
 * out.
 */
function toResult(refused: Record<string, string[]>): InvitationResult {
  const errors = Object.entries(refused).map(([key, emails]) => ({ errorMsgKeys: [key], data: { emails } }))
  return { errors: errors.filter(({ data }) => data.emails.length > 0) }
}
