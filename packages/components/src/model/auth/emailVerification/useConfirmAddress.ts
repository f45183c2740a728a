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
 * Lists of people and previews go to a confirmed address alone. Where one was refused for that, a code
 * is mailed and asked for; the answer is whether that was the reason.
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
