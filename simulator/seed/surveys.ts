import type { Data, Survey } from '../records'

type Fields = Readonly<Record<string, unknown>>

/** One question of every kind. */
const KINDS = {
  CHECKBOX: 'Is the engine warm?',
  INT: 'Kilometres on the clock',
  DECIMAL: 'Litres in the tank',
  DATE: 'Day of the last service',
  DATE_TIME: 'When was the truck loaded?',
  TIME: 'When was the gate opened?',
  EMAIL: 'Whom shall we write to?',
  PICKLIST: 'How is the road?',
  PICKLIST_MULTISELECT: 'What is on board?',
  TEXT: 'Number of the seal',
  TEXT_AREA: 'Anything about the load?',
  TEXT_AREA_LONG: 'Anything else?',
  URL: 'Page of the weather service',
  TOKEN: 'Code from the gate',
  SKU: 'Which product was loaded last?',
  RATING: 'How was the loading?',
  PHOTO: 'A picture of the load',
  SIGNATURE: 'Signature of the loader',
  ENTITY: 'Which bank do you pass?',
}

/** Surveys as the office prepared them; they reach the drivers once they are released. */
export function createSurveys({ nextId, lookups, skus }: Data): Survey[] {
  // Questions and sections point at others, also at later ones, by these names.
  const ids = new Map<string, number>()
  const ref = (name: string) => {
    const id = ids.get(name) ?? nextId('surveyPart')
    ids.set(name, id)
    return { id }
  }

  /** Each with what follows from it, if anything does. */
  const choices = (values: Readonly<Record<string, Fields>>) =>
    Object.entries(values).map(([value, fields], index) => ({
      id: nextId('answer'),
      value,
      surveyQuestionDomainOrder: index + 1,
      ...fields,
    }))

  const ask = (type: string, question: string, fields: Fields = {}) => ({
    ...ref(question),
    question,
    type,
    mandatory: false,
    subQuestions: [],
    ...fields,
  })
  const numbered = (questions: readonly (Fields & { id: number })[]) =>
    questions.map((question, index) => ({ key: `Q${question.id}`, questionOrder: index + 1, ...question }))

  const entity = (key: string, name: string, restriction: object = { criteriaChain: [] }) => ({
    entity: { id: nextId('entity'), key, name, enabled: true, visibleToCustomer: true },
    entityProjection: JSON.stringify({ filters: ['id', 'key', 'description'] }),
    entityRestriction: JSON.stringify(restriction),
  })

  const survey = (
    surveyType: string,
    title: string,
    sections: Readonly<Record<string, readonly (Fields & { id: number })[]>>,
  ): Survey => ({
    id: nextId('survey'),
    title,
    description: title,
    organization: lookups.Organization[0]!,
    surveyApplyRules: [{ id: nextId('surveyRule'), surveyType }],
    surveySections: Object.entries(sections).map(([name, questions], index) => ({
      ...ref(name),
      key: `${surveyType}-${index + 1}`,
      title: name,
      sectionOrder: index + 1,
      surveyQuestions: numbered(questions),
    })),
  })

  const extras: Readonly<Record<string, Fields>> = {
    PICKLIST: { surveyQuestionDomain: choices({ Dry: {}, Wet: {} }) },
    PICKLIST_MULTISELECT: { surveyQuestionDomain: choices({ Chains: {}, 'Hand truck': {}, Gloves: {} }) },
    SKU: {
      surveyQuestionDomain: choices(
        Object.fromEntries(skus.slice(-3).map(({ id, description }) => [description, { sku: { id } }])),
      ),
    },
    ENTITY: entity('Bank', 'Bank'),
  }

  return [
    survey('ROUTE_START_ROUTE', 'Truck check', {
      'Truck check': [
        ask('INT', 'Kilometres', { mandatory: true }),
        ask('PICKLIST', 'Tyres and lights', {
          mandatory: true,
          surveyQuestionDomain: choices({ Good: {}, 'To be repaired': {} }),
        }),
        ask('TEXT_AREA', 'Anything to repair?'),
      ],
    }),
    survey('DEPART_STOP', 'Shelf check', {
      'Shelf check': [
        ask('CHECKBOX', 'Are our products at eye level?'),
        ask('ENTITY', 'Which product is missing on the shelf?', {
          ...entity('Sku', 'Product', { criteriaChain: [{ and: [{ attr: 'skuType.key', eq: 'BEV' }] }] }),
        }),
        ask('RATING', 'How does the customer rate us?'),
      ],
    }),
    survey('HOS_OFF_DUTY', 'End of the day', {
      'End of the day': [ask('CHECKBOX', 'Was the rest long enough?')],
    }),
    // Ends early, jumps over a question, and jumps to another section.
    survey('ARRIVE_STOP', 'Access', {
      Access: [
        ask('PICKLIST', 'Could you park?', {
          mandatory: true,
          surveyQuestionDomain: choices({
            'At the door': { finishSurvey: true },
            'In the street': { nextQuestion: ref('How many metres did you walk?') },
            'Not at all': { nextSection: ref('No place') },
            'After waiting': {},
          }),
        }),
        ask('INT', 'How many minutes did you wait?'),
        ask('INT', 'How many metres did you walk?', { finishSurvey: true }),
      ],
      'No place': [ask('TEXT', 'What was in the way?'), ask('PHOTO', 'Please take a picture')],
    }),
    // Asked again, with the questions below it, until the driver ends it.
    survey('ROUTE_COMPLETE_ROUTE', 'Damages', {
      Damages: [
        ask('TEXT', 'What is damaged?', {
          loopQuestion: true,
          subQuestions: numbered([
            ask('INT', 'How many?', { mandatory: true }),
            ask('PICKLIST', 'How bad is it?', {
              surveyQuestionDomain: choices({ 'Can be sold': {}, 'Must be thrown away': {} }),
            }),
          ]),
        }),
        ask('CHECKBOX', 'Is the truck clean?'),
      ],
    }),
    survey('ROUTE_DEPART_ORIGIN', 'Every kind of question', {
      'Every kind of question': Object.entries(KINDS).map(([type, question]) =>
        ask(type, question, extras[type]),
      ),
    }),
  ]
}
