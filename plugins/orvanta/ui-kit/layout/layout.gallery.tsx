/*
 * Builds a record of samples, keyed by component name, that shows each layout with a little
 * made-up content. Most samples are plain functions returning fixed markup; the ones with
 * something to open keep that state in their own hooks and pass it down as properties. Where a
 * sample is given `log`, calling it with a callback's name yields the handler that is passed to
 * the layout. Parts are mostly assigned to their places by a `layoutRole` taken from the layout's
 * own `LAYOUT`.
 */
import { useState } from 'react'
import { Button } from '../elements/buttons/Button.tsx'
import type { Gallery } from '../gallery/gallery.ts'
import { DivContainer } from './DivContainer.tsx'
import { ElementSection } from './ElementSection.tsx'
import { ExpandablePanel } from './ExpandablePanel.tsx'
import {
  ModuleContainer as ColumnRoleLayout,
  ModuleContainer,
  ModuleContainer as TwoPaneModuleLayout,
} from './ModuleContainer.tsx'
import { OffCanvasPage } from './OffCanvasPage.tsx'
import { OpenClassPanel, OpenClassPanelHeader, OpenClassPanelLayout } from './OpenClassPanelLayout.tsx'
import { PageOverlay } from './PageOverlay.tsx'
import { ProfileBanner } from './ProfileBanner.tsx'
import { Resizer } from './Resizer.tsx'
import { StageLayout } from './StageLayout.tsx'
import { ThreeColumnLayout } from './ThreeColumnLayout.tsx'
import { ThreeColumnModulePage } from './ThreeColumnModulePage.tsx'
import { TwoColumnLayout } from './TwoColumnLayout.tsx'

/**
 * The samples use this one block for their parts, since it accepts a `layoutRole` beside its
 * ordinary properties.
 */
const Part = DivContainer
/**
 * Reading the roles from the components keeps the samples in step when the value of a role
 * changes.
 */
const { HEADER, MODULE, OFF_CANVAS_LEFT, OFF_CANVAS_RIGHT } = OffCanvasPage.LAYOUT
const { TOOLBAR, STAGE, CAROUSEL } = StageLayout.LAYOUT
const { PRIMARY, SECONDARY } = ModuleContainer.LAYOUT

/**
 * Gives the page a fixed entity in place of a request. The two overrides below are fields, so they
 * are set only once the base constructor has returned; code in that constructor could not reach
 * them.
 */
class RubricPage extends ThreeColumnModulePage {
  override fetchEntity = async () => ({ id: 'r1', name: 'Essay rubric' })
  /**
   * Hands the current entity straight back to `setEntity`, so saving works without any storage
   * behind it.
   */
  override savePendingChanges = async () => this.setEntity(this.state.entity)
  override renderModule() {
    // Marks the page as modified without changing the entity, which is enough to try out the state
    // with pending changes.
    return <Button text="Change it" action={() => this.setState({ isModified: true })} />
  }
}

/**
 * Returns a component rather than an element, because it runs while the module loads and hooks may
 * only run during rendering. The three names it is called with are one and the same component, so
 * the three samples differ only in their keys.
 */
const twoPanes = (Layout: typeof ModuleContainer): Gallery[string] =>
  function ModuleSample({ log }) {
    // Only the button changes this. A click on the overlay is logged and leaves the pane as it is.
    const [isOpen, setOpen] = useState(true)
    return (
      <>
        <Button text={isOpen ? 'Hide the pane' : 'Show the pane'} action={() => setOpen(!isOpen)} />
        <div className="gallery-frame">
          <Layout showCollapsible={isOpen} handlePrimaryColOverlayDidClick={log('handlePrimaryColOverlayDidClick')}>
            <Part layoutRole={PRIMARY}>Primary</Part>
            <Part layoutRole={SECONDARY}>Secondary</Part>
          </Layout>
        </div>
      </>
    )
  }

const gallery: Gallery = {
  OffCanvasPage: function OffCanvasPageSample({ log }) {
    // One value serves both canvases, so they can't be asked to show together: 'secondary' makes
    // `showSecondaryCanvas` true and `showPrimaryCanvas` false, and undefined makes both false.
    const [open, setOpen] = useState<string>()
    const handleOverlayDidClick = (isOpen: boolean, position: string) => {
      log('onCanvasOverlayDidClick')(isOpen, position)
      // The sample owns the open state, so it has to clear it here for both show flags to become
      // false again.
      setOpen(undefined)
    }
    return (
      <div className="gallery-frame">
        <OffCanvasPage
          hasOffCanvasPrimary
          hasOffCanvasSecondary
          showPrimaryCanvas={open === 'primary'}
          showSecondaryCanvas={open === 'secondary'}
          onCanvasOverlayDidClick={handleOverlayDidClick}
        >
          <Part layoutRole={HEADER} className="header-container secondary">
            <Button text="Classes" action={() => setOpen('primary')} />
            <Button text="Details" action={() => setOpen('secondary')} />
          </Part>
          <Part layoutRole={MODULE}>The page</Part>
          <Part layoutRole={OFF_CANVAS_LEFT}>Classes</Part>
          <Part layoutRole={OFF_CANVAS_RIGHT}>Details</Part>
        </OffCanvasPage>
      </div>
    )
  },
  StageLayout: () => (
    <div className="gallery-frame">
      <StageLayout>
        <Part layoutRole={STAGE}>Stage</Part>
        <Part layoutRole={CAROUSEL} className="ov-card">
          Cards
        </Part>
        <Part layoutRole={TOOLBAR} className="ov-tools-bar">
          Tools
        </Part>
      </StageLayout>
    </div>
  ),
  // This panel takes its contents through named properties, not through children with roles.
  OpenClassPanelLayout: () => (
    <OpenClassPanelLayout
      wrapperCls="gallery-wide"
      ActionsLeft={<Button text="Back" />}
      Title={<h3>Class 7B</h3>}
      BodyUI="24 students"
    />
  ),
  OpenClassPanel: () => <OpenClassPanel wrapperCls="gallery-wide" BodyUI="Without a header" />,
  OpenClassPanelHeader: () => (
    <OpenClassPanelHeader
      wrapperCls="gallery-wide"
      Title={<h3>In the middle</h3>}
      ActionsRight={<Button text="Done" />}
    />
  ),
  ExpandablePanel: () => <ExpandablePanel wrapperCls="gallery-wide">A panel that can fill the screen</ExpandablePanel>,
  ModuleContainer: twoPanes(ModuleContainer),
  ColumnRoleLayout: twoPanes(ColumnRoleLayout),
  TwoPaneModuleLayout: twoPanes(TwoPaneModuleLayout),
  // The tertiary part stands before the secondary one here; the role on each part says which
  // column it is meant for.
  ThreeColumnLayout: ({ log }) => (
    <ThreeColumnLayout
      wrapperCls="gallery-wide"
      leftColTriggerIcon="p-icon-filter"
      leftColTriggerText="Filter"
      leftColTriggerTextAlt="Close the filter"
      promiseTertiaryDidToggle={log('promiseTertiaryDidToggle')}
    >
      <Part layoutRole={ThreeColumnLayout.LAYOUT.PRIMARY}>Primary</Part>
      <Part layoutRole={ThreeColumnLayout.LAYOUT.TERTIARY}>Tertiary</Part>
      <Part layoutRole={ThreeColumnLayout.LAYOUT.SECONDARY}>Secondary</Part>
    </ThreeColumnLayout>
  ),
  // Goes through the subclass above, which supplies the entity and the module's content.
  ThreeColumnModulePage: () => (
    <div className="gallery-frame">
      <RubricPage headerText="Rubric Builder" />
    </div>
  ),
  PageOverlay: ({ log }) => (
    <div className="gallery-frame">
      <PageOverlay onOverlayDidClick={log('onOverlayDidClick')} />
    </div>
  ),
  // The modifier makes the size depend on the width alone: a width of 800 gives 200 by 120,
  // whatever the height. The card has a fixed size of its own, so the scaling can be seen.
  Resizer: () => (
    <Resizer modifier={({ width }) => ({ width: width / 4, height: 120 })}>
      <div className="ov-card" style={{ width: 160, height: 90 }}>
        Scaled
      </div>
    </Resizer>
  ),
  ElementSection: () => (
    <>
      <ElementSection>With padding</ElementSection>
      <ElementSection padding={false}>Without</ElementSection>
    </>
  ),
  ProfileBanner: () => (
    <ProfileBanner wrapperCls="gallery-wide" isPublisher bgColor="#cdc0e6">
      A publisher
    </ProfileBanner>
  ),
  // Unlike the samples with roles, this one goes by position: the first child becomes the menu and
  // the second the content. Swapping them would swap the columns, and a third would not be shown.
  TwoColumnLayout: () => (
    <TwoColumnLayout>
      <p>Menu</p>
      <p>Content</p>
    </TwoColumnLayout>
  ),
  DivContainer: () => <DivContainer className={['ov-card', { 'ov-muted': true }]}>A plain block</DivContainer>,
}

export default gallery
