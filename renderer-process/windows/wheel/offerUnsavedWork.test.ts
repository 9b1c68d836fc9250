/*
 * Runs the offer of unsaved work against the real entity services and a temporary user folder,
 * with only the host, the current entity lookup and the notifications replaced. Two lessons are
 * created and written, and one of them then gets a broken document file. Three rounds of offers
 * follow, and they depend on their order, for each one marks on disk what it has offered. Writing
 * a lesson again makes it due once more.
 */
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'

vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { registerEntities } from '#main-process/services/entities/entityServices.ts'
import { EntitySaver } from '#main-process/services/entities/saveEntity.ts'
import { findWorkingCopy } from '#main-process/services/entities/workingCopies.ts'
import { Desk, registerDesk } from '#main-process/windows/Desk.ts'
import { BuilderService } from '../../services/BuilderService.ts'
import { memory } from '../../testing/host.ts'
import { offerUnsavedWork } from './offerUnsavedWork.ts'

test('work that was never saved is offered once after each crash that it has lived through, whatever lies beside it', async () => {
  const folder = await FileSystemUtils.createTempDirectory()
  onTestFinished(() => rm(folder, { recursive: true }))
  Object.assign(memory.shell.app.info.paths, { userData: folder })
  const desk = new Desk(memory.shell)
  registerDesk(memory.shell, desk)
  registerEntities(memory.shell, desk)
  vi.spyOn(BuilderService, 'getCurrentEntity').mockRejectedValue('no builder')
  const notify = vi.fn<(notice: { message: string }) => Promise<void>>(async () => {})
  memory.shell.services.provide('system', ['shell'], () => ({ notify }))
  const saver = new EntitySaver(memory.shell)
  const create = async (title: string) => {
    // One text serves as id, name and title, so the working copy can be looked up by it below.
    const document = { id: title, name: title, title }
    const { entityContainerFolder } = await BuilderService.createNewEntityExtracted('lesson', document)
    const change = () => saver.write('lesson', entityContainerFolder, document)
    await change()
    return change
  }
  const change = await create('Angles')
  await create('Torn')
  // Cut off inside a key, this can't be parsed as JSON.
  await writeFile(join((await findWorkingCopy('lesson', 'Torn')).documentFile), '{"na')

  const offered = async () => {
    // Without this, the calls of earlier rounds would be counted again.
    notify.mockClear()
    await offerUnsavedWork()
    return notify.mock.calls.map(([{ message }]) => /“(.*)”/.exec(message)?.[1])
  }
  // The torn lesson can't tell its title, yet it is offered, under a general name.
  expect(await offered()).toEqual(['Angles', 'Lesson'])
  expect(await offered()).toEqual([])
  await change()
  expect(await offered()).toEqual(['Angles'])
})
