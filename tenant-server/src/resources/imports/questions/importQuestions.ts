/*
 * Turns an uploaded CSV table or QTI 2 package into one new assessment, through two kinds of job.
 * Both read the job's file into drafts and reasons and hand them to `store`, which completes the
 * questions one after another and creates the assessment last. Reasons for rows or items that were
 * left out go along with a successful result.
 */
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_TYPES, SCORING_OPTIONS } from '#foundation/constants/QUESTION_CODES.ts'
import { inTurn } from '../../../work/inTurn.ts'
import { inWorker } from '../../../work/inWorker.ts'
import { readZip } from '../../../zip/readZip.ts'
import { keepLanguages } from '../../assessments/keepLanguages.ts'
import { readQuestionAside } from '../../assessments/readQuestionAside.ts'
import { createAssessment } from '../../assessments/saveAssessment.ts'
import { storeContent } from '../../assessments/storeContent.ts'
import type { JobKind } from '../../jobs/JobKind.ts'
import { type ImportInput, type ImportJob, made, withoutEnding } from '../lessonImport.ts'
import type { Draft, Reading } from './Draft.ts'
import { readQtiPackage } from './readQtiPackage.ts'
import type { TableQuestionType } from './readQuestionTable.ts'

export const importQuestionTable: JobKind<ImportInput & { questionType: TableQuestionType }> = {
  name: 'importQuestionTable',
  async run(job) {
    const { questionType, language } = job.input
    return store(job, await inWorker('readQuestionTable', job.files.pathOf(job.file!), questionType, language))
  },
}

export const importQti: JobKind<ImportInput> = {
  name: 'importQti',
  // Unlike a table, the package isn't read wholly in a worker: `readQtiPackage` needs the job to
  // keep pictures, and sends only the XML to workers.
  run: async (job) => store(job, await readZip(job.files.pathOf(job.file!), (zip) => readQtiPackage(job, zip))),
}

/** An assessment that is named after the file. Without a question there is none. */
async function store(job: ImportJob, { drafts, reasons }: Reading): Promise<void> {
  // A table with nothing below its header gives neither drafts nor reasons, hence the general
  // reason.
  if (drafts.length === 0)
    return job.finish(() => ({
      status: 'failed',
      reasons: reasons.length > 0 ? reasons : [{ key: 'error.import.no.questions' }],
    }))
  const questions = await inTurn(drafts, async (draft) => {
    const question = await readQuestionAside(toQuestion(draft), job.newId(), job.newId)
    return keepLanguages(question, undefined, draft.language)
  })
  // All waiting is done by now, so this callback creates the assessment and stores its content
  // without a pause between them.
  job.finish(() => {
    const place = { folderId: job.input.folderId, bringsName: true }
    const open = createAssessment(job, { title: withoutEnding(job.file!.name) }, place)
    storeContent(job, open, { sections: [{ settings: {}, questions }] })
    return { ...made(open.entry), reasons }
  })
}

/** Each is worth one point. */
function toQuestion({ type, text, options }: Draft): Omit<Question, 'id'> {
  // Typed answers carry their own score: one with 0.5 points earns half, and one from a table,
  // which has no points, earns 1.
  const isTyped = type !== 'MULTIPLE_CHOICE' && type !== 'LONG_TEXT'
  return {
    activityType: { id: QUESTION_TYPES[type].id },
    instructions: text,
    score: 1,
    scoringOptionCode: isTyped ? SCORING_OPTIONS.SCORED_PER_OPTION : SCORING_OPTIONS.SCORED,
    activityOptions: options.map(({ text: optionText, correct, points = 1, tolerance }, index) => ({
      ...{ id: '', optionText, correct, tolerance, displaySeqNumber: index + 1 },
      ...(isTyped && { correctOptionScore: points }),
    })),
  }
}
