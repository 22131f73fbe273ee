import { asSent, recordsIn } from '../answers'
import { isFailed } from '../http'
import { type Operation, path, post, query } from '../operation'
import { ascending, createFilters, where } from '../query'
import type { Id, Named, Ref } from '../records'

interface SurveyQuestionDomain extends Ref {
  readonly value?: string
  readonly surveyQuestionDomainOrder?: number
  readonly finishSurvey?: boolean
  readonly entityObjectId?: Id
  readonly sku?: Ref
  readonly nextQuestion?: Ref
  readonly nextSection?: Ref
}

export interface SurveyQuestion extends Ref {
  readonly key?: string
  readonly question?: string
  /** "ENTITY" offers the server's records as answers. */
  readonly type?: string
  readonly mandatory?: boolean
  readonly questionOrder?: number
  readonly finishSurvey?: boolean
  readonly loopQuestion?: boolean
  readonly defaultAnswer?: string
  readonly nextQuestion?: Ref
  readonly nextSection?: Ref
  readonly surveyQuestionDomain?: readonly SurveyQuestionDomain[]
  readonly entity?: Ref & {
    readonly key: string
    readonly name?: string
    readonly enabled?: boolean
    readonly visibleToCustomer?: boolean
  }
  /** Criteria text. */
  readonly entityProjection?: string
  /** JSON text of a query's body. */
  readonly entityRestriction?: string
  readonly entityAvoidDuplicateSelection?: boolean
  /** The records to choose from. */
  readonly entitiesData?: readonly unknown[]
  readonly subQuestions?: readonly SurveyQuestion[]
}

interface SurveySection extends Ref {
  readonly key?: string
  readonly title?: string
  readonly sectionOrder?: number
  readonly surveyQuestions?: readonly SurveyQuestion[]
}

export interface SurveyRecord extends Ref {
  readonly title?: string
  readonly description?: string
  readonly organization?: Named
  readonly surveyApplyRules?: readonly (Ref & { readonly surveyType: string; readonly jsonRule?: string })[]
  readonly surveySections?: readonly SurveySection[]
}

interface Surveys {
  /** What the surveys are made for, each once. */
  readonly surveyTriggers: readonly string[]
  readonly surveys: readonly SurveyRecord[]
}

const QUESTION = [
  'id',
  'key',
  'question',
  'type',
  'mandatory',
  'questionOrder',
  'finishSurvey',
  'loopQuestion',
  'defaultAnswer',
  'nextQuestion.id',
  'nextSection.id',
  'surveyQuestionDomain.id',
  'surveyQuestionDomain.value',
  'surveyQuestionDomain.surveyQuestionDomainOrder',
  'surveyQuestionDomain.finishSurvey',
  'surveyQuestionDomain.entityObjectId',
  'surveyQuestionDomain.sku.id',
  'surveyQuestionDomain.nextQuestion.id',
  'surveyQuestionDomain.nextSection.id',
  'entity.id',
  'entity.key',
  'entity.name',
  'entity.enabled',
  'entity.visibleToCustomer',
  'entityProjection',
  'entityRestriction',
  'entityAvoidDuplicateSelection',
]
const SURVEY = [
  'id',
  'title',
  'description',
  'organization.id',
  'organization.key',
  'surveyApplyRules.id',
  'surveyApplyRules.surveyType',
  'surveyApplyRules.jsonRule',
  'surveySections.id',
  'surveySections.key',
  'surveySections.title',
  'surveySections.sectionOrder',
]
const QUESTIONS = 'surveySections.surveyQuestions'

/** Released and not closed. Questions below another one come only there. */
const findSurveys = query(
  'Survey',
  createFilters([
    ...SURVEY,
    ...QUESTION.map(field => `${QUESTIONS}.${field}`),
    ...QUESTION.map(field => `${QUESTIONS}.subQuestions.${field}`),
  ]),
  ({ surveyTypes }: { readonly surveyTypes: readonly string[] }) => ({
    sort: [
      'surveySections.sectionOrder',
      `${QUESTIONS}.questionOrder`,
      `${QUESTIONS}.subQuestions.questionOrder`,
      `${QUESTIONS}.surveyQuestionDomain.surveyQuestionDomainOrder`,
      `${QUESTIONS}.subQuestions.surveyQuestionDomain.surveyQuestionDomainOrder`,
    ].map(ascending),
    ...where(
      { attr: 'userReleased', isNull: false },
      { attr: 'releasedDate', isNull: false },
      { attr: 'userClosed', isNull: true },
      { attr: 'closedDate', isNull: true },
      { attr: `${QUESTIONS}.parentQuestion.id`, isNull: true },
      { attr: 'surveyApplyRules.surveyType', in: surveyTypes },
    ),
  }),
  asSent<readonly SurveyRecord[] | undefined>,
)

const fetchEntitiesFromQuestion = post(
  ({ question }: { readonly question: SurveyQuestion }) =>
    path`/${question.entity?.key ?? ''}/restrictions?criteria=${question.entityProjection ?? ''}`,
  ({ question }) => JSON.parse(question.entityRestriction ?? '{}'),
  (entitiesData: readonly object[] | undefined, { question }): SurveyQuestion => ({
    ...question,
    entitiesData: recordsIn(entitiesData),
  }),
)

const PICKED = ['PICKLIST', 'PICKLIST_MULTISELECT', 'SKU']
const canBeAnswered = ({ type = '', entitiesData, surveyQuestionDomain }: SurveyQuestion) =>
  type === 'ENTITY'
    ? entitiesData?.length
    : !PICKED.includes(type) || surveyQuestionDomain?.some(({ value }) => value)

/** A survey whose choices can't be had is still worth asking. */
const fetchSurveys: Operation<{ readonly surveyTypes: readonly string[] }, Surveys> = async (
  server,
  args,
) => {
  const found = await findSurveys(server, args)
  if (isFailed(found)) return found

  const withEntities = async (question: SurveyQuestion): Promise<SurveyQuestion> => {
    const [entities, subQuestions] = await Promise.all([
      question.type === 'ENTITY' ? entitiesOf(question) : undefined,
      Promise.all((question.subQuestions ?? []).map(withEntities)),
    ])
    const whole = { ...question, ...entities, ...(question.subQuestions && { subQuestions }) }
    // Nothing else leads out of a survey.
    return canBeAnswered(whole) ? whole : { ...whole, mandatory: false }
  }
  const entitiesOf = async (question: SurveyQuestion) => {
    try {
      const answer = await fetchEntitiesFromQuestion(server, { question })
      if (!isFailed(answer)) return answer.data
    } catch {
      // Its restriction is no JSON text.
    }
    return { entitiesData: [] }
  }
  const sectionWithEntities = async (section: SurveySection): Promise<SurveySection> => ({
    ...section,
    surveyQuestions: await Promise.all((section.surveyQuestions ?? []).map(withEntities)),
  })

  const surveys = await Promise.all(
    (found.data ?? []).map(async survey => ({
      ...survey,
      surveySections: await Promise.all((survey.surveySections ?? []).map(sectionWithEntities)),
    })),
  )
  const types = surveys.flatMap(({ surveyApplyRules = [] }) => surveyApplyRules).map(rule => rule.surveyType)
  return { data: { surveyTriggers: [...new Set(types)], surveys } }
}

export const surveyOperations = {
  fetchSurveys,
  fetchEntitiesFromQuestion,
  submitSurveyApplied: post(
    '/SurveyApplied',
    ({ surveyApplied }: { readonly surveyApplied: object }) => surveyApplied,
  ),
}
