import {normalizePhoneNumber} from '@/model/auth/phoneVerification/number/normalizePhoneNumber'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'
import {
  isNewUser,
  type PhoneConfirmation,
  skipAppVerification,
  startPhoneSignIn,
} from '@/model/data/firebaseClients'

/** Signs in with a phone number. Only the latest code is valid. */
export class PhoneAuthVerificationAdapter implements VerificationAdapter {
  private confirmation: PhoneConfirmation | null = null
  private isAutoSignInOn = false
  private readonly isTestBuild: boolean
  private phoneNumber = ''

  constructor({E2E_TEST_MODE = false}: {E2E_TEST_MODE?: boolean} = {}) {
    this.isTestBuild = E2E_TEST_MODE
  }

  /** Whether the user is signed in if Android reads the code itself. */
  setAutoSignIn = (isOn: boolean) => {
    this.isAutoSignInOn = isOn
  }

  generateVerificationId = async (phoneNumber: string) => {
    if (this.isTestBuild) skipAppVerification()
    const number = normalizePhoneNumber(phoneNumber)
    this.phoneNumber = number
    // On Android, an earlier number's code can arrive after the user has corrected the number.
    const isLatest = () => number === this.phoneNumber
    const confirmation = await startPhoneSignIn(number, () => this.isAutoSignInOn && isLatest())
    const {verificationId} = confirmation
    if (!verificationId) throw new Error('Failed to generate verification Id')
    if (isLatest()) this.confirmation = confirmation
    return {state: 'sent', verificationId}
  }

  verifyCode = async ({code}: {code: string}) => {
    if (!this.confirmation) throw new Error('No confirm callback to verify with')
    const credential = await this.confirmation.confirm(code)
    if (!credential?.user) throw new Error('Failed to return user credentials')
    return {isNewUser: isNewUser(credential), user: credential.user}
  }
}
