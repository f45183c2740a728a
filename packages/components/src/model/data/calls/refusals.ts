import type {TextKey} from '@/translations/textKeys'
import {getErrorCode} from '../getErrorCode'

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/** Whether the back end refuses this version of the app. */
export const isOutdated = (error: unknown) =>
  isRecord(error) &&
  error.code === 'failed-precondition' &&
  isRecord(error.details) &&
  error.details.preconditionType === 'min-code-version'

/** Another user has changed the data since it was read. */
export const conflictError = (cause?: unknown) =>
  Object.assign(new Error('Another user has changed this', {cause}), {
    code: 'failed-precondition',
    details: {reason: 'changed-meanwhile'},
  })

/** The texts for `details.reason`. */
const reasonKeys: Readonly<Record<string, TextKey>> = {
  'account-deleted': 'chats:accountDeleted',
  'approval-required': 'groupDiscovery:adminApproval',
  banned: 'groupDiscovery:notAdmitted',
  'changed-meanwhile': 'shared:changedMeanwhile',
  'event-canceled': 'events:eventCanceled',
  'currency-agreed': 'events:currencyAgreed',
  exempt: 'myMembership:exempt',
  'group-resting': 'groupDiscovery:restingBody',
  'last-admin': 'roles:lastAdmin',
  'long-over': 'events:longOver',
  'no-payout-account': 'events:missingStripeAccountBody',
  'often-today': 'shared:oftenToday',
  'only-host': 'events:onlyHost',
  'partner-resting': 'events:partnerResting',
  'payment-due': 'paywall:paymentDue',
  'price-agreed': 'events:priceAgreed',
  'price-changed': 'paywall:priceChanged',
  'private-event': 'events:privateEvent',
  'request-closed': 'events:collabRequestClosed',
  'role-gone': 'roles:chosenRoleGone',
  'role-taken': 'roles:noLongerGiven',
  'test-mode': 'payments:testModeMismatch',
  'too-fast': 'chats:tooFast',
  'total-outdated': 'payments:totalOutdated',
}

/** The back end's name of the field that it rejected, '' for other errors. */
export const refusedField = (error: unknown) =>
  isRecord(error) && isRecord(error.details) ? String(error.details.field ?? '') : ''

/** The text for an error that a retry can't fix; undefined if a retry may help. */
export const refusalKey = (error: unknown): TextKey | undefined => {
  const code = getErrorCode(error).replace('database/', '')
  const reason = isRecord(error) && isRecord(error.details) && String(error.details.reason)
  if (reason && Object.hasOwn(reasonKeys, reason)) return reasonKeys[reason]
  if (refusedField(error)) return 'shared:fieldRefused'
  if (code === 'permission-denied') return 'shared:notPermitted'
  if (code === 'not-found') return 'shared:noLongerThere'
  return code === 'upgrade-required' || isOutdated(error) ? 'shared:upgradeRequired' : undefined
}
