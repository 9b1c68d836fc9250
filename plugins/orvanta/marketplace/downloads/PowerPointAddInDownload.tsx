/*
 * Fills the shared download page for the PowerPoint add-in, with legal texts at its foot. Only the
 * two Windows links are passed on, so Windows is the one platform offered, and visitors on a Mac
 * get no button of their own at the top.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DesktopDownloadPage, PRODUCT, URL_KEYS } from './DesktopDownloadPage.tsx'
import { DownloadLinkService } from './DownloadLinkService.ts'

const PICTURES = './media/ui-home/download-powerpoint'

export default function PowerPointAddInDownload() {
  // Undefined until the answer comes; the page then shows no buttons, and isLoaded holds back the
  // notice that there are no downloads.
  const { value: links } = useLoaded('powerpoint', DownloadLinkService.getPowerPointLinks)
  const { marquee, systemReqs, info, legal } = lang.powerpoint
  return (
    <DesktopDownloadPage
      product={PRODUCT.POWER_POINT}
      wrapperCls="powerpoint"
      marqueeImage={`${PICTURES}/powerpoint-icon.png`}
      marqueeHeaderText={marquee.headerText}
      marqueeListHeader={systemReqs.title}
      marqueeListItems={[systemReqs.os, systemReqs.app]}
      infoSectionImage={`${PICTURES}/powerpoint-screenshot.png`}
      infoSectionContent={
        <>
          <h2>{info.title}</h2>
          <img className="mobile-img-placeholder screens" src={`${PICTURES}/powerpoint-screenshot.png`} alt="" />
          <p>{info.paragraph1}</p>
        </>
      }
      legalText={
        <>
          <p>{legal.paragraph1}</p>
          <p>{legal.paragraph2}</p>
        </>
      }
      isLoaded={Boolean(links)}
      platformWindows32Link={links?.[URL_KEYS.WIN32]}
      platformWindows64Link={links?.[URL_KEYS.WIN64]}
      trackingEventId="ppt-download"
    />
  )
}
