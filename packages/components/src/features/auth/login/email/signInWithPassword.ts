import {signInWithEmailAndPassword} from '../../../data/firebaseClients'
import {FirebaseAuth} from '../../../data/FirebaseAuth'
import {readFailure} from '../../phoneVerification/readFailure'
import {LoginState, stateForPasswordFailure} from './loginState'

/** A blank at either end may belong to the password, or come from copying it. */
export const signInWithPassword = async (email: string, password: string) => {
  try {
    return await signInWithEmailAndPassword(FirebaseAuth(), email, password)
  } catch (error) {
    const trimmed = password.trim()
    const isWrong =
      stateForPasswordFailure(readFailure(error).errorCode) === LoginState.PASSWORD_ERROR
    if (!isWrong || trimmed === password) throw error
    return signInWithEmailAndPassword(FirebaseAuth(), email, trimmed)
  }
}
