import {useSelector} from 'react-redux'
import {
  selectActiveCommunityMember,
  selectActiveUserIsAdminInActiveCommunity,
} from '@/model/members/memberSelectors'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'

/** Whether the group's tab leads to what leaders set up. */
export const useHasLeadersStack = () => {
  const isAdmin = useSelector(selectActiveUserIsAdminInActiveCommunity)
  // A link to a leader's screen waits there until the person's part in the group is known.
  const isUnknown = useSelector(selectActiveCommunityMember) === null
  // Whoever is on the way to another group is asked first about what they have typed.
  const hasUnsavedForm = useHasUnsavedForm()
  return isAdmin || isUnknown || hasUnsavedForm
}
