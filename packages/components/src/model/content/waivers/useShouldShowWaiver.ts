import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {makeUnsignedWaiversSelector, type WaiversRootState} from './waiverSelectors'
import {WaiversFirebase} from './WaiversFirebase'

type Decision = {
  /** The group that the decision is for. */
  communityId: string
  isDue: boolean
}
type WaiverInputs = {
  communityId: string
  isEnabled: boolean
  isStaff: boolean
  /** Undefined until known. */
  unsigned: readonly string[] | undefined
}

const initialDecision: Decision = {communityId: '', isDue: false}

/**
 * Decides whether the user must sign a waiver. Users who have entered a group aren't interrupted by
 * a new waiver until they leave the group's home or open another group.
 */
export const decideIfWaiverIsDue = (last: Decision, inputs: WaiverInputs): Decision => {
  const {communityId, isEnabled, isStaff, unsigned} = inputs
  if (!isEnabled) return initialDecision
  if (isStaff || !unsigned)
    return last.communityId === communityId && !isStaff ? last : initialDecision
  if (unsigned.length === 0) return {communityId, isDue: false}
  return communityId === last.communityId ? last : {communityId, isDue: true}
}

/** Whether the user must sign the group's waiver now; undefined until known. */
export const useShouldShowWaiver = (
  profile: CommunityProfileRecord | null,
  isEnabled: boolean,
  acceptsCachedData = false,
): boolean | undefined => {
  const dispatch = useAppDispatch()
  const communityId = profile?.communityId ?? ''
  const [isStaff] = useZorviAdmin()
  const [selectUnsigned] = useState(makeUnsignedWaiversSelector)
  const unsigned = useSelector((state: WaiversRootState) =>
    selectUnsigned(state, {acceptsCachedData, profile}),
  )
  const [last, setLast] = useState(initialDecision)

  useEffect(() => {
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
  }, [communityId, dispatch])

  const decision = decideIfWaiverIsDue(last, {communityId, isEnabled, isStaff, unsigned})
  if (decision.communityId !== last.communityId || decision.isDue !== last.isDue) {
    setLast(decision)
  }
  const isKnown = isStaff || decision.communityId === communityId
  return isKnown ? decision.isDue : undefined
}
