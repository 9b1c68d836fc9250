/*
 * Shows the captures that the owner hands in and reports the chosen one by its file name. Only the
 * choice between tiles and rows is kept here, so a newly mounted view starts with tiles. A new
 * list from the owner shows at the next render.
 */
import { useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import type { FilmstripEntry } from '#common/shell/messages.ts'
import { ListHeader } from '../../components/lists/ListHeader.tsx'
import { Panel, type PanelSize } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ThumbnailList } from '../../components/ThumbnailList.tsx'
import { filmstripService } from '../../services/captures/capture.ts'

interface FilmstripViewProps {
  panelSize: PanelSize
  filmstrip: FilmstripEntry[]
  onBackClick(): void
  /**
   * Gets the name and not the position in the list: after a new capture or a removal, the same
   * position could mean another file.
   */
  onSelect(filename: string): void
}

/** All saved captures, as tiles or as rows. */
export function FilmstripView({ panelSize, filmstrip, onBackClick, onSelect }: FilmstripViewProps) {
  const [filmstripGridView, setFilmstripGridView] = useState(true)
  const texts = i18n.components.panels.Screenshot
  return (
    <Panel
      title={texts.sectionTitles.filmstripTitle}
      panelSize={panelSize}
      buttons={[
        { icon: 'angle-left', action: onBackClick },
        null,
        { icon: 'folder-open', label: texts.openFolder, action: () => filmstripService.openFolder() },
      ]}
    >
      <ListHeader
        buttonsRight={[
          {
            type: 3,
            text: filmstripGridView ? texts.filmstrip.listViewText : texts.filmstrip.thumbViewText,
            // The button's text names the view that a click leads to, so it offers the list while
            // the tiles are shown.
            action: () => setFilmstripGridView(!filmstripGridView),
          },
        ]}
      />
      <PanelSection fullHeight>
        <ThumbnailList
          filmstrip={filmstrip}
          grid={filmstripGridView}
          emptyStateProps={{ icon: 'p-icon-film', headingText: texts.recentCapturesEmpty.title }}
          onClick={(index) => onSelect(filmstrip[index]?.filename ?? '')}
        />
      </PanelSection>
    </Panel>
  )
}
