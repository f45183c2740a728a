import {useSelector} from 'react-redux'
import {
  selectUserProfileLoaded,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {t} from '@/translations/translate'

/** What somebody is called whose account was deleted; empty for everybody else. */
export const useDeletedAccountName = (userId: string) => {
  const isGone = useSelector(
    (state: UserProfilesRootState) => selectUserProfileLoaded(state)[userId] === false,
  )
  return isGone ? t('shared:deletedAccount') : ''
}
