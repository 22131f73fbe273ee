import type { Data, Survey } from '../records'

type Question = Readonly<Record<string, unknown>> & { question: string; type: string }

/** Surveys as the office prepared them; they reach the drivers once they are released. */
export function createSurveys({ nextId, lookups }: Data): Survey[] {
  const choices = (...values: readonly string[]) =>
    values.map((value, index) => ({ id: nextId('answer'), value, surveyQuestionDomainOrder: index + 1 }))

  const survey = (surveyType: string, title: string, ...questions: readonly Question[]): Survey => ({
    id: nextId('survey'),
    title,
    description: title,
    organization: lookups.Organization[0]!,
    surveyApplyRules: [{ id: nextId('surveyRule'), surveyType }],
    surveySections: [
      {
        id: nextId('surveySection'),
        key: surveyType,
        title,
        sectionOrder: 1,
        surveyQuestions: questions.map((question, index) => {
          const id = nextId('surveyQuestion')
          return {
            id,
            key: `Q${id}`,
            questionOrder: index + 1,
            mandatory: false,
            subQuestions: [],
            ...question,
          }
        }),
      },
    ],
  })

  return [
    survey(
      'ROUTE_START_ROUTE',
      'Truck check',
      { question: 'Kilometres on the clock', type: 'INT', mandatory: true },
      {
        question: 'Tyres and lights',
        type: 'PICKLIST',
        mandatory: true,
        surveyQuestionDomain: choices('Good', 'To be repaired'),
      },
      { question: 'Anything else?', type: 'TEXT_AREA' },
    ),
    survey(
      'DEPART_STOP',
      'Shelf check',
      { question: 'Are our products at eye level?', type: 'CHECKBOX' },
      {
        question: 'Which product is missing on the shelf?',
        type: 'ENTITY',
        entity: { id: nextId('entity'), key: 'Sku', name: 'Product', enabled: true, visibleToCustomer: true },
        entityProjection: JSON.stringify({ filters: ['id', 'key', 'description'] }),
        entityRestriction: JSON.stringify({ criteriaChain: [{ and: [{ attr: 'skuType.key', eq: 'BEV' }] }] }),
      },
      { question: 'How does the customer rate us?', type: 'RATING' },
    ),
    survey('HOS_OFF_DUTY', 'End of the day', { question: 'Was the rest long enough?', type: 'CHECKBOX' }),
  ]
}
