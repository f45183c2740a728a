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
  // Keeps the admin stack mounted while it has unsaved changes, so that the user is asked about
  // them before switching groups.
  const hasUnsavedForm = useHasUnsavedForm()
  return isAdmin || isUnknown || hasUnsavedForm
}
