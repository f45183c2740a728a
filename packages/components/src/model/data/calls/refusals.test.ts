import {FirebaseDatabaseError} from '../database/FirebaseDatabaseError'
import {FirebaseFunctionsError} from './FirebaseFunctionsError'
import {refusalKey} from './refusals'

const outdated = {code: 'failed-precondition', details: {preconditionType: 'min-code-version'}}

it.each([
  [
    'a call without permission',
    new FirebaseFunctionsError({code: 'permission-denied'}),
    'shared:notPermitted',
  ],
  [
    'a write without permission',
    new FirebaseDatabaseError(new Error('PERMISSION_DENIED: Permission denied')),
    'shared:notPermitted',
  ],
  ['a deleted record', new FirebaseFunctionsError({code: 'not-found'}), 'shared:noLongerThere'],
  ['an outdated app', new FirebaseFunctionsError(outdated), 'shared:upgradeRequired'],
  [
    'the last admin who resigns',
    new FirebaseFunctionsError({code: 'failed-precondition', details: {reason: 'last-admin'}}),
    'roles:lastAdmin',
  ],
  [
    'a text that is too long',
    new FirebaseFunctionsError({code: 'invalid-argument', details: {field: 'name'}}),
    'shared:fieldRefused',
  ],
  [
    'a timeout, which a retry may fix',
    new FirebaseFunctionsError({code: 'deadline-exceeded'}),
    undefined,
  ],
])('chooses the text for %s', (_, error, key) => expect(refusalKey(error)).toBe(key))
