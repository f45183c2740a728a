import type {AuthRootState} from '@/model/auth/authSelectors'
import type {EmailVerificationState} from '@/model/auth/emailVerification/emailVerificationSlice'

type EmailVerificationRootState = {emailVerification: Partial<EmailVerificationState>}

export const selectEmailBeingVerified = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailBeingVerified ?? ''
/** @public */
export const selectEmailVerificationFullName = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailVerificationFullName ?? ''
export const selectEmailVerificationIsNewLogin = ({
  emailVerification,
}: EmailVerificationRootState) => emailVerification.emailVerificationIsNewLogin ?? false
export const selectEmailVerificationUserId = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailVerificationUserId ?? ''
export const selectEmailVerificationSecret = ({emailVerification}: EmailVerificationRootState) =>
  emailVerification.emailVerificationSecret ?? ''
export const selectSignInWithEmailLink = ({auth}: AuthRootState) => auth.signInWithEmailLink ?? ''
