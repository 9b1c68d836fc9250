/*
 * Fills the shared download page with the texts, pictures and links of the desktop program. The
 * links are fetched when the page is drawn, so it first shows without download buttons and gains
 * them when the answer comes. No Linux links are passed on, so only Mac and Windows can be
 * offered.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DesktopDownloadPage, PRODUCT, URL_KEYS } from './DesktopDownloadPage.tsx'
import { DownloadLinkService } from './DownloadLinkService.ts'

const PICTURES = './media/ui-home/download-desktop'

export default function DesktopClientDownload() {
  const { value: links } = useLoaded('desktop', DownloadLinkService.getDesktopLinks)
  const { marquee, systemReqs, info } = lang.ovdesktop
  // Whatever info holds besides its title becomes a bullet, in the order of its keys, so a text
  // added there shows up in the list.
  const { title, ...bullets } = info
  return (
    <DesktopDownloadPage
      product={PRODUCT.ORVANTA_DESKTOP}
      wrapperCls="ovdesktop"
      marqueeImage={`${PICTURES}/wheel.png`}
      marqueeHeaderText={marquee.headerText}
      marqueeListHeader={systemReqs.title}
      marqueeListItems={[systemReqs.os, systemReqs.processor, systemReqs.memory, systemReqs.storage]}
      infoSectionImage={`${PICTURES}/screens.png`}
      infoSectionContent={
        <>
          <h2>{title}</h2>
          <img className="mobile-img-placeholder screens" src={`${PICTURES}/screens.png`} alt="" />
          <ul className="ov-download-pg-features-list has-hero-image">
            {Object.entries(bullets).map(([key, text]) => (
              <li key={key}>{text}</li>
            ))}
          </ul>
        </>
      }
      isLoaded={Boolean(links)}
      platformMacLink={links?.[URL_KEYS.MAC]}
      platformWindows32Link={links?.[URL_KEYS.WIN32]}
      platformWindows64Link={links?.[URL_KEYS.WIN64]}
      trackingEventId="ovd-download"
    />
  )
}
