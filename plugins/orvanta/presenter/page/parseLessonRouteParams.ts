/*
 * Turns the path segments and props of a lesson page into one flat record of flags and ids. The
 * first segment picks the case, unless the page is a builder's, where it is read as a lesson's id
 * whatever it says.
 */
import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'

const { JOIN, SECTION, IWB, CHOOSE_LESSON } = CONSTANTS.PRESENTER

export interface LessonPageProps {
  params?: readonly string[]
  config?: { isLocalApp?: boolean; isWhiteboard?: boolean }
  useLessonBuilder?: boolean
  useLessonPresenter?: boolean
}

export interface LessonParams {
  isBuilder: boolean
  isPresenter: boolean
  /** The page runs in the desktop shell, on a lesson that the shell keeps. */
  isLocalApp: boolean
  isWhiteboard: boolean
  lessonId?: string
  directoryId?: string
  cardId?: string
  /** The page joins what the session presents already. */
  isJoining?: boolean
  /** "section", with a class's id. */
  paramType?: string
  paramId?: string
}

export function parseLessonRouteParams(props: LessonPageProps): LessonParams {
  const [first, second, third] = props.params ?? []
  const flags = {
    isBuilder: Boolean(props.useLessonBuilder),
    isPresenter: Boolean(props.useLessonPresenter),
    isLocalApp: Boolean(props.config?.isLocalApp),
    isWhiteboard: Boolean(props.config?.isWhiteboard),
  }
  // "L/directory/F" gives directoryId "F" and no cardId, whereas "L/card" gives cardId "card".
  if (flags.isBuilder)
    return { ...flags, lessonId: first, directoryId: third, cardId: second === 'directory' ? undefined : second }
  // isJoining stays undefined here, unlike in the cases below.
  if (!first || first === CHOOSE_LESSON) return flags
  if (first === IWB) return { ...flags, isJoining: false, isWhiteboard: true }
  if (first !== JOIN) return { ...flags, isJoining: false, lessonId: first, paramType: second, paramId: third }
  // A class counts only with its id: "join/section" drops the type too, since spreading a falsy
  // value adds nothing.
  return { ...flags, isJoining: true, ...(second === SECTION && third && { paramType: second, paramId: third }) }
}
