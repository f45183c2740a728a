import {refusalKey, refusedField} from '@/model/data/calls/refusals'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'

/** Names in the form for fields whose text the back end may reject. */
const fieldNames: Readonly<Record<string, TextKey>> = {
  attendeeQuestions: 'events:attendeeQuestionsTitle',
  description: 'shared:description',
  label: 'shared:location',
  location: 'shared:location',
  name: 'shared:name',
  notes: 'shared:description',
  video: 'events:videoLink',
}

/** Title and body of the alert after saving failed. */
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
