import LessonBuilderPage from '#builder/page/LessonBuilderPage.tsx'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { lazyPage } from '#frame/lazyPage.tsx'

const CONFIG = { isLocalApp: true, isWhiteboard: true }

const LessonPresenter = lazyPage(async () => ({
  default: (await import('#presenter/page/LessonPageEntry.tsx')).LessonPresenter,
}))

/** The page of the desktop shell's whiteboard window: the plain whiteboard, or the lesson of a working copy. */
export default function WhiteboardPage(props: RouteProps) {
  const Page = props.params[0] ? LessonPresenter : LessonBuilderPage
  return <Page {...props} config={CONFIG} />
}
