/*
 * Puts the Google Classroom import on a page of its own. The page creates a GoogleImport store,
 * which holds all the state, and renders a panel that observes it. Clicks on connect go straight
 * to the store, while import and cancel go through the page, which turns them into events for its
 * owner. The panel moves from connecting to importing purely by the statuses of the store.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ErrorBlock, Icon } from '../../shell/blocks.tsx'
import { ClassModule, viewOf } from '../../shell/ClassModule.tsx'
import { GoogleImport } from './GoogleImport.ts'

export class GoogleClassroomImportPage extends ClassModule {
  declare googleClassroomConnected?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, IMPORT_COMPLETE: 'import:complete', DISPOSE: 'dispose' }
  }

  override init(options: object): void {
    // A default only: options that name hideRightColumn themselves win, as they are spread later.
    super.init({ hideRightColumn: true, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    const { IMPORT_COMPLETE, DISPOSE } = this.EVENTS
    const store = new GoogleImport()
    // With an account already connected, the connect step is skipped: loading the summary marks
    // the store as connected by itself. It is not awaited, so the panel can show the loading state
    // meanwhile.
    if (this.googleClassroomConnected) void store.updateClassSummary()
    // The event follows only a successful import. After a failure the store has already told the
    // user, and the page stays open for another try.
    const handleImport = async () => (await store.importAll()) && this.trigger(IMPORT_COMPLETE)
    this.renderTitle(() => lang.class.teacher.importGoogleClassroom.panelHeader)
    void this.renderCenter(
      viewOf(() => (
        <GoogleClassroomImportPanel
          store={store}
          onImportDidClick={handleImport}
          onCancelDidClick={() => this.trigger(DISPOSE)}
        />
      )),
    )
  }
}

interface PanelProps {
  store: GoogleImport
  onImportDidClick: () => unknown
  onCancelDidClick: () => unknown
}

/**
 * The connect error is shown only while importStatus is unset, which means that connecting itself
 * failed. If the summary failed, importStatus is FAILED too and the user has had a notice. Either
 * way the panel counts as not connected, so the connect button is back.
 */
const GoogleClassroomImportPanel = observer(function GoogleClassroomImportPanel(props: PanelProps) {
  const { store, onImportDidClick, onCancelDidClick } = props
  const { connect, import: texts } = lang.class.teacher.importGoogleClassroom
  const { connectionStatus, importStatus, buttonLabel } = store
  // The import button needs a label as well as a connection, and with nothing to import or sync
  // there is none. During and after an import it keeps a label but is disabled.
  const isConnected = connectionStatus === 'CONNECTED'
  return (
    <div className="ov-card ov-class-sheet">
      <EmptyState
        wrapperCls="p-icon-user-group"
        title={texts.header}
        description={isConnected ? texts.description : connect.description}
      >
        {connectionStatus === 'FAILED' && !importStatus && <ErrorBlock>{connect.error}</ErrorBlock>}
        <div role="status">
          {importStatus === 'LOADING' && <Icon name="spinner p-icon-spin" />}
          {store.countLines.map((line) => (
            <p key={line}>
              <b>{line}</b>
            </p>
          ))}
        </div>
        <div className="ov-buttons mod-center">
          <Button text={lang.class.teacher.createEditClass.form.cancelActionTxt} action={onCancelDidClick} />
          {!isConnected && (
            <Button
              buttonType={1}
              text={connect.connectBtn}
              isLoading={connectionStatus === 'CONNECTING'}
              action={store.connect}
            />
          )}
          {isConnected && buttonLabel && (
            <Button
              buttonType={1}
              text={buttonLabel}
              disabled={!store.canImport}
              isLoading={importStatus === 'IMPORTING'}
              action={onImportDidClick}
            />
          )}
        </div>
      </EmptyState>
    </div>
  )
})
