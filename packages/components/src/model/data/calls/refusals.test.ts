import {FirebaseDatabaseError} from '../database/FirebaseDatabaseError'
import {FirebaseFunctionsError} from './FirebaseFunctionsError'
import {refusalKey} from './refusals'

const outdated = {code: 'failed-precondition', details: {preconditionType: 'min-code-version'}}

it.each([
  [
    'a call without the right',
    new FirebaseFunctionsError({code: 'permission-denied'}),
    'shared:notPermitted',
  ],
  [
    'a write without the right',
    new FirebaseDatabaseError(new Error('PERMISSION_DENIED: Permission denied')),
    'shared:notPermitted',
  ],
  ['what was deleted', new FirebaseFunctionsError({code: 'not-found'}), 'shared:noLongerThere'],
  ['an app that is too old', new FirebaseFunctionsError(outdated), 'shared:upgradeRequired'],
  [
    'the only admin who gives it up',
    new FirebaseFunctionsError({code: 'failed-precondition', details: {reason: 'last-admin'}}),
    'roles:lastAdmin',
  ],
  [
    'a text that is too long',
    new FirebaseFunctionsError({code: 'invalid-argument', details: {field: 'name'}}),
    'shared:fieldRefused',
  ],
  ['a slow answer', new FirebaseFunctionsError({code: 'deadline-exceeded'}), undefined],
])('says what another try wouldn’t change: %s', (_, error, key) =>
  expect(refusalKey(error)).toBe(key),
)
