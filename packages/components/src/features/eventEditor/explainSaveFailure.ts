import {refusalKey, refusedField} from '@/model/data/calls/refusals'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** What the back end may refuse because of a text, as the form calls it. */
const fieldNames: Readonly<Record<string, TextKey>> = {
  attendeeQuestions: 'events:attendeeQuestionsTitle',
  description: 'shared:description',
  label: 'shared:location',
  location: 'shared:location',
  name: 'shared:name',
  notes: 'shared:description',
  video: 'events:videoLink',
}

/** Title and body of the alert for an event that wasn't saved. */
export const explainSaveFailure = (error: unknown) => {
  const field = fieldNames[refusedField(error)]
  if (field) return [t(field), t('shared:fieldRefused')]
  const reason = refusalKey(error)
  const title =
    reason === 'events:missingStripeAccountBody'
      ? 'events:missingStripeAccount'
      : 'shared:genericErrorShort'
  return [t(title), t(reason ?? 'shared:tryAgainOrContactSupport')]
}
