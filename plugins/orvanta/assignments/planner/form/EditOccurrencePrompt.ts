import { CloseableConfirmationWidget } from '#ui-kit/legacy/windows/CloseableConfirmationWidget.tsx'

export type Reach = 'occurrence' | 'series'

/** Asks whether a change, or a deletion, is meant for one occurrence or for its whole series. */
export class EditOccurrencePrompt extends CloseableConfirmationWidget {
  override init(options: { title?: string; isDeleting?: boolean }): void {
    const { label, editSeries, deleteSeries } = this.lang.drive.details.actions.event
    const [title, warningMsg, primaryActionButtonTxt, secondaryActionButtonTxt] = options.isDeleting
      ? [label.deleteEvent, deleteSeries, label.deleteOccurrence, label.deleteSeries]
      : [label.edit, editSeries, label.editOccurrence, label.editSeries]
    super.init({ title, warningMsg, primaryActionButtonTxt, secondaryActionButtonTxt, isFinal: options.isDeleting })
  }

  /** Nothing when the user has given up. */
  async ask(): Promise<Reach | undefined> {
    const reach = await new Promise<Reach | undefined>((resolve) => {
      this.bind(this.EVENTS.PRIMARY_BUTTON_CLICKED, () => resolve('occurrence'))
      this.bind(this.EVENTS.SECONDARY_BUTTON_CLICKED, () => resolve('series'))
      this.bind(this.EVENTS.DISPOSE, () => resolve(undefined))
      this.show()
    })
    this.destroy()
    return reach
  }
}
