/*
 * Shares the state of the verification dialog with its steps: the code that was sent, the
 * callbacks for sending and closing, and the adapter. The dialog provides the value, and the steps
 * read it through the hook.
 */
import {createContext, useContext} from 'react'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'

export const PhoneVerificationDialogStep = {
  PhoneNumber: 'PhoneNumber',
  Success: 'Success',
  VerificationCode: 'VerificationCode',
} as const

export type PhoneVerificationDialogStep = keyof typeof PhoneVerificationDialogStep

/** The phone number to which a code was sent, and its verification id. */
export type SentCode = {country: string; phoneNumber: string; verificationId: string}

type VerificationState = {
  /**
   * Each field is null until a code has been sent.
   */
  [Field in keyof SentCode]: SentCode[Field] | null
} & {
  onCodeSent: (sentCode: SentCode) => void
  onDismiss: (from: {step: PhoneVerificationDialogStep}) => void
  verificationAdapter: VerificationAdapter
}

/**
 * The null default lets the hook detect a missing provider.
 */
export const VerificationContext = createContext<VerificationState | null>(null)

export const useVerificationContext = () => {
  const state = useContext(VerificationContext)
  if (state) return state
  throw new Error(
    'useVerificationContext must be called in a component rooted under a VerificationContext.Provider',
  )
}
