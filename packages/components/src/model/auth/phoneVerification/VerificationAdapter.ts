import type {LoggingService} from '@/model/analytics/LoggingService'
import type {User} from '@/model/data/firebaseClients'

export type VerificationResult = {isNewUser: boolean; user: User}

/** Stands for a phone that has proven its number without a message: there is no code to type. */
export const provenByPhone = 'proven-by-phone'

/** Sends codes and checks them; what a right code does is up to the adapter. */
export type VerificationAdapter = {
  /** Takes the international number. The state is "verified" when the device has read the code. */
  generateVerificationId: (
    phoneNumber: string,
    logger?: LoggingService,
  ) => Promise<{state: string; verificationId: string}>
  verifyCode: (attempt: {code: string; verificationId: string}) => Promise<VerificationResult>
}
