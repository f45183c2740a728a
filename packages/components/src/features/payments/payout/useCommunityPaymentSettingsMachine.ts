import {useEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {type Actor, createActor} from 'xstate'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {
  selectActiveUserEmail,
  selectActiveUserFirstName,
  selectActiveUserLastName,
  selectUserSettings,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityMetadata,
} from '@/model/groups/communitiesSelectors'
import {givenAndFamilyName} from '@/model/members/givenAndFamilyName'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {
  selectStripeCommunityToAccountMap,
  type StripeRootState,
} from '@/model/payments/stripeSelectors'
import {CommunityPaymentSettingsMachine} from './CommunityPaymentSettingsMachine'

type PayoutAccount = {
  account: StripeAccountRecord | null
  /** by default the active group */
  communityId?: string
  /** The account has loaded, so null means that there is none. */
  isKnown: boolean
  /** Only leaders can sync the account. */
  isLeader: boolean
}

/** Runs the machine while mounted. Returns its state, and a function that syncs the account. */
export const useCommunityPaymentSettingsMachine = ({
  account,
  communityId: givenId,
  isKnown,
  isLeader,
}: PayoutAccount) => {
  const {BUILD_VARIANT_STRING: buildVariant} = useZorviConfig()
  const activeId = useSelector(selectActiveCommunityId)
  const communityId = givenId ?? activeId
  const communityName = useSelector(
    (state: CommunitiesRootState) => selectCommunityMetadata(state)[communityId]?.name ?? '',
  )
  const userEmail = useSelector(selectActiveUserEmail)
  const firstName = useSelector(selectActiveUserFirstName)
  const lastName = useSelector(selectActiveUserLastName)
  const {fullName} = useSelector(selectUserSettings)
  const [userFirstName, userLastName] = givenAndFamilyName({firstName, fullName, lastName})
  const accountId =
    useSelector(
      (state: StripeRootState) => selectStripeCommunityToAccountMap(state)[communityId],
    ) ?? ''

  const [input] = useState({accountId: isLeader ? accountId : '', buildVariant})
  const machine = useRef<Actor<typeof CommunityPaymentSettingsMachine>>(null)
  const [state, setState] = useState(() =>
    createActor(CommunityPaymentSettingsMachine, {input}).getSnapshot(),
  )
  useEffect(() => {
    const actor = createActor(CommunityPaymentSettingsMachine, {input})
    actor.subscribe(setState)
    actor.start()
    machine.current = actor
    return () => {
      actor.stop()
    }
  }, [input])

  useEffect(() => {
    if (account) machine.current?.send({account, type: 'ACCOUNT_UPDATED'})
    else if (isKnown) {
      const owner = {communityId, communityName, userEmail, userFirstName, userLastName}
      machine.current?.send({...owner, type: 'ACCOUNT_NOT_FOUND'})
    }
  }, [account, communityId, communityName, isKnown, userEmail, userFirstName, userLastName])

  const sync = () => {
    if (isLeader) machine.current?.send({type: 'SYNC_ACCOUNT'})
  }
  return [state, sync] as const
}
