/*
 * Shows the form that belongs to the activity's type, above it the problems found by the last
 * failed check, and in preview the game instead. The panel keeps no copy of the activity: edits go
 * up through onBlobChange and come back as a new entity. The page calls two methods through its
 * ref: validate before a preview or delivery, and imageResponse once a picture is chosen. The
 * latter answers the callback which the form left behind when it asked.
 */
import { createRef, type ReactNode, Suspense } from 'react'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { getGameIconUrl, getGameTypeDescription, getGameTypeTitle } from '../../document/gameTypes.ts'
import { findProblems } from '../../document/isValidPlayerData.ts'
import type { ActivityProblem, BuilderBlob } from '../../document/LearningActivity.ts'
import type { BuilderAction } from '../BUILDER_ACTION.ts'
import { findForm } from '../forms/FORMS.ts'
import type { ActivityForm } from './ActivityHome.ts'
import { ActivityPreview } from './ActivityPreview.tsx'

export interface ActivityDesignerPanelProps {
  entity: ActivityForm
  actionType?: BuilderAction
  isPreview: boolean
  onPreviewExit: () => unknown
  layoutRole?: string
  onBlobChange: (changes: BuilderBlob, isModified?: boolean) => void
  onToolbarActionDidClick: (action: BuilderAction) => unknown
}

interface State {
  /** The type whose check has failed: it is repeated at each change, until nothing is left. */
  checkedType?: string
  problems?: ActivityProblem[]
}

/**
 * One shared array keeps the problems prop the same value from draw to draw, where a fresh []
 * would differ each time.
 */
const NO_PROBLEMS: ActivityProblem[] = []

/** The form of the activity's game, with what keeps it from being played; or the game itself. */
export class ActivityDesignerPanel extends BaseComponent<ActivityDesignerPanelProps, State> {
  private readonly alert = createRef<HTMLDivElement>()
  /**
   * The form's callback for the picture it waits for. A second request before an answer replaces
   * the first.
   */
  private onPicked?: (id: string) => void

  /**
   * React runs this at new props as well as after setState, so the list shrinks while the user
   * mends the form. With problems left, checkedType isn't returned and keeps its value; with none,
   * or after a change of type, it is cleared, and later mistakes stay quiet until validate is
   * called again.
   */
  static getDerivedStateFromProps({ entity }: ActivityDesignerPanelProps, { checkedType }: State): State {
    const problems = checkedType && checkedType === entity.type ? findProblems(entity.type, entity.blob) : []
    return problems.length > 0 ? { problems } : { problems: NO_PROBLEMS, checkedType: undefined }
  }

  /** Whether it can be played. If not, the reasons are shown. */
  validate(): boolean {
    const { type, blob } = this.props.entity
    if (findProblems(type, blob).length === 0) return true
    // Only the type is stored; getDerivedStateFromProps works out the problems from it. The focus
    // has to wait for the callback, because the alert isn't in the page until the problems are
    // drawn.
    this.setState({ checkedType: type }, () => this.alert.current?.focus())
    return false
  }

  /** Hands a picture to the form that has asked for one. */
  imageResponse(id: string): void {
    this.onPicked?.(id)
    this.onPicked = undefined
  }

  override render(): ReactNode {
    const { entity, actionType, isPreview, onPreviewExit, onBlobChange, onToolbarActionDidClick } = this.props
    const { problems = NO_PROBLEMS } = this.state
    const { type = '', blob = {} } = entity
    // A type without a form still gets the heading and the button for changing it, but a notice in
    // place of the description and no form below.
    const Form = findForm(type)?.Form
    // Remembers the callback before reporting the action, so that it is in place whenever the
    // picture comes.
    const request = (action: BuilderAction) => (onPicked: (id: string) => void) => {
      this.onPicked = onPicked
      onToolbarActionDidClick(action)
    }
    return (
      <>
        {isPreview && <ActivityPreview entity={entity} onExit={onPreviewExit} />}
        {/* It stays during the preview, with its place and what is half typed. */}
        <div className="ov-activity-designer" hidden={isPreview}>
          <div className="ov-activity-designer__game">
            <img className="ov-game-icon" src={getGameIconUrl(type)} alt="" />
            <div>
              <h2>{getGameTypeTitle(type) || lang.activity.builder.header}</h2>
              <p>{Form ? getGameTypeDescription(type) : lang.activity.messages.activityNotSupported}</p>
            </div>
            <Button
              icon="p-icon-th-large"
              text={lang.activityBuilder.builderHeader.menu.changeActivityTypeButtonLabel}
              action={() => onToolbarActionDidClick('CHANGE_ACTIVITY_TYPE')}
            />
          </div>
          {problems.length > 0 && (
            <div
              ref={this.alert}
              className="alert alert-danger ov-activity-designer__problems"
              role="alert"
              tabIndex={-1}
            >
              <span className="p-icon-exclamation" aria-hidden />
              <div>
                <strong>{lang.activity.builder.designer.problems}</strong>
                <ul>
                  {[...new Set(problems.map(({ message }) => message))].map((message) => (
                    <li key={message}>{message}</li>
                  ))}
                </ul>
              </div>
            </div>
          )}
          <Suspense>
            {Form && (
              <Form
                key={type}
                {...{ type, blob, problems }}
                currentAction={actionType}
                onChange={onBlobChange}
                onRequestImage={request('IMAGE')}
                onRequestActivityImage={request('ACTIVITY_IMAGE')}
              />
            )}
          </Suspense>
        </div>
      </>
    )
  }
}
