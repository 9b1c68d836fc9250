/*
 * Offers samples of the header's elements to the gallery page, which finds them through the
 * default export and uses each key as the section's name. Samples that take log turn it into
 * callbacks, whose calls then appear under their section.
 */
import { FileTitle } from '../elements/builder-header/FileTitle.tsx'
import { Button } from '../elements/buttons/Button.tsx'
import type { Gallery } from '../gallery/gallery.ts'
import { DivContainer } from '../layout/DivContainer.tsx'
import logo from '../styles/logo-orvanta.svg?url'
import { ExitButton } from './ExitButton.tsx'
import { GlobalLogo } from './GlobalLogo.tsx'
import { LogoContainer } from './LogoContainer.tsx'
import { NetworkCheckIndicator } from './NetworkCheckIndicator.tsx'
import { SecondaryHeader } from './SecondaryHeader.tsx'

const { LOGO, TITLE, PRIMARY, SECONDARY } = SecondaryHeader.LAYOUT

const gallery: Gallery = {
  // showPrimaryCanvas isn't given and stays false, so each press of the menu button logs
  // onNavIconDidClick(true).
  SecondaryHeader: ({ log }) => (
    <div className="gallery-wide">
      <SecondaryHeader hasOffCanvasPrimary onNavIconDidClick={log('onNavIconDidClick')}>
        <LogoContainer layoutRole={LOGO} text="Orvanta" />
        <FileTitle layoutRole={TITLE} text="Angles in a triangle" />
        <DivContainer layoutRole={SECONDARY}>
          <Button buttonType={3} text="Back" />
        </DivContainer>
        <DivContainer layoutRole={PRIMARY}>
          <Button buttonType={1} text="Present" />
        </DivContainer>
      </SecondaryHeader>
    </div>
  ),
  ExitButton: ({ log }) => (
    <>
      <ExitButton
        onClick={() => {
          // log only makes the callback; the second pair of brackets calls it, which writes
          // "onClick()".
          log('onClick')()
          // ExitButton stays on the page when its owner's promise is rejected. One that succeeded
          // would leave the gallery.
          return Promise.reject(new Error('The owner wants to stay'))
        }}
      />
      <ExitButton text="Leave" exitDisabled />
    </>
  ),
  LogoContainer: () => <LogoContainer text="Orvanta" />,
  // With disable a click does nothing, where it would otherwise go to the home route.
  GlobalLogo: () => <GlobalLogo imgSrc={logo} altText="Orvanta" disable />,
  // Sends real requests once it is mounted and stays hidden on a good connection, so the text
  // explains the empty place.
  NetworkCheckIndicator: () => (
    <>
      <NetworkCheckIndicator />
      <p className="ov-muted">Appears while the school’s server answers slowly.</p>
    </>
  ),
}

export default gallery
