import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AuthFirebase} from '../AuthFirebase'
import {selectActiveUserEmail} from '../settings/userSettingsSelectors'

const isUnconfirmed = (error: unknown) => {
  const {details} = Object(error) as {details?: {preconditionType?: unknown}}
  return details?.preconditionType === 'confirmed-email'
}

/**
 * The back end sends member lists and previews only to verified addresses. If `error` says that the
 * user's address isn't verified, this sends a code to it and returns true.
 */
export const useConfirmAddress = () => {
  const dispatch = useAppDispatch()
  const {BUILD_VARIANT_STRING: build} = useZorviConfig()
  const email = useSelector(selectActiveUserEmail)
  return async (error: unknown) => {
    if (!isUnconfirmed(error)) return false
    await dispatch(AuthFirebase.SendSignInCodeEmail({build, email}))
    return true
  }
}
