/*
 * Lets a staff member pick a kind of content, name it and create it in a Google folder. The page
 * first loads the kinds on offer: null sends the visitor to the landing page, a failure offers a
 * retry, and a list mounts the form. The form then posts the entry and moves on to the builder of
 * what was made. A refusal either leads to another route or is explained in the form.
 */
import './google.css'
import { type FormEvent, useState } from 'react'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import { GOOGLE_DRIVE_APP_CONSTANTS } from '#drive/google/GOOGLE_DRIVE_APP_CONSTANTS.ts'
import { GoogleDriveAppService } from '#drive/google/GoogleDriveAppService.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { Redirect } from '#foundation/routing/Redirect.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { MARKET_LABELS } from '#marketplace/orders/MARKET_LABELS.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ExternalPage } from '../../ExternalPage.tsx'
import { explainRefusal } from '../../passwords/explainRefusal.ts'
import { FormError } from '../../passwords/FormError.tsx'
import { FOLDER_NOT_FOUND, readFolderId, withFolder } from './googleRoutes.ts'
import { UserEmailPreview } from './UserEmailPreview.tsx'

/** Where a refusal leads that this page can do nothing about. */
const WAYS_OUT: Record<string, string> = {
  [GOOGLE_DRIVE_APP_CONSTANTS.GOOGLE_FOLDER_NOT_FOUND]: `${ROUTES.GOOGLE_ERROR}/${FOLDER_NOT_FOUND}`,
  'error.invalid.oauthAccessToken': ROUTES.GOOGLE_LANDING,
}

/** What can be made; null without a sign-in that reaches the Google drive. */
async function loadActions(): Promise<string[] | null> {
  // The staff check comes first, so nobody else causes a token request. Null means no usable
  // sign-in, which is not the same as an empty list: null redirects, while an empty list still
  // shows the form.
  if (!UserStore.isStaff() || !(await GoogleDriveAppService.hasValidGoogleAccessToken())) return null
  return GoogleDriveAppService.getSupportedDriveTypes()
}

/** Makes a lesson, an assessment or an activity in a Google folder, and opens its builder. */
export default function GoogleBuilderPage() {
  const { value: actionList, hasFailed, failure, reload } = useLoaded('kinds', loadActions)
  // The strict comparison matters, because a value that is merely not there yet has to reach the
  // spinner below and not the redirect.
  if (actionList === null) return <Redirect to={`/${withFolder(ROUTES.GOOGLE_LANDING)}`} />
  return (
    <ExternalPage wrapperCls="mod-wide" footerCls="internal">
      <h1>{lang.google.builder.heading}</h1>
      {hasFailed && <ListFailure failure={failure} onRetry={reload} />}
      {actionList ? <CreateForm actionList={actionList} /> : !hasFailed && <LoadingSpinner />}
      {UserStore.isAuthenticated() && <UserEmailPreview />}
    </ExternalPage>
  )
}

/**
 * Mounted only once the list is there, which lets the first kind serve as the initial selection.
 * With an empty list nothing is selected, so the button stays disabled and a submit returns early.
 */
function CreateForm({ actionList }: { actionList: string[] }) {
  const texts = lang.google.builder
  const [selectedBuilder, setSelectedBuilder] = useState(actionList[0])
  const [name, setName] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  const [problem, setProblem] = useState<string>()
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    // A second submit during the request would create a second entry.
    if (isBusy || !selectedBuilder) return
    setIsBusy(true)
    try {
      const entry = { objectType: selectedBuilder, name, googleFolderId: readFolderId() }
      const { id = '', objectId } = await GoogleDriveAppService.createGoogleDriveEntry(entry)
      // A kind for which builderRouteOf gives no route opens the drive page. isBusy stays true
      // after a success, so the form cannot be sent again while the route changes.
      AppRouter.navigate(builderRouteOf({ id, objectId, objectType: selectedBuilder }) ?? ROUTES.DRIVE_PAGE)
    } catch (failure) {
      // Only the first error key decides. For example, 'error.invalid.oauthAccessToken' leads to
      // the landing page, while a failure without keys looks up '' and finds no way out.
      const wayOut = WAYS_OUT[errorKeysOf(failure)[0] ?? '']
      if (wayOut) AppRouter.replace(withFolder(wayOut))
      // Runs after a redirect too, so the form is usable again even if it stays on screen.
      setProblem(explainRefusal(failure))
      setIsBusy(false)
    }
  }
  return (
    <form className="ov-account-form" noValidate onSubmit={handleSubmit}>
      {actionList.map((type) => (
        <BuilderPreview
          key={type}
          type={type}
          isSelected={type === selectedBuilder}
          onSelect={() => setSelectedBuilder(type)}
        />
      ))}
      <TextField label={texts.nameLbl} required maxLength={255} value={name} onChange={setName} />
      <FormError text={problem} />
      <Button
        buttonType={1}
        type="submit"
        text={texts.createBtn}
        disabled={!selectedBuilder || name.trim() === ''}
        isLoading={isBusy}
      />
    </form>
  )
}

function BuilderPreview({ type, isSelected, onSelect }: { type: string; isSelected: boolean; onSelect: () => void }) {
  // Widened to string keys because the kinds come from the server as plain strings. A kind without
  // a description simply renders none.
  const descriptions: Record<string, string> = lang.google.builder.descriptions
  // Inside a form a button submits by default, so type="button" is what keeps choosing a kind from
  // creating the entry.
  return (
    <button
      type="button"
      className="builder-preview-page-container ov-account-choice"
      aria-pressed={isSelected}
      onClick={onSelect}
    >
      <img
        className="builder-preview-image"
        src={`images/builders/${type.toLowerCase()}.svg`}
        alt=""
        width={96}
        height={72}
      />
      <span className="builder-preview-description">
        <b>{MARKET_LABELS.ITEM_TYPE_LABEL[type]}</b> <span className="ov-muted">{descriptions[type]}</span>
      </span>
    </button>
  )
}
