/*
 * Draws content that needs a subscription, by first asking the subscription services whether and
 * at which address it may open. The component loads those services through `guests` and hands them
 * to `retrievePreview`, which settles on either an address or a message. An address goes into a
 * copy of the model, which the usual view for the object type then draws. A message, a failure or
 * the time before the answer is shown in a plain card wrapper instead.
 */
import type { ComponentType, ReactNode } from 'react'
import type { SubscriptionInfo } from '#drive/services/DriveResource.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { MissingContent } from '#ui-kit/elements/states/MediaPlaceholder.tsx'
import { CardComponentWrapper, cardSizeIfUnsized } from '../card/CardComponentWrapper.tsx'
import { guests } from '../card/guests.ts'
import type { ViewProps } from '../card/ViewProps.ts'

interface SubscribedItem {
  resourceId?: string
  objectType?: string
  url?: string
  subscriptionInfo?: SubscriptionInfo
}

export interface SubscriptionServices {
  fetchSubscriptionInfo(resourceId: string): Promise<SubscriptionInfo | undefined>
  /** The address with a valid access token. */
  getSubscriptionURL(productId: SubscriptionInfo['productId'], url: string): Promise<string | undefined>
  /** The message for a status. */
  retrieve(status: string): ComponentType
  SubscriptionInstructions: ComponentType<{ itemData: SubscribedItem }>
}

interface SubscriptionProps extends ViewProps {
  itemData: SubscribedItem
  /**
   * Where it finds none, no address is asked for, as nothing could show it.
   */
  findView(objectType: unknown): ComponentType<ViewProps> | undefined
}

const { SUBSCRIPTION_STATUSES: STATUS, OBJECT_TYPES } = DRIVE_CONSTANTS

/** Paid content: its usual view at an address that the subscription opens, or the reason why not. */
export function CardSubscriptionPreview({ itemData, findView, ...view }: SubscriptionProps) {
  const { model } = view
  const View = findView(itemData.objectType)
  const { value, hasFailed } = useLoaded(`${itemData.resourceId} ${itemData.url}`, () =>
    guests.loadSubscriptions().then((services) => retrievePreview(services, itemData, Boolean(View))),
  )
  // Both the model and its blob are copied, so the lesson's own model keeps the address without a
  // token.
  if (View && value?.url) return <View {...view} model={{ ...model, blob: { ...model.blob, url: value.url } }} />
  return (
    <CardComponentWrapper view={view} measured={cardSizeIfUnsized(view)} className="ov-subscription-message">
      {hasFailed ? <MissingContent /> : value?.message}
    </CardComponentWrapper>
  )
}

async function retrievePreview(
  services: SubscriptionServices,
  item: SubscribedItem,
  hasView: boolean,
): Promise<{ url?: string; message?: ReactNode }> {
  const { resourceId, objectType, url = '' } = item
  // Info that came with the item saves the request. With neither info nor a resourceId the status
  // falls back to TEMP_UNAVAILABLE, as it does when the service finds nothing. A rejected request
  // isn't caught here and reaches `useLoaded`.
  const subscriptionInfo = item.subscriptionInfo ?? (resourceId ? await services.fetchSubscriptionInfo(resourceId) : {})
  const { status = STATUS.TEMP_UNAVAILABLE, productId } = subscriptionInfo ?? {}
  const tell = (about: string) => {
    const Message = services.retrieve(about)
    return { message: <Message /> }
  }
  if (status !== STATUS.ACTIVE) return tell(status)
  // Comes after the status check, so only an active subscription gets instructions. They receive
  // the info that was just fetched, which the item itself may lack.
  if (objectType === OBJECT_TYPES.LEARNINGPACK) {
    return { message: <services.SubscriptionInstructions itemData={{ ...item, subscriptionInfo }} /> }
  }
  const report = (error: unknown) => ErrorLog.error('CardSubscriptionPreview -> getSubscriptionURL', error)
  // A failure here is logged instead of thrown, so that the reader gets the message for
  // TEMP_UNAVAILABLE rather than the sign for missing content.
  const opened = hasView && (await services.getSubscriptionURL(productId, url).catch(report))
  return opened ? { url: opened } : tell(STATUS.TEMP_UNAVAILABLE)
}
