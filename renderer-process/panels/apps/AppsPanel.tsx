/*
 * Lists recent resources and offers to create, open or convert a file. On mounting, the date
 * locale is set first and the list is read after it; until then no section shows. Opening by
 * browsing, from the list or after a conversion comes together in openFile, which picks the kind
 * by the path. A running conversion is held in state together with its abort controller, and that
 * one value drives the loading layer, its progress text and its cancel button.
 */
import { useEffect, useState } from 'react'
import { entityKindOf } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { getDateLocale } from '#common/shell/locale.ts'
import { setDateLocale } from '#foundation/utils/dates.ts'
import { ButtonSplit } from '../../components/ButtonSplit.tsx'
import { EmptyState } from '../../components/EmptyState.tsx'
import { Loading } from '../../components/overlays/Loading.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'
import { Transition } from '../../components/Transition.tsx'
import { dialogs } from '../../services/dialogs.ts'
import type { RecentEntity } from '../../services/RecentEntitiesService.ts'
import { showFailure } from '../../services/showFailure.ts'
import { EntityUtils } from '../../utils/EntityUtils.ts'
import type { AppsPanelProps } from '../panelProps.ts'
import { ConvertInfo } from './ConvertInfo.tsx'
import { CreateNewPanel } from './CreateNewPanel.tsx'
import { convertFile } from './convertFile.ts'
import { createEntity } from './createEntity.ts'
import { listRecentResources } from './listRecentResources.ts'
import { RecentResourcesList } from './RecentResourcesList.tsx'

interface Conversion {
  /**
   * Stays the same object through all progress updates, so the cancel button aborts the conversion
   * that is running.
   */
  controller: AbortController
  page?: number
  /**
   * Undefined until the first progress report, and until then the loading layer has no cancel
   * button.
   */
  pages?: number
}

/**
 * In milliseconds; the loading layer is already requested when this wait begins.
 */
const pauseBeforeConversion = 300

/** The teacher's way to the lessons, activities and assessments on this computer. */
export function AppsPanel({ onEntityOpen = () => {}, onSignIn }: AppsPanelProps) {
  // Undefined means still loading and draws nothing; an empty array means there is nothing to list
  // and draws the empty state.
  const [recentResources, setRecentResources] = useState<RecentEntity[]>()
  const [showCreateNewPanel, setShowCreateNewPanel] = useState(false)
  const [showConvertFileInfo, setShowConvertFileInfo] = useState(false)
  const [conversion, setConversion] = useState<Conversion>()
  const texts = i18n.components.panels.Apps
  const { panelSize } = AppsPanel

  // Runs once, on mounting. The list waits for the date locale, and a failure of either step ends
  // in the second handler: it is logged and the panel shows the empty state instead of staying
  // blank.
  useEffect(() => {
    setDateLocale(getDateLocale())
      .then(listRecentResources)
      .then(setRecentResources, (error) => {
        logService.error('AppsPanel -> recent files', error)
        setRecentResources([])
      })
  }, [])

  const openFile = (path: string) => EntityUtils.openEntityFromPath(entityKindOf(path), path, onEntityOpen)

  const handleBrowseClick = async () => {
    const path = await chooseFile('Orvanta Lesson', ['ovl', 'ova', 'ove'])
    // Without a chosen path nothing happens.
    if (path) await openFile(path)
  }

  const handleConvertClick = async () => {
    const path = await chooseFile('Orvanta FlipChart', ['flp', 'notebook', 'flipchart', 'pdf'])
    if (!path) return
    const controller = new AbortController()
    const { signal } = controller
    // Set before the wait, so that the loading layer can appear before the conversion starts.
    setConversion({ controller })
    try {
      await new Promise((resolve) => setTimeout(resolve, pauseBeforeConversion))
      // Replaces the whole state with each report but carries the controller over; without it,
      // cancelling would have nothing to abort.
      const onProgress = (page?: number, pages?: number) => setConversion({ controller, page, pages })
      const lesson = await convertFile(path, { signal, onProgress })
      // A conversion may still finish after the user has cancelled. Its lesson is then not opened,
      // and the state was already cleared by the cancel button.
      if (signal.aborted) return
      setConversion(undefined)
      onEntityOpen()
      await openFile(lesson)
    } catch (error) {
      // Takes the loading layer away before the failure is shown. An error after cancelling is
      // dropped, since the user asked for the stop.
      setConversion(undefined)
      if (!signal.aborted) await showFailure('AppsPanel -> conversion', error)
    }
  }

  return (
    <div className="panel-stack">
      <Panel title={texts.title} panelSize={panelSize} wrapperCls="apps-panel">
        {recentResources && (
          <PanelSection fullHeight title={recentResources.length > 0 ? texts.recentResourcesTitle : ''}>
            {recentResources.length > 0 ? (
              <RecentResourcesList
                resources={recentResources}
                onResourceSelect={({ crashedEntity, filePath, isWithoutFile, type }) => {
                  onEntityOpen()
                  // An entry without a file of its own is opened from its working copy, if it has
                  // one; any other goes by its path, like a browsed file.
                  void (isWithoutFile && crashedEntity
                    ? EntityUtils.openWorkingCopy(type, crashedEntity, onEntityOpen)
                    : openFile(filePath))
                }}
              />
            ) : (
              <EmptyState
                icon="p-icon-folder"
                animation="zoomIn"
                headingText={onSignIn ? texts.signedOutHeader : texts.recentResourcesEmptyStateHeader}
                bodyText={onSignIn ? texts.signedOutBody : texts.recentResourcesEmptyStateBody}
                linkText={onSignIn && i18n.components.panels.MenuList.menu.logIn}
                linkAction={onSignIn}
              />
            )}
          </PanelSection>
        )}
        <div className="apps-panel__actions">
          <ShellButton
            type={1}
            style="full"
            icon="p-icon-plus"
            text={texts.createNew}
            action={() => setShowCreateNewPanel(true)}
          />
          <ShellButton
            type={2}
            style="full"
            icon="p-icon-folder-open"
            text={texts.browseComputerLabel}
            action={handleBrowseClick}
          />
          <ButtonSplit
            type={2}
            style="full"
            text={texts.convertFileToLessonLabel}
            mainIcon="p-icon-folder-open"
            mainAction={handleConvertClick}
            splitIcon="p-icon-info-circle"
            splitTooltip={texts.convertInfo.header}
            splitAction={() => setShowConvertFileInfo(!showConvertFileInfo)}
          />
        </div>
      </Panel>
      {showConvertFileInfo && <ConvertInfo onClose={() => setShowConvertFileInfo(false)} />}
      <Transition name="slide" covers>
        {showCreateNewPanel && (
          <CreateNewPanel
            panelSize={panelSize}
            onBackClick={() => setShowCreateNewPanel(false)}
            onCreate={(kind) => createEntity(kind, onEntityOpen)}
          />
        )}
      </Transition>
      {conversion && (
        <Loading
          text={progressText(conversion)}
          canCancel={conversion.pages !== undefined}
          onCancel={() => {
            // The layer goes at once, without waiting for the conversion to settle; the aborted
            // signal later tells handleConvertClick to stay quiet.
            conversion.controller.abort()
            setConversion(undefined)
          }}
        />
      )}
    </div>
  )
}
// Kept on the function so that the size can be read without rendering the panel. The assignment
// runs when the module loads, before a render reads it.
AppsPanel.panelSize = 'large' as const

function chooseFile(name: string, extensions: string[]): Promise<string | undefined> {
  return dialogs.openFile({ parent: 'wheel', filters: [{ name, extensions }] })
}

/**
 * Page 3 of 12 gives the loading text followed by "3 / 12". Without a page, or with page 0, the
 * result is undefined and Loading falls back to its own text.
 */
function progressText({ page, pages }: Conversion): string | undefined {
  return page ? `${i18n.components.loading.loading} ${page} / ${pages}` : undefined
}
