/*
 * Lays out the sheet that tells parents how to get in touch. Without a parent app it is a short
 * letter with the teacher's address; with one it has steps for new and for registered parents,
 * worded for one student or for the class. Only the class form carries the invite code and the
 * region. Once mounted, it waits for its pictures and then calls onRendered, which tells whoever
 * draws it that it can be captured.
 */
import './sheet.css'
import { type ReactNode, useEffect, useRef } from 'react'
import { labelled } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'
import { nameOfRegion, type Region } from './DatacenterService.ts'
import { QrCode } from './QrCode.tsx'

interface SheetProps {
  classDetail: Pick<SectionRecord, 'title' | 'inviteCode' | 'staffDTOs'>
  /** With one, the sheet is that student's and has no code. */
  student?: { displayName?: string }
  region?: Region
  /** Called once, when all its pictures are there. */
  onRendered?: () => void
}

/** The printed invitation: to the parent app, or without one to write to the teacher. */
export function ParentInstructionsSheet({ classDetail, student, region, onRendered }: SheetProps) {
  const sheet = useRef<HTMLDivElement>(null)
  // Holds the callback of the first render. The effect below runs once, and a later callback is
  // not taken up.
  const report = useRef(onRendered)
  useEffect(() => {
    const pictures = [...(sheet.current?.querySelectorAll('img') ?? [])]
    // Waits until each picture is decoded, since a capture made earlier could lack it. allSettled
    // also goes on when a picture fails, so a broken one can't keep the report from coming. With
    // no pictures, as in the short letter, it follows almost at once.
    void Promise.allSettled(pictures.map((picture) => picture.decode())).then(() => report.current?.())
  }, [])

  const { header, greeting, content, getStarted, new: first, registered, location, end, whyUse } = lang.class.invitePDF
  const { title, inviteCode, staffDTOs } = classDetail
  // The order matters: email falls back on teacher, which must have its value by then. With no
  // staff both are empty texts. Only the first of the staff is named.
  const { displayName: teacher = '', email = teacher } = staffDTOs?.[0]?.person ?? {}
  if (!AppConfig.hasParentApp()) {
    return (
      <div ref={sheet} className="print-parent-instructions">
        <h1>{stringFormat(header, teacher, title)}</h1>
        <p>{greeting}</p>
        <p>{stringFormat(lang.class.parentMail.write, teacher, email)}</p>
      </div>
    )
  }
  // Used as a key into the texts and as part of the CSS class, so both have to know these two
  // words.
  const form = student ? 'student' : 'class'
  // Fills in the child's name first and the class title second. In the class form the name is
  // empty.
  const forChild = (text: string) => stringFormat(text, student?.displayName ?? '', title)
  // Undefined when the region couldn't be fetched or isn't known; the location line is then left
  // out.
  const place = nameOfRegion(region)
  const { classOne, classOr, classTwo } = registered.stepOne
  return (
    <div ref={sheet} className={`print-parent-instructions ${form}-instructions`}>
      <img src="images/skellan/skellan-logo-sm.png" alt="Skellan" width={160} height={40} />
      <h1>{stringFormat(header, teacher, title)}</h1>
      <p>{greeting}</p>
      <p>{stringFormat(content[form], teacher, student?.displayName ?? '')}</p>
      <h1>{getStarted}</h1>
      <div className="print-parent-instructions__columns">
        <Steps header={first.header}>
          <li>{first.stepOne}</li>
          <li>{first.stepTwo[form]}</li>
          <li>{forChild(first.stepThree[form])}</li>
        </Steps>
        <Steps header={registered.header}>
          {student ? (
            <li>{forChild(registered.stepOne.student)}</li>
          ) : (
            <li>
              {classOne}
              <div className="print-parent-instructions__or">{classOr}</div>
              {classTwo}
            </li>
          )}
          <li>{registered.stepTwo[form]}</li>
        </Steps>
      </div>
      {!student && (
        <div className="print-parent-instructions__code">
          {inviteCode && <QrCode value={inviteCode} />}
          <h2>{inviteCode}</h2>
          {place && <p>{labelled(location, place)}</p>}
        </div>
      )}
      <h2>{end}</h2>
      <footer>
        <h2>{whyUse.header}</h2>
        <div className="print-parent-instructions__columns">
          {[whyUse.pos1, whyUse.pos2, whyUse.pos3, whyUse.pos4].map((text, index) => (
            <p key={text}>
              <img src={`images/skellan/img${index + 1}.png`} alt="" width={46} height={46} />
              {text}
            </p>
          ))}
        </div>
      </footer>
    </div>
  )
}

function Steps({ header, children }: { header: string; children: ReactNode }) {
  return (
    <section>
      <h3>{header}</h3>
      <ol>{children}</ol>
    </section>
  )
}
