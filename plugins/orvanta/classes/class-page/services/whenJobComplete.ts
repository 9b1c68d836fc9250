import { ClassService } from './ClassService.ts'

const ASK_AGAIN_AFTER = 3000

/** Waits for the end of an import from Google Classroom, and fails as that fails. */
export async function whenJobComplete(jobId: string): Promise<void> {
  for (;;) {
    const status = await ClassService.getGoogleClassroomImportStatus(jobId)
    if (status === 'COMPLETED') return
    if (status === 'FAILED') throw new Error('The import has failed')
    await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_AFTER))
  }
}
