import { RestClient } from '#foundation/rest/RestClient.ts'

export interface LanguageRange {
  code: string
  region?: string
  quality: number
}

const RANGE = /([a-z]+(?:-[a-z]+)?|\*)(?:;q=([01](?:\.\d+)?))?/gi

/** Which languages the browser asks for, as the school's server has heard it. */
export const UserLocaleParser = {
  async vowLocales(): Promise<string | undefined> {
    return (await RestClient.get<Record<string, string>>({ url: '/request/headers' }))['accept-language']
  },

  /** The most wanted first; equals keep their order. */
  parse(header = ''): LanguageRange[] {
    return Array.from(header.matchAll(RANGE), ([, range = '', quality = '1']) => {
      const [code = '', region] = range.split('-')
      return { code, region, quality: Number(quality) }
    }).sort((a, b) => b.quality - a.quality)
  },

  async getUserLocales(): Promise<LanguageRange[]> {
    return UserLocaleParser.parse(await UserLocaleParser.vowLocales())
  },

  async getUserPreference(): Promise<LanguageRange | undefined> {
    return (await UserLocaleParser.getUserLocales())[0]
  },
}
