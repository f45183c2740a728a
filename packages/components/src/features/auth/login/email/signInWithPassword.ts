import {getErrorDetails} from '@/model/auth/phoneVerification/getErrorDetails'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signInWithEmailAndPassword} from '@/model/data/firebaseClients'
import {LoginState, stateForPasswordFailure} from './loginState'

/** Retries without surrounding spaces, which may be part of the password or come from copying it. */
export const signInWithPassword = async (email: string, password: string) => {
  try {
    return await signInWithEmailAndPassword(FirebaseAuth(), email, password)
  } catch (error) {
    const trimmed = password.trim()
    const isWrong =
      stateForPasswordFailure(getErrorDetails(error).errorCode) === LoginState.PASSWORD_ERROR
    if (!isWrong || trimmed === password) throw error
    return signInWithEmailAndPassword(FirebaseAuth(), email, trimmed)
  }
}
