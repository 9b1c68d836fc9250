/** What `inWorker` can run, each loaded when it is first asked for. Arguments and results are copied between threads. */
export const TASKS = {
  // The key is the name that crosses to the thread. `runTask` calls the entry to get the function,
  // and then applies that to the values sent.
  cleanRichTexts: async () => (await import('../richText/cleanRichText.ts')).cleanRichTexts,
  cleanSentQuestion: async () => (await import('../resources/assessments/readQuestion.ts')).cleanSentQuestion,
  // Has a time limit in `IN_PROCESS`, so it runs in a process of its own, which can be ended in
  // the middle of a call.
  copyPlainText: async () => (await import('../resources/conversions/copyPlainText.ts')).copyPlainText,
  copyRtf: async () => (await import('../resources/conversions/copyRtf.ts')).copyRtf,
  copyWithoutLinks: async () => (await import('../resources/conversions/copyWithoutLinks.ts')).copyWithoutLinks,
  // Also among `LOOKED_AT`: it fails with `Left` instead of starting once nobody waits for the
  // page.
  drawPdfPage: async () => (await import('../resources/conversions/pdf.ts')).drawPdfPage,
  findPageIn: async () => (await import('../resources/drive/findPage.ts')).findPageIn,
  listQtiFiles: async () => (await import('../resources/imports/questions/readQtiItem.ts')).listQtiFiles,
  measurePdf: async () => (await import('../resources/conversions/pdf.ts')).measurePdf,
  moveJournal: async () => (await import('../store/journal.ts')).moveJournal,
  weighJson: async () => (await import('#foundation/records/nestsDeeperThan.ts')).weighJson,
  packText: async () => (await import('../codec/packText.ts')).packText,
  readAnswerBody: async () => (await import('../resources/polls/readSentAnswer.ts')).readAnswerBody,
  readQtiItem: async () => (await import('../resources/imports/questions/readQtiItem.ts')).readQtiItem,
  readQuestionTable: async () =>
    (await import('../resources/imports/questions/readQuestionTable.ts')).readQuestionTable,
  readSheet: async () => (await import('../resources/userImports/readSheet.ts')).readSheet,
  readSubmission: async () => (await import('../resources/assessmentEngine/readAnswer.ts')).readSubmission,
  // The one task in the `pictures` line, so it never queues behind documents.
  shrinkPicture: async () => (await import('../resources/files/shrinkPicture.ts')).shrinkPicture,
  unpackRecord: async () => (await import('../codec/unpackText.ts')).unpackRecord,
}

/**
 * A new entry is a valid name at once. Unless `QUICK` lists it too, it waits in the `slow` line.
 */
export type TaskName = keyof typeof TASKS
/**
 * Unwraps the loader's promise, so that `inWorker` takes the parameters and result of the task
 * itself, not those of its loader.
 */
export type Task<Name extends TaskName> = Awaited<ReturnType<(typeof TASKS)[Name]>>
