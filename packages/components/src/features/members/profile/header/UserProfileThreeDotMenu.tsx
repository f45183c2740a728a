import ChartNoAxesColumn from 'lucide-react-native/icons/chart-no-axes-column'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Cog from 'lucide-react-native/icons/cog'
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import Octagon from 'lucide-react-native/icons/octagon'
import OctagonX from 'lucide-react-native/icons/octagon-x'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {useDemo} from '@/ui/demo/DemoContext'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {TestId} from '@/ui/testIds/TestId'
import {ManageMemberModal, MemberInsightsModal} from '../../memberModals'
import {ReportIssueDialog} from './ReportIssueDialog'
import {useBlockChange} from './useBlockChange'

type UserProfileThreeDotMenuProps = {
  blocked: boolean
  color?: string
  communityId: string
  member: CommunityMemberRecord | null
  memberId: string
  showAdminActions: boolean
}

type OpenOverlay = 'block' | 'editor' | 'insights' | 'menu' | 'report'

/** Actions for a member: admins see insights and management, everybody else can report and block. */
export function UserProfileThreeDotMenu({
  blocked,
  color = NewPalette.fg,
  communityId,
  member,
  memberId,
  showAdminActions,
}: UserProfileThreeDotMenuProps) {
  const {t} = useTranslation()
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const logger = useLoggingService()
  const activeUserId = useSelector(selectActiveUserId)
  const [openOverlay, setOpenOverlay] = useState<OpenOverlay | null>(null)
  const name = member?.fullName || t('members:user')
  const changeBlock = useBlockChange({blocked, memberId, name})
  const isOther = memberId !== activeUserId
  if (!activeUserId || (!showAdminActions && !isOther)) return null

  const close = () => setOpenOverlay(null)
  const openUnlessDemo = (overlay: OpenOverlay) => {
    if (isDemo) showFeatureDisabledAlert()
    else setOpenOverlay(overlay)
  }
  const manage = () => {
    logger.logEvent(AnalyticsEvent.UserProfile_ManageMember, {memberId})
    setOpenOverlay('editor')
  }
  const showInsights = () => {
    logger.logEvent(AnalyticsEvent.UserProfile_MemberInsights, {memberId})
    setOpenOverlay('insights')
  }
  const report = () => {
    logger.logEvent(AnalyticsEvent.REPORT_ISSUE_START, {entityId: memberId, entityType: 'user'})
    openUnlessDemo('report')
  }

  const danger = NewPalette.error.base
  const blockLabel = t(blocked ? 'shared:unblock' : 'shared:block')
  return (
    <>
      <SimpleIconButton
        Icon={Ellipsis}
        accessibilityLabel={t('userProfile:memberControls')}
        color={color}
        onPress={() => setOpenOverlay('menu')}
        size={24}
        testID={TestId.UserProfile_Menu}
      />
      <ZorviListMenu
        items={[
          showAdminActions && {
            Icon: ChartNoAxesColumn,
            label: t('shared:insights'),
            onPress: showInsights,
            testID: TestId.UserProfile_Insights,
          },
          showAdminActions && {
            Icon: Cog,
            label: t('shared:manage'),
            onPress: manage,
            testID: TestId.UserProfile_Manage,
          },
          isOther && {Icon: CircleAlert, color: danger, label: t('shared:report'), onPress: report},
          isOther && {
            Icon: blocked ? Octagon : OctagonX,
            color: danger,
            label: blockLabel,
            onPress: () => openUnlessDemo('block'),
          },
        ]}
        mode="button"
        onDismiss={close}
        title={t('userProfile:memberControls')}
        visible={openOverlay === 'menu'}
      />
      <ReportIssueDialog
        entityId={memberId}
        entityType="user"
        onDismiss={close}
        visible={openOverlay === 'report'}
      />
      <NewZorviDialog
        actions={[{color: danger, label: blockLabel, onPress: changeBlock}]}
        body={t(
          blocked ? 'userProfile:unblockUserDescription' : 'userProfile:blockUserDescription',
        )}
        onDismiss={close}
        title={t(blocked ? 'userProfile:unblockMember' : 'userProfile:blockMember')}
        visible={openOverlay === 'block'}
      />
      <ManageMemberModal memberId={memberId} onDismiss={close} visible={openOverlay === 'editor'} />
      <MemberInsightsModal
        communityId={communityId}
        member={member}
        memberId={memberId}
        onDismiss={close}
        visible={openOverlay === 'insights'}
      />
    </>
  )
}
