/*
 * Decides what a presenter's page does with its parsed address: show a loaded lesson, move to
 * another address, or show nothing. The local app and a joining page go straight to loading. Other
 * addresses pass through ClassSessionController, whose prepareLesson may answer with a different
 * id than the one asked for.
 */
import { DEVICE_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { presentedCard } from '#lesson/commands/presentedCard.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { getBuilderLesson, getPresenterLessonForceNew } from '#lesson/model/LessonFactory.ts'
import { CLASS_BOARD } from '#tenant-server/contract/lessons.ts'
import { AD_HOC } from '../session/CLASS_SESSION_CONSTANTS.ts'
import { ClassSessionController } from '../session/ClassSessionController.ts'
import { findPresentedId } from '../session/presenterRoute.ts'
import type { LessonParams } from './parseLessonRouteParams.ts'

const { JOIN, SECTION } = CONSTANTS.PRESENTER

/** A lesson to show here, or what the page's address names from now on, so that a reload finds it again. */
export type Presented = { lesson: Lesson } | { movedTo: string } | { isEmpty: true }

/** What a presenter's address leads to. Fails for a lesson that is gone or forbidden. */
export async function findPresentedLesson(params: LessonParams): Promise<Presented> {
  const { lessonId, isLocalApp, isJoining, isWhiteboard } = params
  if (isLocalApp) return load(lessonId, true).catch(tellShell)
  // With no lesson in the session the id may be undefined, which load turns into isEmpty.
  if (isJoining) return load(findPresentedId(await ClassSessionController.getSession()))
  if (!lessonId) return isWhiteboard ? { movedTo: (await getPresenterLessonForceNew()).id } : { isEmpty: true }
  const isPhone = matchMedia(DEVICE_QUERIES.PHONE).matches
  // Tested before prepareLesson, so a phone that opens the lesson already presented joins it and
  // prepares nothing.
  if (isPhone && lessonId === findPresentedId(await ClassSessionController.getSession())) return { movedTo: JOIN }
  // The type "section" with "C" gives "C" and AD_HOC gives null; a missing or other type gives
  // undefined.
  const classId = { [SECTION]: params.paramId, [AD_HOC]: null }[params.paramType ?? '']
  const prepared = await ClassSessionController.prepareLesson(lessonId, classId)
  if (prepared === lessonId) return load(lessonId)
  presentedCard.passOn(lessonId, prepared, params.paramId)
  return { movedTo: prepared }
}

async function load(lessonId: string | undefined, isLocalApp = false): Promise<Presented> {
  if (!lessonId) return { isEmpty: true }
  const lesson = await getBuilderLesson(lessonId, isLocalApp, CLASS_BOARD)
  if (!lesson || lesson.deleted) throw 'The lesson is gone'
  return { lesson }
}

/**
 * Throws again after telling the shell, so the page's own caller still sees the failure.
 */
function tellShell(error: unknown): never {
  DesktopBridge.lessonService?.handleLessonLoadError(error)
  throw error
}
