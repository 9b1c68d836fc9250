/*
 * Lists themes as tiles with a small title card each, and hands the pressed one to
 * `onThemeSelected`. The list is loaded on mount by `listThemes`, which marks the custom ones as
 * the user's own; only these can be deleted. A custom background takes another way: its panel
 * replaces this one, the choice is sent as a theme built on the default one, and the list is then
 * loaded again. The pressed look comes from `lesson.theme`, so it changes with the lesson and not
 * with the press.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { CustomTheme } from '#lesson/editing/EditEvent.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { CardMiniature } from '#lesson/stage/card/CardMiniature.tsx'
import { groundOf } from '#lesson/stage/views/groundOf.ts'
import { inkOn } from '#lesson/stage/views/inkOn.ts'
import { LessonThemeService } from '#lesson/themes/LessonThemeService.ts'
import { DEFAULT_THEME_ID, THEME_TYPES, type ThemeSummary } from '#lesson/themes/theme.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'
import CardBackgroundPanel from './browsers/CardBackgroundPanel.tsx'
import { Panel } from './Panel.tsx'

interface ThemeSwitcherPanelProps {
  lesson: Lesson
  /** A background of the teacher's own becomes a theme of theirs. Settles when the theme is applied or refused. */
  onThemeSelected: (theme: string | CustomTheme) => Promise<unknown>
  onCardSetupClicked: () => unknown
  onCancel: () => unknown
}

/**
 * `isOwn` isn't part of the summary: `listThemes` sets it from the type that was asked for.
 */
type ListedTheme = ThemeSummary & { isOwn: boolean }

/** The school's themes and the teacher's own. A press applies one at once. */
export default function ThemeSwitcherPanel({
  lesson,
  onThemeSelected,
  onCardSetupClicked,
  onCancel,
}: ThemeSwitcherPanelProps) {
  const [themes, setThemes] = useState<ListedTheme[]>()
  const [isChoosingBackground, setChoosingBackground] = useState(false)
  const texts = lang.lesson.builder.theme
  // `void` keeps the promise from being returned, as React takes what an effect returns for its
  // cleanup.
  useEffect(() => void listThemes().then(setThemes, showRefusal), [])

  const handleDelete = async (id: string) => {
    if (!(await confirmRemoval(texts.delete, texts.deleteQuestion))) return
    const answer = await LessonThemeService.deleteTheme(id)
    // A plain object as the answer means the deletion was refused, and the tile stays. Otherwise
    // the tile is dropped from the state here, without loading the list again.
    if (isPlainObject(answer)) showRefusal(texts.deleteFailed)
    else setThemes((before) => before?.filter((theme) => theme.id !== id))
  }
  // Stands after the hooks, which must run in the same order at every render. The loaded themes
  // stay in state meanwhile, so coming back shows them at once.
  if (isChoosingBackground) {
    return (
      <CardBackgroundPanel
        onCancel={() => setChoosingBackground(false)}
        onBackgroundSelected={({ backgroundColor, backgroundImage }) => {
          setChoosingBackground(false)
          // The list is asked for only once the theme has been applied, or it could lack the new
          // one. A rejection at either step ends in `showRefusal` and leaves the old list.
          onThemeSelected({ blankThemeId: DEFAULT_THEME_ID, backgroundColor, backgroundImage })
            .then(listThemes)
            .then(setThemes, showRefusal)
        }}
      />
    )
  }
  return (
    <Panel title={lang.tools.theme} onCancel={onCancel}>
      <ul className="ov-panel-tiles" aria-busy={!themes}>
        {themes?.map((theme) => (
          <li key={theme.id}>
            <button
              type="button"
              className="ov-panel-tile"
              aria-pressed={theme.id === lesson.theme?.id}
              onClick={() => onThemeSelected(theme.id)}
            >
              <TitleCard {...theme} />
              <span className="ov-cut">{builtInName(theme.name)}</span>
            </button>
            {theme.isOwn && (
              <Button
                buttonType={3}
                icon="p-icon-trash-o"
                wrapperCls="mod-icon ov-panel-tile__remove"
                tooltip={texts.delete}
                action={() => handleDelete(theme.id)}
              />
            )}
          </li>
        ))}
      </ul>
      <Button icon="p-icon-photo" text={texts.customBackground} action={() => setChoosingBackground(true)} />
      <Button icon="p-icon-expand" text={lang.tools.cardResolution} action={onCardSetupClicked} />
    </Panel>
  )
}

const TitleCard = observer(function TitleCard({ template, element }: ThemeSummary) {
  const { backgroundColor, backgroundImage } = template
  const ground = groundOf({ styles: { backgroundColor, backgroundImage } })
  // Without a font colour the ink is derived from the ground, which must therefore be worked out
  // first. The default stands in for undefined only, not for null.
  const { fontColor: color = inkOn(ground), fontFamily, bold } = element
  return (
    <span className="ov-title-card" aria-hidden="true">
      <CardMiniature
        model={{ styles: { backgroundColor, backgroundImage, backgroundSize: '100% 100%' } }}
        width={136}
        height={102}
      />
      <span style={{ color, fontFamily, fontWeight: bold ? 'bold' : undefined }}>{lang.builder.form.titleLbl}</span>
    </span>
  )
})

async function listThemes(): Promise<ListedTheme[]> {
  const userId = String(UserStore.userId())
  // The types are asked for at the same time, and `Promise.all` keeps their order in THEME_TYPES
  // whichever answers first. If one request fails, the whole list is refused.
  const lists = Object.values(THEME_TYPES).map(async (type) => {
    const themes = await LessonThemeService.getThemesByUserId(userId, type)
    return themes.map((theme) => ({ ...theme, isOwn: type === THEME_TYPES.CUSTOM }))
  })
  return (await Promise.all(lists)).flat()
}
