import type {InitialUserInfo} from './authActions'
import type {AuthSliceState} from './authSlice'

export type AuthRootState = {auth: Partial<AuthSliceState>}

const noUserInfo: InitialUserInfo = Object.freeze({})

export const selectActiveUserId = ({auth}: AuthRootState) => auth.activeUserId ?? ''
export const selectAnonymousUserId = ({auth}: AuthRootState) => auth.anonymousUserId ?? ''
/** @public */
export const selectAuthEmail = ({auth}: AuthRootState) => auth.authEmail ?? ''
export const selectAuthPhoneNumber = ({auth}: AuthRootState) => auth.authPhoneNumber ?? ''
export const selectAuthProvider = ({auth}: AuthRootState) => auth.authProvider ?? ''
export const selectAuthState = ({auth}: AuthRootState) => auth.authState ?? 'UNKNOWN'
export const selectInitialUserInfo = ({auth}: AuthRootState) => auth.initialUserInfo ?? noUserInfo

/** False while a sign-in or sign-out is in progress, and before the sign-in state is known. */
export const selectAuthStateIsStable = (state: AuthRootState) => {
  const authState = selectAuthState(state)
  return authState === 'SIGNED_IN' || authState === 'SIGNED_OUT'
}
