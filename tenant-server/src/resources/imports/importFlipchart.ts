/*
 * Makes a lesson of a flipchart or notebook file through a chain of files in a work folder: a copy
 * of the upload, the zip that an outside program makes of it, the unpacked folder, and a lesson
 * archive. Each step reads what the one before has written, so their order is fixed. The lesson is
 * stored only at the end, inside `job.finish`, so a failure on the way leaves no half-made lesson.
 */
import { copyFile } from 'node:fs/promises'
import { join } from 'node:path'
import { converterArguments } from '#common/entities/converterArguments.ts'
import { convertFlipChartArchiveToLesson } from '#common/entities/convertFlipChartArchiveToLesson.ts'
import { getLessonDimensions } from '#common/entities/getLessonDimensions.ts'
import { ArchiveService } from '#common/files/ArchiveService.ts'
import { CONVERSION_KEYS, IMPORTED_ENDINGS } from '../../../contract/imports.ts'
import { refusal } from '../../http/refusal.ts'
import { readZip } from '../../zip/readZip.ts'
import { LARGEST_CONTENT } from '../archives/readEntityArchive.ts'
import { endingOf } from '../conversions/formats.ts'
import { inTurnWithFolder, runProgram } from '../conversions/programs.ts'
import { readLessonArchive } from '../lessons/readLessonArchive.ts'
import { lessonImport, made } from './lessonImport.ts'

/** The server doesn't know the teacher's display; most are of this shape. */
const CARD = getLessonDimensions({ width: 16, height: 9 })
/**
 * The first ending also serves as the fallback for a file whose own ending isn't listed.
 */
const ENDINGS = [...IMPORTED_ENDINGS.FLIPCHART, ...IMPORTED_ENDINGS.NOTEBOOK]

/** A lesson from what the converter program makes of a flipchart or a notebook file. */
export const importFlipchart = lessonImport('importFlipchart', async (job, file, name) => {
  const program = job.settings.converters.flipchart
  // Refused before the job waits for its turn or gets a folder.
  if (!program) throw refusal(409, CONVERSION_KEYS.noFlipchartConverter)
  await inTurnWithFolder(async (workFolder, ...stop) => {
    // The program goes by the ending, and gets no other word of the user's.
    const source = join(workFolder, `file${ENDINGS.find((one) => one === `.${endingOf(file.name)}`) ?? ENDINGS[0]}`)
    const [archive, unpacked, lesson] = [
      join(workFolder, 'made.zip'),
      join(workFolder, 'made'),
      join(workFolder, 'made.ovl'),
    ]
    // The program works on a copy under a fixed name, so the stored upload stays untouched.
    await copyFile(job.files.pathOf(file), source)
    const code = await runProgram(
      program,
      converterArguments({ source, archive, workFolder }, CARD),
      workFolder,
      job.signal,
      ...stop,
    )
    // Null means that the program was stopped and gave no exit code. It has to be tested first:
    // null is also unequal to 0, and an interrupted job would be reported as an unreadable file.
    if (code === null) throw refusal(409, CONVERSION_KEYS.interrupted)
    if (code !== 0) throw refusal(400, CONVERSION_KEYS.unreadable)
    // What the program has made is unpacked under a size limit too, the one for this type of user.
    await readZip(archive, () => ArchiveService.extractZip(archive, unpacked), LARGEST_CONTENT[job.user.type])
    await convertFlipChartArchiveToLesson(unpacked, lesson, CARD)
    // From here on the result is read like a lesson archive, and takes the name and folder that
    // the user asked for.
    await readLessonArchive(job, lesson, (store) =>
      job.finish(() => made(store({ folderId: job.input.folderId }, { name }))),
    )
  })
})
