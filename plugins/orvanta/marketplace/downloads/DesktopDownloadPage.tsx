/*
 * Lays out a download page from texts, pictures and links that its caller supplies. The links are
 * first turned into a list of platforms that have something to offer; the visitor's own comes at
 * the top, and the full list follows below. Pressing a button, or choosing a version from its
 * menu, hands a link back to the page, which loads it in a hidden frame so that the visitor stays
 * where they are.
 */
import './downloads.css'
import clsx from 'clsx'
import { type ReactNode, useState } from 'react'
import { namesOf } from '#foundation/constants/namesOf.ts'
import { lang } from '#foundation/locale/lang.ts'
import { DOWNLOAD_HELP_URL } from '#foundation/rest/deployment.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { ButtonGroupDropdown } from '#ui-kit/elements/buttons/ButtonGroupDropdown.tsx'
import { detectPlatform, PLATFORM, PLATFORM_VERSION, type Platform, withTimeStamp } from './platforms.ts'

export const PRODUCT = namesOf('POWER_POINT', 'ORVANTA_DESKTOP')
/**
 * The values are field names in the server's answer, by which the callers pick out their links.
 */
export const URL_KEYS = {
  WIN32: 'win32Url',
  WIN64: 'win64Url',
  LINUX32: 'lin32Url',
  LINUX64: 'lin64Url',
  MAC: 'macUrl',
} as const

/**
 * A link left out takes its version off the page, and a platform without versions gets no button.
 */
export interface DesktopDownloadPageProps {
  product: keyof typeof PRODUCT
  wrapperCls?: string
  marqueeImage: string
  marqueeHeaderText: string
  marqueeListHeader: string
  /**
   * The texts serve as React keys too, so no two may be the same.
   */
  marqueeListItems: readonly string[]
  marqueeHelpLinkText?: string
  marqueeHelpLinkHref?: string
  infoSectionContent?: ReactNode
  infoSectionImage: string
  platformMacLink?: string
  platformWindows32Link?: string
  platformWindows64Link?: string
  platformLinux32Link?: string
  platformLinux64Link?: string
  /** The links have come or failed, so what is missing stays missing. */
  isLoaded?: boolean
  legalText?: ReactNode
  trackingEventId: string
}

/**
 * One platform's button: downloadFor is its title at the top of the page, name its title in the
 * full list.
 */
interface Download {
  platform: Platform
  name: string
  downloadFor: string
  icon: string
  /** Only those that have a link. */
  versions: { version: string; link: string; text?: string }[]
}

/** Offers a program for the visitor's platform, then for all that it is there for, and tells what it does. */
export function DesktopDownloadPage(props: DesktopDownloadPageProps) {
  const { marqueeHelpLinkText = lang.download.marquee.supportLink, marqueeHelpLinkHref = DOWNLOAD_HELP_URL } = props
  // Addresses asked for so far, each with a frame of its own. Earlier ones stay in the list, since
  // dropping one would remove its frame. The time stamp gives a second press on the same link a
  // new key, and so a new frame.
  const [downloadFrames, setDownloadFrames] = useState<string[]>([])
  const texts = lang.download.downloadLinks
  const platform = detectPlatform(navigator)
  const downloads = listDownloads(props)
  // Nothing if the visitor's platform is unknown or has no link: on a Mac, a page with only
  // Windows links shows just the full list.
  const own = downloads.find((download) => download.platform === platform)
  // Phones, tablets and unknown platforms see the buttons but can't press them. On a computer all
  // work, so a Mac user can fetch the Windows program.
  const buttonOf = (download: Download, title: string) => (
    <PlatformButton
      key={download.platform}
      {...{ download, title, trackingEventId: props.trackingEventId }}
      disabled={!platform || platform === PLATFORM.IOS || platform === PLATFORM.ANDROID}
      onDownload={(link) => setDownloadFrames([...downloadFrames, withTimeStamp(link, Date.now())])}
    />
  )
  return (
    <div className={clsx('ov-download-pg', props.wrapperCls)}>
      <section className="ov-download-pg__marquee">
        <div>
          <h1>{props.marqueeHeaderText}</h1>
          {own && buttonOf(own, own.downloadFor)}
          {props.isLoaded && downloads.length === 0 && <p className="alert">{texts.none}</p>}
          <h2>{props.marqueeListHeader}</h2>
          <ul>
            {props.marqueeListItems.map((item) => (
              <li key={item}>{item}</li>
            ))}
          </ul>
          <p>
            <a href={marqueeHelpLinkHref} target="_blank" rel="noreferrer">
              <b>{marqueeHelpLinkText}</b>
            </a>
          </p>
        </div>
        <div className="ov-download-pg__picture" style={{ backgroundImage: cssUrl(props.marqueeImage) }} />
      </section>
      {downloads.length > 0 && (
        <section className="ov-download-pg__downloads ov-card">
          <h2>{texts.title}</h2>
          {downloads.map((download) => buttonOf(download, download.name))}
        </section>
      )}
      <section className="ov-download-pg__info">
        <div className="ov-download-pg__picture" style={{ backgroundImage: cssUrl(props.infoSectionImage) }} />
        {props.infoSectionContent && <div>{props.infoSectionContent}</div>}
      </section>
      {props.legalText && <section className="ov-download-pg__legal">{props.legalText}</section>}
      {downloadFrames.map((address) => (
        <iframe key={address} title={texts.title} src={address} hidden width={0} height={0} />
      ))}
    </div>
  )
}

interface PlatformButtonProps {
  download: Download
  title: string
  disabled: boolean
  trackingEventId: string
  onDownload: (link: string) => void
}

function PlatformButton({ download, title, disabled, trackingEventId, onDownload }: PlatformButtonProps) {
  const { platform, icon, versions } = download
  // A Mac has one version at most, so its button downloads at once. The others open a menu even
  // for a single version. Platforms without versions never get here, so versions[0] is there.
  const only = platform === PLATFORM.MAC ? versions[0] : undefined
  // The link travels as the option's action and comes back through onSelect. Each option carries
  // its own tracking id, which is why the button gets one only when it has no menu.
  const options = versions.map(({ version, link, text }) => ({
    key: version,
    text,
    action: link,
    trackingMetadata: {
      'data-click-event-id': trackingEventId,
      'data-platform-version': version,
      'data-platform': platform,
    },
  }))
  return (
    <ButtonGroupDropdown
      title={title}
      buttonCls="button-primary mod-large"
      textCls="ov-download-pg-dl-button-text"
      iconCls={`${icon} p-icon-download`}
      disabled={disabled}
      hasCaret={!only}
      options={only ? [] : options}
      trackingEventId={only && trackingEventId}
      trackingMetadata={{ 'data-platform': platform }}
      onClick={() => only && onDownload(only.link)}
      onSelect={({ action }) => onDownload(String(action))}
    />
  )
}

/**
 * The order here is the order on the page: Mac, Windows, Linux, with 64-bit before 32-bit.
 */
function listDownloads(props: DesktopDownloadPageProps): Download[] {
  const { platforms, downloadLinks } = lang.download
  const { mac, windows, linux } = downloadLinks
  const { MAC, WIN32, WIN64, LINUX32, LINUX64 } = PLATFORM_VERSION
  // Only the names of the Windows versions depend on the product; generic ones step in where it
  // has none.
  const ofWindows =
    { ORVANTA_DESKTOP: windows.orVantaDesktop, POWER_POINT: windows.powerPoint }[props.product] ?? windows.generic
  // A list of one or none, so that spreading it adds nothing for a missing or empty link.
  const versionOf = (version: string, link?: string, text?: string) => (link ? [{ version, link, text }] : [])
  const all: Download[] = [
    {
      ...{ platform: PLATFORM.MAC, name: platforms.mac, downloadFor: mac.downloadFor, icon: 'p-icon-apple' },
      versions: versionOf(MAC, props.platformMacLink),
    },
    {
      ...{
        platform: PLATFORM.WINDOWS,
        name: platforms.windows,
        downloadFor: windows.downloadFor,
        icon: 'p-icon-windows',
      },
      versions: [
        ...versionOf(WIN64, props.platformWindows64Link, ofWindows.platform1),
        ...versionOf(WIN32, props.platformWindows32Link, ofWindows.platform2),
      ],
    },
    {
      ...{ platform: PLATFORM.LINUX, name: platforms.linux, downloadFor: linux.downloadFor, icon: 'p-icon-linux' },
      versions: [
        ...versionOf(LINUX64, props.platformLinux64Link, linux.platform1),
        ...versionOf(LINUX32, props.platformLinux32Link, linux.platform2),
      ],
    },
  ]
  return all.filter(({ versions }) => versions.length > 0)
}
