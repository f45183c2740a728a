import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {
  currentUser,
  followPhoneVerification,
  isNewUser,
  keptPhoneProof,
  linkWithCredential,
  PhoneAuthProvider,
  updatePhoneNumber,
} from '../../data/firebaseClients'
import {onePhoneNumber} from './number/onePhoneNumber'
import {readFailure} from './readFailure'
import {provenByPhone, type VerificationAdapter} from './VerificationAdapter'

/** A proven number becomes the one of whoever is signed in. */
export const AppPhoneVerificationAdapter: VerificationAdapter = {
  generateVerificationId: (phoneNumber, logger) =>
    new Promise((resolve, reject) => {
      followPhoneVerification(onePhoneNumber(phoneNumber), ({error, state, verificationId}) => {
        logger?.logEvent(AnalyticsEvent.PhoneVerification_VerificationStateChanged, {
          state,
          verificationId: verificationId ?? undefined,
          ...(error && readFailure(error)),
        })
        if (verificationId) resolve({state, verificationId})
        else if (error) reject(error)
        else if (state === 'verified') resolve({state, verificationId: provenByPhone})
      })
    }),

  verifyCode: async ({code, verificationId}) => {
    const user = currentUser()
    if (!user) throw new Error('No authenticated user')
    const credential =
      verificationId === provenByPhone
        ? keptPhoneProof()
        : PhoneAuthProvider.credential(verificationId, code)
    if (!user.phoneNumber) {
      const linked = await linkWithCredential(user, credential)
      return {isNewUser: isNewUser(linked), user: linked.user}
    }
    await updatePhoneNumber(user, credential)
    return {isNewUser: false, user: currentUser() ?? user}
  },
}
