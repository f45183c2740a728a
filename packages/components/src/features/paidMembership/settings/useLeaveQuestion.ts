import {type NavigationAction, useNavigation, usePreventRemove} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {Keyboard} from 'react-native'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {useOpenedGroupId} from '@/model/groups/useOpenedGroupId'
import type {AppThunk} from '@/model/store/thunk'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useUnsavedFormMark} from '@/ui/forms/unsavedForms'
import {useReturnToAddress} from '@/ui/forms/useReturnToAddress'

const goBack: NavigationAction = {type: 'GO_BACK'}

/** Answers which group was open before. */
const openGroup =
  (communityId: string): AppThunk<string, CommunitiesRootState> =>
  (dispatch, getState) => {
    const lastId = selectActiveCommunityId(getState())
    if (communityId !== lastId) dispatch(ActiveCommunityChanged(communityId))
    return lastId
  }

/** Holds back whoever leaves the screen with unsaved changes, until they say what becomes of these. */
export const useLeaveQuestion = (hasChanges: boolean) => {
  const dispatch = useAppDispatch()
  const navigation = useNavigation()
  const communityId = useOpenedGroupId()
  const returnToAddress = useReturnToAddress()
  /** What the person was about to do, and in which group. */
  const [heldBack, setHeldBack] = useState({action: goBack, communityId})
  const [isAsking, setIsAsking] = useState(false)
  /** Milliseconds until the screen goes by itself; null while it stays. */
  const [delay, setDelay] = useState<number | null>(null)

  const isArmed = hasChanges && delay === null
  useUnsavedFormMark(isArmed)
  usePreventRemove(isArmed, ({data}) => {
    Keyboard.dismiss()
    // A link has opened its group by then: until the person leaves, they go on in this one.
    setHeldBack({action: data.action, communityId: dispatch(openGroup(communityId))})
    setIsAsking(true)
  })

  const go = useEffectEvent(() => {
    // Somebody quicker than the celebration is on another screen by now.
    if (navigation.isFocused()) {
      dispatch(openGroup(heldBack.communityId))
      navigation.dispatch(heldBack.action)
    }
    setDelay(null)
  })
  useEffect(() => {
    if (delay === null) return undefined
    const timer = setTimeout(() => go(), delay)
    return () => clearTimeout(timer)
  }, [delay])

  const dismiss = () => {
    setIsAsking(false)
    returnToAddress()
  }
  return {dismiss, isAsking, leave: (after = 0) => setDelay(after)}
}
