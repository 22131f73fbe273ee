import { expect, test } from 'vitest'
import { stateWith } from '../../app/testState'
import { FETCH_BILLING_APPLIED_RULE, setLocationLanguage } from '../../route/actions'
import { act, reduceAll } from '../../route/testRecords'
import { BODY_EMAIL_COMPONENT } from '../templates'
import { getEmailComponent } from './emailComponents'

test.each([
  ['the chosen language', 'en', 'es', 'Hola'],
  ["the driver's language", 'es', '', 'Hola'],
  ['another language rather than without a word', 'fr', '', 'Hello'],
])('an e-mail is written in %s', (_, locale, chosen, body) => {
  const templates = [
    { value: 'Hello', documentTemplateType: 'EMAIL', locale: { language: 'en' } },
    { value: 'Hola', documentTemplateType: 'EMAIL', locale: { language: 'es' } },
  ]
  const rule = { id: 1, billingAppliedRuleType: 'DOCUMENT', filter: "emailComponent === 'BODY'", templates }
  const route = reduceAll(
    undefined,
    act(FETCH_BILLING_APPLIED_RULE.SUCCEEDED, { args: {}, data: [rule] }),
    setLocationLanguage({ value: chosen }),
  )
  const state = stateWith({ route })
  const component = getEmailComponent(BODY_EMAIL_COMPONENT)({ ...state, i18n: { ...state.i18n, locale } })
  expect(component?.value).toBe(body)
})
