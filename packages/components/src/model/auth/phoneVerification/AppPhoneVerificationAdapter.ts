import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {
  currentUser,
  startPhoneVerification,
  isNewUser,
  autoVerifiedPhoneCredential,
  linkWithCredential,
  PhoneAuthProvider,
  reload,
  updatePhoneNumber,
} from '@/model/data/firebaseClients'
import {normalizePhoneNumber} from './number/normalizePhoneNumber'
import {getErrorDetails} from './getErrorDetails'
import {autoVerifiedId, type VerificationAdapter} from './VerificationAdapter'

/** Phone numbers by the verification id of the code that was sent. */
const numbersByVerification = new Map<string, string>()

/**
 * Whether this device requested the code. A link with the verification id of someone else's code
 * could otherwise add their phone number to the account, and let them sign in to it.
 */
export const hasRequestedCode = (verificationId: string) =>
  verificationId === autoVerifiedId || numbersByVerification.has(verificationId)

/**
 * Whether the number is already linked to the user: the response of an earlier attempt may have
 * been lost, and each code works only once.
 */
const isAlreadyLinked = async (verificationId: string) => {
  const user = currentUser()
  if (user) await reload(user).catch(() => undefined)
  const phoneNumber = currentUser()?.phoneNumber
  return !!phoneNumber && phoneNumber === numbersByVerification.get(verificationId)
}

/** Links the verified number to the signed-in user. */
export const AppPhoneVerificationAdapter: VerificationAdapter = {
  generateVerificationId: (phoneNumber, logger) =>
    new Promise((resolve, reject) => {
      const number = normalizePhoneNumber(phoneNumber)
      startPhoneVerification(number, ({error, state, verificationId}) => {
        if (verificationId) numbersByVerification.set(verificationId, number)
        logger?.logEvent(AnalyticsEvent.PhoneVerification_VerificationStateChanged, {
          state,
          verificationId: verificationId ?? undefined,
          ...(error && getErrorDetails(error)),
        })
        if (verificationId) resolve({state, verificationId})
        else if (error) reject(error)
        else if (state === 'verified') resolve({state, verificationId: autoVerifiedId})
      })
    }),

  verifyCode: async ({code, verificationId}) => {
    const user = currentUser()
    if (!user) throw new Error('No authenticated user')
    if (!hasRequestedCode(verificationId))
      throw new Error('The code was not requested on this device')
    const credential =
      verificationId === autoVerifiedId
        ? autoVerifiedPhoneCredential()
        : PhoneAuthProvider.credential(verificationId, code)
    try {
      if (!user.phoneNumber) {
        const linked = await linkWithCredential(user, credential)
        return {isNewUser: isNewUser(linked), user: linked.user}
      }
      await updatePhoneNumber(user, credential)
      return {isNewUser: false, user: currentUser() ?? user}
    } catch (error) {
      const latest = (await isAlreadyLinked(verificationId)) && currentUser()
      if (!latest) throw error
      return {isNewUser: false, user: latest}
    }
  },
}
