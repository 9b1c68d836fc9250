/*
 * Carries out the builder's structural edits: adding, deleting, copying, moving and importing
 * questions and sections. Edits that go through the server await the saver and the request first,
 * then change the state in `runInAction`, since code after an `await` no longer belongs to an
 * action. Moves change the page at once and hand the new order to the saver. Deleting, moving or
 * importing questions ends in `checkLevels`, which may sort a section again and lower its
 * thresholds.
 */
import { runInAction } from 'mobx'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { lang } from '#foundation/locale/lang.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { AssessmentSection } from '../../model/AssessmentSection.ts'
import type { Question } from '../../model/Question.ts'
import { findQuestionMeta, OFFERED_METAS } from '../../model/QuestionTypes.ts'
import { getDefaultActivity } from '../../questions/getDefaultActivity.ts'
import { AssessmentController } from '../../services/AssessmentController.ts'
import type { Answer } from '../../services/sendRequest.ts'
import type { AssessmentBuilderStore as Store } from './AssessmentBuilderStore.ts'
import type { AssessmentMapNode } from './AssessmentState.ts'
import { QuestionListEntry } from './QuestionListEntry.ts'
import { SectionEntry } from './SectionEntry.ts'
import { levelNameOf, validateSectionLevels } from './sectionLevels.ts'

/** After the current question, or at the end of the given section. It is of the same type and level as the one before. */
export async function addActivity(store: Store, section?: SectionEntry): Promise<void> {
  await store.saver.saveAll()
  const model = section ? section.questions.at(-1) : store.currentQuestion
  if (!model) return
  const { activityType, level } = model.record
  // A type that has no meta isn't passed on: the new question then gets the first offered type,
  // but keeps the level.
  const isKnown = findQuestionMeta(activityType?.id) !== undefined
  runInAction(() => {
    const question = getDefaultActivity({ level, activityType: isKnown ? activityType : OFFERED_METAS[0] })
    const entry = new QuestionListEntry(question, model.section, true)
    // The entry must be current before it is inserted, because `setQuestions` drops an untouched
    // question that isn't. `open` therefore runs the insertion as its callback, between changing
    // the current question and tidying the section that was left.
    store.open(entry, () => model.section.insertAfter(model, [entry]))
    store.reveal(entry)
  })
}

export async function addSection(store: Store): Promise<void> {
  await store.saver.saveAll()
  await store.saver.provideAssessment()
  const sortSeq = store.currentSection ? store.sections.indexOf(store.currentSection) + 1 : 0
  const fields = {
    assessmentId: store.assessmentSchema.id,
    sortSeq,
    title: lang.assessmentBuilder.sectionHeader.new,
    scored: true,
  }
  const { data } = await store.saver.outliveDeletion(() => AssessmentController.saveSectionProperties(fields))
  runInAction(() => {
    // With no activities, the new section puts an untouched question in place by itself, so
    // `first` is there to open.
    const [first] = insertSection(store, sortSeq, { ...data, activities: [] }).questions
    store.open(first)
    store.reveal(first!)
  })
}

export async function deleteQuestion(store: Store, entry: QuestionListEntry): Promise<void> {
  if (!store.questionList.includes(entry)) return
  // Only a question that the saver reports as kept is deleted on the server; another one just
  // leaves the page. If `followChanges` throws, the removal below doesn't happen.
  if (await store.saver.isKept(entry)) {
    await store.saver
      .outliveDeletion(() => AssessmentController.deleteQuestion(entry.questionData))
      .catch((reason) => followChanges(store, entry, reason))
  }
  runInAction(() => {
    const { section, isCurrent } = entry
    // Read before the removal, after which the entry has no index.
    const index = section.questions.indexOf(entry)
    section.remove(entry)
    store.saver.forget(entry)
    if (isCurrent) store.open(section.questions[Math.max(0, index - 1)])
    checkLevels(store, section)
  })
}

/** What somebody else has written in isn't deleted, but shown as it is now. */
async function followChanges(store: Store, node: AssessmentMapNode, refusal: unknown): Promise<void> {
  if (hasError(refusal, MESSAGE_KEYS.changedSince))
    await (node.nodeType === 'SECTION' ? showStoredSection(store, node) : showStoredQuestion(store, node))
  store.saver.followDeletions(refusal)
}

async function showStoredQuestion(store: Store, entry: QuestionListEntry): Promise<void> {
  const { data } = await AssessmentController.fullyLoadedQuestion(entry.id)
  runInAction(() => {
    store.saver.forget(entry)
    // The entry itself stays, with its key and place, so an open question remains open while its
    // content changes.
    entry.replace(data)
  })
}

async function showStoredSection(store: Store, section: SectionEntry): Promise<void> {
  const { data } = await AssessmentController.fullyLoadedAssessment(store.assessmentSchema.id)
  const stored = data.assessmentSections.find(({ id }) => id === section.id)
  runInAction(() => {
    const shown = section.questions
    // If the section is no longer stored, this leaves only questions without a saved id, or an
    // untouched one.
    section.follow(stored?.activities ?? [])
    for (const entry of shown) if (!section.questions.includes(entry)) store.saver.forget(entry)
    // `follow` may have put a new entry in place of the open one, so it is looked up again by id.
    // If it is gone, the assessment's first question opens.
    if (shown.some(({ isCurrent }) => isCurrent)) store.setCurrentQuestion(store.currentQuestion?.id)
  })
}

/** The last one stays. */
export async function deleteSection(store: Store, section: SectionEntry): Promise<void> {
  if (store.sections.length < 2 || !store.sections.includes(section)) return
  for (const entry of section.questions) await store.saver.isKept(entry)
  await store.saver
    .outliveDeletion(() => AssessmentController.deleteSection(section.record))
    .catch((reason) => followChanges(store, section, reason))
  runInAction(() => {
    store.setSections(store.sections.filter((other) => other !== section))
    store.saver.forget(section)
    // `currentSection` comes from the open question, not from the list, so it still names the
    // removed section here.
    if (store.currentSection === section) store.setCurrentQuestion()
  })
}

export async function duplicateNode(store: Store, node: AssessmentMapNode): Promise<void> {
  await store.saver.saveAll()
  if (node.nodeType === 'SECTION') {
    await store.saver.provideSection(node)
    const { data } = await store.saver.outliveDeletion(() => AssessmentController.cloneSection(node))
    // The position is looked up after the answer, so a move made meanwhile counts.
    runInAction(() => insertSection(store, store.sections.indexOf(node) + 1, data))
    return
  }
  const { data } = await store.saver.outliveDeletion(() => AssessmentController.cloneQuestion(node))
  runInAction(() => node.section.insertAfter(node, node.section.toEntries([data])))
}

/** Without a target, a section goes to the front. A question that follows a section is its first. */
export function insertNodeAfter(store: Store, moved: AssessmentMapNode, target?: AssessmentMapNode): void {
  if (moved === target) return
  const to = target?.nodeType === 'QUESTION' ? target.section : target
  if (moved.nodeType === 'SECTION') {
    if (moved === to) return
    const others = store.sections.filter((section) => section !== moved)
    // The index is that in the list without the moved section: A after C in A, B, C gives index 1
    // in B, C, and so B, C, A.
    store.setSections(others.toSpliced(to ? others.indexOf(to) + 1 : 0, 0, moved))
    store.saver.changeOrder()
    return
  }
  if (!to) return
  const from = moved.section
  const before = target?.nodeType === 'QUESTION' ? target : undefined
  // It takes the level of its new neighbour, or else sorting a leveled section would carry it away
  // from where it was put.
  moved.record.level = (before ?? to.questions[0])?.record.level ?? moved.record.level
  // Must precede `place`, which would otherwise insert it a second time when it moves within its
  // section.
  from.remove(moved)
  place(store, to, before, [moved])
  store.saver.changeOrder(from)
  checkLevels(store, from)
}

/** What a question must follow to stand one place further up or down, in the next section too. */
export function findStep(store: Store, entry: QuestionListEntry, step: -1 | 1): AssessmentMapNode | undefined {
  const { section } = entry
  const index = section.questions.indexOf(entry)
  const neighbour = store.sections[store.sections.indexOf(section) + step]
  if (step === 1) return section.questions[index + 1] ?? neighbour
  // From index 3 it must follow the one at index 1 to become index 2. From index 1 it follows the
  // section itself, which means the front. From index 0 it goes to the end of the section above,
  // if there is one.
  return index > 0 ? (section.questions[index - 2] ?? section) : neighbour?.questions.at(-1)
}

/** What was imported last behind a question: what comes from the next source follows it. */
const lastImports = new WeakMap<QuestionListEntry, QuestionListEntry>()

/** The copies follow the current question if that is in the section, else they stand at its end. */
export async function importInto(
  store: Store,
  section: SectionEntry,
  copy: (target: { assessmentSectionId: string }) => Answer<{ activities?: Question[] }>,
): Promise<number> {
  await store.saver.saveAll()
  await store.saver.provideSection(section)
  const { data } = await store.saver.outliveDeletion(() => copy({ assessmentSectionId: section.id }))
  const { activities = [] } = data
  runInAction(() => {
    const entries = section.toEntries(activities)
    const current = store.currentSection === section ? store.currentQuestion : undefined
    const last = current && lastImports.get(current)
    // If Q is open and A1, A2 were imported behind it, the next import goes behind A2 and not
    // between Q and A1. An earlier import that has left the section no longer counts.
    const before = last && section.questions.includes(last) ? last : (current ?? section.questions.at(-1))
    place(store, section, before, entries)
    // Read again, because `place` opens the first copy when the section had no counted question.
    const followed = store.currentSection === section ? store.currentQuestion : undefined
    if (followed && entries.length > 0) lastImports.set(followed, entries.at(-1)!)
    if (entries[0]) store.reveal(entries[0])
  })
  return activities.length
}

/** In a leveled section the questions stand by level, and each threshold can be reached. */
export function checkLevels(store: Store, section: SectionEntry): void {
  const { record, questions } = section
  if (!record.leveled) return
  // The sort is stable, so questions of the same level keep their order among themselves.
  const sorted = questions.toSorted((a, b) => compareNames(levelNameOf(a.record), levelNameOf(b.record)))
  if (sorted.some((entry, index) => entry !== questions[index])) {
    section.setQuestions(sorted)
    store.saver.changeOrder(section)
  }
  const levels = validateSectionLevels(record)
  // Compared by content, as `validateSectionLevels` returns new objects each time; unchanged
  // levels cause no save.
  if (JSON.stringify(levels) !== JSON.stringify(record.levels)) store.saver.changeSection(section, { levels })
}

function place(
  store: Store,
  section: SectionEntry,
  before: QuestionListEntry | undefined,
  entries: QuestionListEntry[],
) {
  const isFirst = section.questionCount === 0
  section.insertAfter(before, entries)
  if (isFirst && store.currentSection === section) store.open(entries[0])
  store.saver.changeOrder(section)
  checkLevels(store, section)
}

function insertSection(store: Store, index: number, record: AssessmentSection): SectionEntry {
  const section = new SectionEntry(record, store)
  // `setSections` also renumbers `sortSeq` in all sections.
  store.setSections(store.sections.toSpliced(index, 0, section))
  return section
}
