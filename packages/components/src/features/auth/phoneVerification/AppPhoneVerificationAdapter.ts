import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {
  currentUser,
  followPhoneVerification,
  isNewUser,
  linkWithCredential,
  PhoneAuthProvider,
  updatePhoneNumber,
} from '../../data/firebaseClients'
import {dialable} from './number/phoneNumbers'
import {readFailure} from './readFailure'
import type {VerificationAdapter} from './VerificationAdapter'

/** A proven number becomes the one of whoever is signed in. */
export const AppPhoneVerificationAdapter: VerificationAdapter = {
  generateVerificationId: (phoneNumber, logger) =>
    new Promise((resolve, reject) => {
      followPhoneVerification(dialable(phoneNumber), ({error, state, verificationId}) => {
        logger?.logEvent(AnalyticsEvent.PhoneVerification_VerificationStateChanged, {
          state,
          verificationId: verificationId ?? undefined,
          ...(error && readFailure(error)),
        })
        if (verificationId) resolve({state, verificationId})
        else if (error) reject(error)
        // Some phones prove a number without any message: there is no code to wait for.
        else if (state === 'verified') reject(new Error('Verified without a code'))
      })
    }),

  verifyCode: async ({code, verificationId}) => {
    const user = currentUser()
    if (!user) throw new Error('No authenticated user')
    const credential = PhoneAuthProvider.credential(verificationId, code)
    if (!user.phoneNumber) {
      const linked = await linkWithCredential(user, credential)
      return {isNewUser: isNewUser(linked), user: linked.user}
    }
    await updatePhoneNumber(user, credential)
    return {isNewUser: false, user: currentUser() ?? user}
  },
}
