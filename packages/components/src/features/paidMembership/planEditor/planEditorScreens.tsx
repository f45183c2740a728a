import {useRoute} from '@react-navigation/native'
import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import type {RouteOf} from '@/model/navigation/screenTable'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {selectStripeMembershipTiers, type StripeRootState} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {TitledScreen} from '@/ui/layout/header/TitledScreen'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {PlanNotFound, useIsPlanMissing} from '../PlanNotFound'
import {EditMembershipTier} from './EditMembershipTier'

export function CreateMembershipTierScreen() {
  const {t} = useTranslation()
  return (
    <TitledScreen title={t('memberships:createMembershipPlan')} underline>
      <EditMembershipTier />
    </TitledScreen>
  )
}

/** Shows the form after the plan has loaded: an empty form would create another plan. */
export function EditMembershipTierScreen() {
  const {tierId} = useRoute<RouteOf<'EditMembershipTierScreen'>>().params
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  useEffect(
    () => dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(tierId)),
    [dispatch, tierId],
  )
  const tier = useSelector((state: StripeRootState) => selectStripeMembershipTiers(state)[tierId])
  const isMissing = useIsPlanMissing(tierId)
  const editor = tier ? <EditMembershipTier key={tierId} tier={tier} /> : <LoadingScreen />
  return (
    <TitledScreen title={t('memberships:editMembershipTier')} underline>
      {isMissing ? <PlanNotFound /> : editor}
    </TitledScreen>
  )
}
