import type {LoggingService} from '@/model/analytics/LoggingService'
import type {User} from '@/model/data/firebaseClients'

export type VerificationResult = {isNewUser: boolean; user: User}

/** Verification id for numbers that Android verified automatically, without a code to enter. */
export const autoVerifiedId = 'proven-by-phone'

/** Sends and checks codes. The adapter decides what a correct code does, such as signing in. */
export type VerificationAdapter = {
  /**
   * Expects an international number. `state` is "verified" if the device has read the code itself.
   */
  generateVerificationId: (
    phoneNumber: string,
    logger?: LoggingService,
  ) => Promise<{state: string; verificationId: string}>
  verifyCode: (attempt: {code: string; verificationId: string}) => Promise<VerificationResult>
}
