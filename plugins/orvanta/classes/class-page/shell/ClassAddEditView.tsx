/*
 * Shows the panel for a new class, or the edit form with the class code and a summary in the right
 * column, depending on whether `classInfo` is given. Saving and giving up both end in `finish`,
 * which triggers PAGE_UPDATE_TREE with the saved class or with none. A new code comes from a
 * request of its own, apart from the form, so `newCode` keeps it until the form is closed.
 */
import { useState } from 'react'
import { plain } from '#drive/plain.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import type { SectionRecord } from '#tenant-server/contract/classes.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import { ClassCreatePanel } from '../forms/ClassCreatePanel.tsx'
import { ClassEditForm } from '../forms/ClassEditForm.tsx'
import { ClassService } from '../services/ClassService.ts'
import { ClassSummaryView } from '../tree/ClassSummaryView.tsx'
import { TitledCard } from './blocks.tsx'
import { ClassModule, viewOf } from './ClassModule.tsx'

/** The form for a new class, or that of an existing one beside its code. */
export class ClassAddEditView extends ClassModule {
  /** The details of the class to edit; none for a new one. */
  declare classInfo?: SectionRecord
  /**
   * Set only while an existing class is edited.
   */
  declare form?: ClassEditForm
  declare newCode?: string

  override get EVENTS() {
    return { ...super.EVENTS, PAGE_UPDATE_TREE: 'page:updatetree' }
  }

  override init(options: object): void {
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, ...options })
    // Has to follow `super.init`, as `classInfo` comes with the options. A new class has no code
    // or summary to show on the right.
    this.hideRightColumn = !this.classInfo
  }

  override afterRender(): void {
    super.afterRender()
    const section = plain(this.classInfo)
    this.renderTitle(() => lang.class.teacher.createEditClass[section ? 'edit' : 'create'].header)
    if (section) this.showEditForm(section)
    else {
      const handleCreate = (savedClass: SectionRecord) => this.finish(savedClass)
      void this.renderCenter(
        viewOf(() => <ClassCreatePanel onClassDidCreate={handleCreate} onCancelDidClick={() => this.finish()} />),
      )
    }
  }

  private showEditForm(section: SectionRecord): void {
    const form = new ClassEditForm({ classInfo: section })
    this.form = form
    form.bind(form.EVENTS.MODULE_UPDATE_TREE, ({ savedClass }: { savedClass: SectionRecord }) =>
      this.finish(savedClass),
    )
    // Giving up the form doesn't take back a new code. The section is then reported with that code
    // but otherwise as it was; without a new code nothing is reported as saved.
    form.bind(form.EVENTS.DISPOSE, () =>
      this.finish(this.newCode ? { ...section, classCode: this.newCode } : undefined),
    )
    void this.renderCenter(form)
    void this.renderRight(
      viewOf(() => (
        <div className="ov-stack">
          <ClassCodeView section={section} onCodeDidChange={(code) => this.set('newCode', code)} />
          <ClassSummaryView classInfo={section} />
        </div>
      )),
      true,
    )
  }

  /** What the form held is saved or given up, and nobody asks for it again. */
  private finish(savedClass?: SectionRecord): void {
    // Creating a class involves no `ClassEditForm`, hence the `?.`. The form is gone before the
    // event is triggered, so listeners no longer find it here.
    this.form?.destroy()
    this.form = undefined
    this.trigger(this.EVENTS.PAGE_UPDATE_TREE, { savedClass })
  }
}

function ClassCodeView({
  section,
  onCodeDidChange,
}: {
  section: SectionRecord
  onCodeDidChange: (code: string) => void
}) {
  // Starts from the section and is then kept here. The section itself isn't changed, so the view
  // learns of a new code only through `onCodeDidChange`.
  const [classCode, setClassCode] = useState(section.classCode)
  const [isBusy, setBusy] = useState(false)
  const { hint, newCode, confirmation, error } = lang.class.teacher.createEditClass.code
  // Classes with the roster type `sis` can't get a new code: the button is disabled and the hint
  // says why.
  const isFixed = section.rosterType.name === 'sis'
  const handleNewCodeClick = async () => {
    // The old one may stand on every student's notebook.
    if (isBusy || !(await confirmRemoval(newCode, stringFormat(confirmation, classCode), newCode))) return
    setBusy(true)
    try {
      // The code shown changes only after the answer has come, so a failure leaves the old one in
      // place.
      const { sessionCode } = (await ClassService.getNewClassCode(section.id)).data
      setClassCode(sessionCode)
      onCodeDidChange(sessionCode)
    } catch (failure) {
      showRefusal(failure, error)
    }
    // Reached after success and failure alike, because the failure is caught above; otherwise the
    // button would stay busy.
    setBusy(false)
  }
  return (
    <TitledCard title={lang.class.header.classCode}>
      <output className="ov-class-code mod-large">{classCode}</output>
      <p className="ov-class-note">{isFixed ? lang.class.refusals.notEditable : hint}</p>
      <Button icon="p-icon-refresh" text={newCode} disabled={isFixed} isLoading={isBusy} action={handleNewCodeClick} />
    </TitledCard>
  )
}
