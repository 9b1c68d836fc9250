/*
 * Explains to the teacher of an empty class how students join with the class code. One element
 * holds the code and is placed in the heading, in the first accordion item and in the connection
 * instructions, so that it looks the same in each. The two features appear only with the cloud
 * enabled, and the card for parents only where the class may invite them. Nothing is kept here:
 * the invitation is left to the callback.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { SaveInstructionsButton } from '../parents/sheet/SaveInstructionsButton.tsx'
import { Icon, TitledCard } from '../shell/blocks.tsx'
import { mayInviteParents } from '../shell/classRules.ts'

interface EmptyRosterPanelProps {
  classDetail: SectionRecord
  /**
   * Gets no arguments, since the button's action wraps the call.
   */
  onInviteParentsDidClick: () => void
}

/** How students get into a class by its code, and how their parents hear of it. */
export function EmptyRosterPanel({ classDetail, onInviteParentsDidClick }: EmptyRosterPanelProps) {
  const { studentGenerated, features } = lang.class.teacher.studentRoster.empty
  // The heading from parentDisabled is shown whether or not parents may be invited; only the
  // parentEnabled texts hang on that rule.
  const { bodyTxt, parentDisabled, parentEnabled } = studentGenerated
  const code = <b className="ov-class-code">{classDetail.classCode}</b>
  return (
    <div className="ov-empty-roster">
      <div className="ov-stack">
        <section className="ov-card ov-class-card">
          <h2>
            <Icon name="user-group k-lesson" className="ov-class-kind" /> {parentDisabled.headerTxt} {code}
          </h2>
          <div>
            <RosterAccordionItem title={bodyTxt.withAccounts} isOpen>
              {bodyTxt.withAccountsDescOne} {code}. {bodyTxt.withAccountsDescTwo} <i>{bodyTxt.withAccountsNote}</i>
              <br />
              {bodyTxt.withAccountsHow}
            </RosterAccordionItem>
            <RosterAccordionItem title={bodyTxt.withoutAccounts}>
              {bodyTxt.withoutAccountsDesc}&nbsp;<i>{bodyTxt.withoutAccountsNote}</i>
            </RosterAccordionItem>
          </div>
          {AppConfig.isCloudEnabled() && (
            <div className="ov-class-pair">
              <Feature icon="resource-icon-assessment k-assessment" {...features.assessments} />
              <Feature icon="edit k-poll" {...features.assignments} />
            </div>
          )}
        </section>
        {mayInviteParents(classDetail) && (
          <TitledCard title={parentEnabled.header}>
            <p>{parentEnabled.body}</p>
            <div className="ov-buttons">
              <Button
                icon="p-icon-envelope"
                text={lang.class.invitePanel.header}
                action={() => onInviteParentsDidClick()}
              />
              <SaveInstructionsButton classDetail={classDetail} />
            </div>
          </TitledCard>
        )}
      </div>
      <ConnectionInstructions code={code} />
    </div>
  )
}

/**
 * isOpen gives just the starting state. The browser opens and closes a details element itself, and
 * React writes the attribute again only when the prop changes, so a later render does not undo the
 * reader's click. The items are independent: opening one leaves the other as it was.
 */
function RosterAccordionItem({ title, isOpen, children }: { title: string; isOpen?: boolean; children: ReactNode }) {
  return (
    <details className="ov-roster-accordion" open={isOpen}>
      <summary>
        {title}
        <Icon name="caret-down" />
      </summary>
      <p>{children}</p>
    </details>
  )
}

/**
 * The texts arrive by spreading a branch of the features texts, so header and desc must match the
 * keys used there.
 */
function Feature({ icon, header, desc }: { icon: string; header: string; desc: string }) {
  return (
    <div className="ov-row">
      <Icon name={icon} className="object-icon" />
      <div>
        <b>{header}</b>
        <p className="ov-class-note">{desc}</p>
      </div>
    </div>
  )
}

function ConnectionInstructions({ code }: { code: ReactNode }) {
  const { teacherGenerated, studentGenerated } = lang.class.teacher.studentRoster.empty
  const { header, body, devices, browserConnection } = teacherGenerated.instructions
  // These steps come from another branch of the texts than the header and the devices above. The
  // third is an alternative to the second and shares its list item, with the word between them, so
  // the list is numbered 1 and 2, not up to 3.
  const { stepOne, stepTwo, or, stepThree, classCode } = studentGenerated.parentDisabled.instructions.browserConnection
  // Each key is both the icon's name and the React key, so it must be unique. The devices are
  // listed in the order written here.
  const icons = { laptop: devices.computer, 'device-tablet': devices.mobile, 'mobile-phone': devices.roskel }
  return (
    <TitledCard title={header}>
      <p>{body}</p>
      <ul className="ov-class-points">
        {Object.entries(icons).map(([icon, text]) => (
          <li key={icon}>
            <Icon name={icon} />
            {text}
          </li>
        ))}
      </ul>
      <h3 className="ov-class-label">{browserConnection.header}</h3>
      <ol className="ov-class-steps">
        <li>{stepOne}</li>
        <li>
          {stepTwo}
          <br />
          {or}
          <br />
          {stepThree}
        </li>
      </ol>
      <p>
        {classCode} {code}
      </p>
    </TitledCard>
  )
}
