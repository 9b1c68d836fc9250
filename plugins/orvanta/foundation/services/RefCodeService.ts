import { REFERENCE_TYPES } from '../constants/REFERENCE_TYPES.ts'
import { DesktopBridge } from '../hosts/DesktopBridge.ts'
import { sortByBuiltInName } from '../locale/builtInName.ts'
import { FetchClient } from '../rest/FetchClient.ts'
import { RestClient } from '../rest/RestClient.ts'

/** An entry of a list that the back-end defines: pickers show the name and keep the id. */
export interface RefCode {
  id: string
  name: string
  /** Component types: what an open card calls the type. */
  shortName?: string
  /** Answer option types. */
  code?: string
}

type Query = (referenceTypeId: string) => Promise<RefCode[]>

const PATH = '/referenceType/findReferenceCodesByTypeId'

/** The back-end's code lists by their purpose. Component types are asked for until there are some, then kept. */
class RefCodeLists {
  private readonly ask: Query
  private componentTypes: Promise<RefCode[]> | undefined

  constructor(ask: Query) {
    this.ask = ask
  }

  readonly getDifficultyLevels = () => this.ask(REFERENCE_TYPES.DIFFICULTY_LEVELS)
  readonly getLanguages = () => this.ask(REFERENCE_TYPES.LANGUAGES).then(sortByBuiltInName)
  readonly getAssessmentTypes = () => this.ask(REFERENCE_TYPES.ASSESSMENT_TYPES)
  readonly getActivityTypes = () => this.ask(REFERENCE_TYPES.QUESTION_TYPES)
  readonly geActivityLevels = () => this.ask(REFERENCE_TYPES.QUESTION_LEVELS)
  readonly getLikertTypes = () => this.ask(REFERENCE_TYPES.LIKERT_TYPES)
  readonly getScoringOptions = () => this.ask(REFERENCE_TYPES.SCORING_OPTIONS)
  readonly getResponseTypes = () => this.ask(REFERENCE_TYPES.RESPONSE_TYPES)
  readonly getAssignmentTypes = () => this.ask(REFERENCE_TYPES.ASSIGNMENT_TYPES)
  readonly getActivityAnswerOptionTypes = () => this.ask(REFERENCE_TYPES.ANSWER_OPTION_TYPES)
  readonly getCountries = () => this.ask(REFERENCE_TYPES.COUNTRIES).then(sortByBuiltInName)
  readonly getQuestionCategories = () => this.ask(REFERENCE_TYPES.QUESTION_CATEGORIES)
  readonly getAnswerFlagResonTypes = () => this.ask(REFERENCE_TYPES.ANSWER_FLAG_REASONS)

  readonly fetchComponentTypes = async () => {
    this.componentTypes ??= this.ask(REFERENCE_TYPES.COMPONENT_TYPES)
    let types: RefCode[] | undefined
    try {
      types = await this.componentTypes
      return types ?? []
    } finally {
      if (!types?.length) this.componentTypes = undefined
    }
  }
}

/** The newer screens' lists, always the back-end's. */
export const RefCodeService = new RefCodeLists(async (referenceTypeId) => {
  const { data } = await FetchClient.post<RefCode[]>(PATH, { referenceTypeId })
  return data ?? []
})

/** The older screens' lists. Inside the desktop application its shell answers, which knows component types only. */
export const refCodeService = Object.assign(new RefCodeLists(query), { query })

async function query(referenceTypeId: string): Promise<RefCode[]> {
  const shell = DesktopBridge.isDesktopApp() ? DesktopBridge.refCodeService : undefined
  if (shell) return shell.query(referenceTypeId)
  return RestClient.handle({ url: PATH, data: JSON.stringify({ referenceTypeId }) })
}
