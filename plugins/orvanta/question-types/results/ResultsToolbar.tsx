/*
 * Draws the controls of the results viewer and keeps no state of its own. What it shows is read
 * from the store, clicks change the store, and as an observer it renders again when a value it has
 * read changes. A live session gets the choice of a refresh interval, any other the switch for
 * scoring. The export asks the service for a summary by the store's token and hands the result to
 * the download.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { AssessmentEngineService } from '#assessment/services/AssessmentEngineService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { download } from '#foundation/rest/download.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ResultsStore } from './ResultsStore.ts'

/**
 * The choices of the select below, in seconds. A `refreshInterval` outside this list would have no
 * option of its own to show.
 */
const REFRESH_SECONDS = [5, 15, 30, 60]

export const ResultsToolbar = observer(function ResultsToolbar({ store }: { store: ResultsStore }) {
  const { toolbar: texts, pollHideNames, pollShowNames } = lang.assessment.resultsViewer
  const { showNames, isLive } = store
  // Makes a switch whose pressed state is the store's field `name`. Without further arguments a
  // click flips that field and the label is the text of the same name, so a new name needs both a
  // field and a text.
  const toggle = (
    name: 'zoomed' | 'scoringOnly' | 'retryQuota' | 'showLegend',
    icon: string,
    action = () => store.toggle(name),
    text = texts[name],
  ) => (
    <button
      type="button"
      className={clsx('ov-button button-secondary', icon, store[name] && 'active')}
      aria-pressed={store[name]}
      onClick={action}
    >
      {text}
    </button>
  )
  // While live this stays 0 without reading the list, as the switch that shows the count isn't
  // drawn then. With 3 waiting the label has the number, with 0 it is the plain text.
  const waiting = isLive ? 0 : store.waiting.length
  const toScore = waiting > 0 ? stringFormat(texts.scoringCount, waiting) : texts.scoringOnly
  return (
    <div className="ov-results__toolbar">
      <Button
        icon={showNames ? 'p-icon-eye-slash' : 'p-icon-eye'}
        text={showNames ? pollHideNames : pollShowNames}
        action={() => store.toggle('showNames')}
      />
      {!isLive && toggle('scoringOnly', 'p-icon-pencil', store.toggleScoring, toScore)}
      {store.hasRetries && toggle('retryQuota', 'p-icon-refresh')}
      {toggle('zoomed', 'p-icon-search-minus')}
      {toggle('showLegend', 'p-icon-info-circle')}
      {store.entity?.sectionId && (
        <Button
          icon="p-icon-user-group"
          text={texts.grouping}
          isLoading={store.isGrouping}
          action={store.makeGrouping}
        />
      )}
      <Button
        icon="p-icon-download"
        text={texts.export}
        action={() => download(AssessmentEngineService.exportAssessmentSummary(store.assessmentToken))}
      />
      <span className="ov-results__updated ov-muted">
        {texts.lastUpdated}
        {DateFormatter.format(store.loadedAt, 'MINUTE')}
      </span>
      {isLive && (
        <select
          className="form-control"
          aria-label={texts.refresh}
          value={store.refreshInterval}
          onChange={({ target }) => store.set({ refreshInterval: Number(target.value) })}
        >
          {REFRESH_SECONDS.map((seconds) => (
            <option key={seconds} value={seconds}>
              {stringFormat(texts.everySeconds, seconds)}
            </option>
          ))}
        </select>
      )}
    </div>
  )
})
