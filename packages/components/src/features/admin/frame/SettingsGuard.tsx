import {LeaveGuard} from '../../../ui/forms/LeaveGuard'
import {ActiveCommunityChanged} from '../../groups/groupsActions'
import {useAppDispatch} from '../../store/useAppDispatch'
import {englishTexts} from '../englishTexts'

/** Asks before changed settings are left; a link may have opened another group by then. */
export function SettingsGuard({communityId, isArmed}: {communityId: string; isArmed: boolean}) {
  const dispatch = useAppDispatch()
  return (
    <LeaveGuard
      isArmed={isArmed}
      onStay={() => dispatch(ActiveCommunityChanged(communityId))}
      texts={englishTexts.unsaved}
    />
  )
}
