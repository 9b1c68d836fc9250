/*
 * Lists the background pictures by scene, together with thumbnails for the themes. Everything is
 * derived from two tables: LIBRARY_SCENES gives each image its id and file names, and THEME_NAMES
 * gives the theme thumbnails. A scene added to the first table thus appears among the images
 * without further work. Changing an id changes the file names too, and activities that stored the
 * old id would no longer match an entry.
 */
import { THEME_NAMES } from './THEME_COLORS.ts'

/**
 * Ends in a slash, so a file name can be appended directly.
 */
const PATH = 'images/activities/library/'

/** Activities store these ids. */
export const LIBRARY_SCENES = {
  beach: '818cfa95-7cbd-499c-b2f5-365b3e5e441d',
  reef: 'f7296031-41e7-470b-8777-8c9de6ae0b24',
  pond: '25c0559b-257f-43ec-8250-96802ea43f0a',
  jungle: '7d5bc81e-1702-4f27-a264-c37278aa6f54',
  savanna: 'eac6530c-c4a5-4075-b42b-e3222c101e6f',
  farm: '6a95e4bf-f22a-4699-8048-e781a4fe77a2',
  orchard: '4faa7f15-1e22-4618-bd02-c42ab5289efb',
  garden: '250c48bd-34eb-4d32-a9ed-e5d4a7ab8955',
  forest: 'c97b27b9-bc7c-4da5-a0d6-e479694c10ce',
  autumn: 'fac82f47-5ecd-42ad-a074-cb2f8f42eb43',
  snow: '5356148f-6c94-48e3-97d2-97bf2b99b0a6',
  polarIce: '9585a815-8372-46db-921d-2d0674c231a5',
  mountains: '0daf7a01-ed29-477a-8856-64950bfc84fb',
  volcano: '023fed6e-4d33-43f3-963e-3051960663d0',
  dinosaurs: '93e3eaf8-c0f7-4026-bd09-14dfe283a18a',
  camp: 'b152be1d-ad25-49a4-bbd4-babd78e4f592',
  rainbow: 'a7fd4cf0-27be-4cd0-a495-0fe6a64582fb',
  night: 'f2c25f9d-8f3a-49f1-a2e3-b671975dcd00',
  moon: '70f7cee3-1519-4101-b8c4-148b23469738',
  planets: '38967d30-d54d-4862-a63e-2281ce2f82e9',
  city: 'b722a3a7-432e-4549-947b-c33fdf6cebb7',
  railway: '755a493f-484b-4acb-a747-f085f44f6468',
  harbour: 'bf802d05-978b-4565-b3b6-19d807a6ff83',
  airport: '3f5cb0a3-0d1e-497c-986d-96ddac3a6920',
  castle: 'c9258a53-2ad9-4d23-83a7-bf75a6a23084',
  treasureIsland: '3a70e911-5a3e-4480-804e-d9f2ff90cb27',
  fair: '8cde379b-9dbf-45e9-bc4c-b769588120a2',
  stadium: 'd4ce588f-0e5e-4180-aad6-2100882f9e76',
  music: '44359180-b343-442d-9ca5-06202f891ac9',
  painting: '52f32db0-5065-425d-8c60-0bbd14464d08',
  laboratory: '453c57c6-441b-4bd9-86e1-f6087765f502',
  kitchen: 'd191f0dd-86d9-4832-b96f-082d537cde2a',
  library: 'c3332d57-7ba4-4438-ae93-5dd488e3bc62',
} as const

/**
 * Follows the table's keys, so a scene that isn't there fails to compile.
 */
export type SceneName = keyof typeof LIBRARY_SCENES

export interface LibraryImage {
  /**
   * One of the values of LIBRARY_SCENES; both file names are built from it.
   */
  id: string
  /** The key of its name among the texts. */
  scene: SceneName
  /**
   * A bare name without its folder, unlike the theme thumbnails below, which already contain PATH:
   * BLUE gives "images/activities/library/default-theme-backgrounds/blue.webp".
   */
  filename: string
  /**
   * Also without its folder: the id followed by "-thumb.webp".
   */
  thumbnail: string
  /** False for one that activities may still show, but that isn't offered any more. */
  active: boolean
}

/** The backgrounds that come with the application. */
export const ACTIVITY_LIBRARY = {
  PATH,
  IMAGES: Object.entries(LIBRARY_SCENES).map(
    ([scene, id]): LibraryImage => ({
      id,
      scene: scene as SceneName,
      filename: `${id}.svg`,
      thumbnail: `${id}-thumb.webp`,
      active: true,
    }),
  ),
  DEFAULT_THEME_THUMBNAILS: THEME_NAMES.map((value) => ({
    value,
    filename: `${PATH}default-theme-backgrounds/${value.toLowerCase()}.webp`,
  })),
  PREVIOUS_THEME_BACKGROUNDS: [{ value: 'BEACH', libraryId: LIBRARY_SCENES.beach }],
} as const
