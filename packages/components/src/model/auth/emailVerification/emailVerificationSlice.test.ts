import {AppColdStart} from '@/model/store/appActions'
import {MINUTE} from '@/model/time/durations'
import {SignInWithEmailStarted} from './emailVerificationActions'
import {EmailVerificationReducer} from './emailVerificationSlice'

it.each([
  ['is still asked for', 59, 'ann@zorvi.example'],
  ['is no longer asked for once it has expired', 60, ''],
])('after a restart, an e-mailed code %s', (_, minutes, expected) => {
  jest.useFakeTimers()
  const request = {email: 'ann@zorvi.example', fullName: '', secret: 's'}
  const state = EmailVerificationReducer(undefined, SignInWithEmailStarted(request))
  jest.advanceTimersByTime(minutes * MINUTE)
  expect(EmailVerificationReducer(state, AppColdStart()).emailBeingVerified).toBe(expected)
})
