import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {
  currentUser,
  followPhoneVerification,
  isNewUser,
  keptPhoneProof,
  linkWithCredential,
  PhoneAuthProvider,
  reload,
  updatePhoneNumber,
} from '@/model/data/firebaseClients'
import {onePhoneNumber} from './number/onePhoneNumber'
import {readFailure} from './readFailure'
import {provenByPhone, type VerificationAdapter} from './VerificationAdapter'

/** The number that a sent code proves. */
const numbersByVerification = new Map<string, string>()

/**
 * Whether this device asked for the code. A code that somebody else had sent to their own number would
 * put that number on the account, and open it to them.
 */
export const hasAskedForCode = (verificationId: string) =>
  verificationId === provenByPhone || numbersByVerification.has(verificationId)

/** Whether the number is the person's already: an earlier answer got lost, and a code works once. */
const wasAccepted = async (verificationId: string) => {
  const user = currentUser()
  if (user) await reload(user).catch(() => undefined)
  const phoneNumber = currentUser()?.phoneNumber
  return !!phoneNumber && phoneNumber === numbersByVerification.get(verificationId)
}

/** A proven number becomes the one of whoever is signed in. */
export const AppPhoneVerificationAdapter: VerificationAdapter = {
  generateVerificationId: (phoneNumber, logger) =>
    new Promise((resolve, reject) => {
      const number = onePhoneNumber(phoneNumber)
      followPhoneVerification(number, ({error, state, verificationId}) => {
        if (verificationId) numbersByVerification.set(verificationId, number)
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
    if (!hasAskedForCode(verificationId)) throw new Error('The code was not asked for here')
    const credential =
      verificationId === provenByPhone
        ? keptPhoneProof()
        : PhoneAuthProvider.credential(verificationId, code)
    try {
      if (!user.phoneNumber) {
        const linked = await linkWithCredential(user, credential)
        return {isNewUser: isNewUser(linked), user: linked.user}
      }
      await updatePhoneNumber(user, credential)
      return {isNewUser: false, user: currentUser() ?? user}
    } catch (error) {
      const latest = (await wasAccepted(verificationId)) && currentUser()
      if (!latest) throw error
      return {isNewUser: false, user: latest}
    }
  },
}
