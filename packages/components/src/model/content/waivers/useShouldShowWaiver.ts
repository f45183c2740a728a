import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {makeUnsignedWaiversSelector, type WaiversRootState} from './waiverSelectors'
import {WaiversFirebase} from './WaiversFirebase'

type Decision = {
  /** The group that it was made for. */
  communityId: string
  isDue: boolean
}
type Situation = {
  communityId: string
  isEnabled: boolean
  isStaff: boolean
  /** Undefined as long as nobody knows. */
  unsigned: readonly string[] | undefined
}

const open: Decision = {communityId: '', isDue: false}

/** Whoever is past the gate stays inside until they leave the group's home, or enter another group. */
export const decideOnWaiver = (last: Decision, situation: Situation): Decision => {
  const {communityId, isEnabled, isStaff, unsigned} = situation
  if (!isEnabled) return open
  if (isStaff || !unsigned) return last.communityId === communityId && !isStaff ? last : open
  if (unsigned.length === 0) return {communityId, isDue: false}
  return communityId === last.communityId ? last : {communityId, isDue: true}
}

/** Whether the signed-in person must sign the group's waiver now; undefined as long as nobody knows. */
export const useShouldShowWaiver = (
  profile: CommunityProfileRecord | null,
  isEnabled: boolean,
  isDeviceTrusted = false,
): boolean | undefined => {
  const dispatch = useAppDispatch()
  const communityId = profile?.communityId ?? ''
  const [isStaff] = useZorviAdmin()
  const [selectUnsigned] = useState(makeUnsignedWaiversSelector)
  const unsigned = useSelector((state: WaiversRootState) =>
    selectUnsigned(state, {isDeviceTrusted, profile}),
  )
  const [last, setLast] = useState(open)

  useEffect(() => {
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
  }, [communityId, dispatch])

  const decision = decideOnWaiver(last, {communityId, isEnabled, isStaff, unsigned})
  if (decision.communityId !== last.communityId || decision.isDue !== last.isDue) {
    setLast(decision)
  }
  const isKnown = isStaff || decision.communityId === communityId
  return isKnown ? decision.isDue : undefined
}
