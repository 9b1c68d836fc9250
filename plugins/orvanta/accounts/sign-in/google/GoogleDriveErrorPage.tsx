/*
 * Explains a failed arrival from Google Drive and offers one button back to the landing page. The
 * address decides which text is shown, and the landing address is fetched only on the click.
 */
import { GoogleDriveAppService } from '#drive/google/GoogleDriveAppService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ExternalPage } from '../../ExternalPage.tsx'
import { FOLDER_NOT_FOUND, withFolder } from './googleRoutes.ts'

/** Tells whoever came from Google Drive that something is missing, and leads back to the start. */
export default function GoogleDriveErrorPage() {
  const { headerTxt, descriptionTxt, buttonTxt } = lang.google.errors.missingContent
  // The marker is part of the hash route, as in the builder page's way out for a lost folder, so
  // the full href is searched.
  const isFolderLost = location.href.includes(FOLDER_NOT_FOUND)
  return (
    <ExternalPage wrapperCls="google-drive-landing-page google-error" footerCls="internal">
      <EmptyState
        wrapperCls="p-icon-warning"
        title={`${headerTxt}!`}
        description={isFolderLost ? lang.google.builder.googleDriveEntry.googleFolderNotFound : descriptionTxt}
      >
        <Button buttonType={1} text={buttonTxt} action={goToLanding} />
      </EmptyState>
    </ExternalPage>
  )
}

async function goToLanding(): Promise<void> {
  try {
    // Replacing keeps this error page out of the history. If the lookup fails, the page stays and
    // the button can be pressed again.
    location.replace(withFolder(await GoogleDriveAppService.getGdriveLandingPage()))
  } catch {
    showError(lang.core.errors.serverError)
  }
}
