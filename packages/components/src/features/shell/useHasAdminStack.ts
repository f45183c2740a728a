import {useSelector} from 'react-redux'
import {
  selectActiveCommunityMember,
  selectActiveUserIsAdminInActiveCommunity,
} from '@/model/members/memberSelectors'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'

/** Whether the group's tab contains the leaders' settings. */
export const useHasAdminStack = () => {
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  // A linked admin screen stays open until the user's role is loaded.
  const isUnknown = useSelector(selectActiveCommunityMember) === null
  // A leader who loses the role while typing keeps the text until they leave.
  const hasUnsavedForm = useHasUnsavedForm()
  return isAdmin || isUnknown || hasUnsavedForm
}
