import {useRoute} from '@react-navigation/native'
import {type ReactNode, useEffect} from 'react'
import {View} from 'react-native'
import {useSelector} from 'react-redux'
import type {RouteOf} from '../../../model/navigation/screenTable'
import {PaymentsFirebase} from '../../../model/payments/PaymentsFirebase'
import {
  selectStripeMembershipTiers,
  type StripeRootState,
} from '../../../model/payments/stripeSelectors'
import {useAppDispatch} from '../../../model/store/useAppDispatch'
import {useTranslation} from '../../../translations/useTranslation'
import {BackButton} from '../../../ui/layout/header/BackButton'
import {MobileHeader} from '../../../ui/layout/header/MobileHeader'
import {LoadingScreen} from '../../../ui/layout/notes/LoadingScreen'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {PlanNotFound, useIsPlanMissing} from '../PlanNotFound'
import {EditMembershipTier} from './EditMembershipTier'

const Frame = ({children, title}: {children: ReactNode; title: string}) => (
  <View style={SharedStyles.screenContainer}>
    <MobileHeader left={<BackButton />} title={title} underline />
    {children}
  </View>
)

export function CreateMembershipTierScreen() {
  const {t} = useTranslation()
  return (
    <Frame title={t('memberships:createMembershipPlan')}>
      <EditMembershipTier />
    </Frame>
  )
}

/** Waits for the plan: an empty form would make a second one. */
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
    <Frame title={t('memberships:editMembershipTier')}>
      {isMissing ? <PlanNotFound /> : editor}
    </Frame>
  )
}
