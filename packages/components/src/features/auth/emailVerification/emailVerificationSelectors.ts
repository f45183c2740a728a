import type {AuthRootState} from '../authSelectors'
import type {EmailVerificationState} from './emailVerificationSlice'

type EmailVerificationRootState = {emailVerification: Partial<EmailVerificationState>}

export const selectEmailBeingVerified = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailBeingVerified ?? ''
export const selectEmailVerificationFullName = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailVerificationFullName ?? ''
export const selectEmailVerificationSecret = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailVerificationSecret ?? ''
export const selectSignInWithEmailLink = ({auth}: AuthRootState) => auth.signInWithEmailLink ?? ''
