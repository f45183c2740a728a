import {useSelector} from 'react-redux'
import {
  selectUserProfileLoaded,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {t} from '@/translations/translate'

/** "Deleted account" if the user's account was deleted, otherwise ''. */
export const useDeletedAccountName = (userId: string) => {
  const isGone = useSelector(
    (state: UserProfilesRootState) => selectUserProfileLoaded(state)[userId] === false,
  )
  return isGone ? t('shared:deletedAccount') : ''
}
