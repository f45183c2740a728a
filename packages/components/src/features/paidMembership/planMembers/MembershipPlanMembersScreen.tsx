import {useRoute} from '@react-navigation/native'
import CornerDownRight from 'lucide-react-native/icons/corner-down-right'
import {use} from 'react'
import {View} from 'react-native'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {MembershipPlanChooserContextualMenu} from '../assignment/MembershipPlanChooserContextualMenu'
import {PlanNotFound, useIsPlanMissing} from '../PlanNotFound'
import {EditMembershipPlanMembers} from './EditMembershipPlanMembers'
import {
  MembershipPlanMembersContext,
  MembershipPlanMembersContextProvider,
} from './MembershipPlanMembersContext'
import {SelectionBar} from './SelectionBar'
import {useMovePlanMembers} from './useMovePlanMembers'

export function MembershipPlanMembersScreen() {
  const {planId} = useRoute<RouteOf<'MembershipPlanMembersScreen'>>().params
  return (
    <MembershipPlanMembersContextProvider planId={planId}>
      <PlanMembers planId={planId} />
    </MembershipPlanMembersContextProvider>
  )
}

function PlanMembers({planId}: {planId: string}) {
  const {t} = useTranslation()
  const [{failureKey, planChooserVisible, saveState, targetPlan}, setState] = use(
    MembershipPlanMembersContext,
  )
  const move = useMovePlanMembers()
  const isMissing = useIsPlanMissing(planId)
  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard hasUnsavedChanges={saveState === 'error'} isSaving={saveState === 'saving'} />
      <MobileHeader
        left={<BackButton />}
        right={saveState === 'saving' && <Spinner size={30} />}
        title={t('memberships:viewMembers')}
        underline
      />
      {isMissing ? <PlanNotFound /> : <EditMembershipPlanMembers planId={planId} />}
      <SelectionBar />
      <MembershipPlanChooserContextualMenu
        communityId={useInitialGroupId()}
        onDismiss={() => setState(state => ({...state, planChooserVisible: false}))}
        onSave={plan => void move(plan)}
        selectedPlanId={planId}
        visible={planChooserVisible}
      />
      <FullScreenToast
        Icon={CornerDownRight}
        onDismiss={() => setState(state => ({...state, saveState: 'idle', targetPlan: null}))}
        text={t('memberships:movedToAnotherPlan', {name: targetPlan?.name ?? ''})}
        visible={saveState === 'success'}
      />
      <ZorviAlert
        onDismiss={() => setState(state => ({...state, saveState: 'idle'}))}
        text={saveState === 'error' ? [t('shared:genericErrorShort'), t(failureKey)] : null}
      />
    </View>
  )
}
