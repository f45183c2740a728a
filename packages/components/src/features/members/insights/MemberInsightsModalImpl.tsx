import {useQuery} from '@tanstack/react-query'
import type {LucideIcon} from 'lucide-react-native'
import Banknote from 'lucide-react-native/icons/banknote'
import Cake from 'lucide-react-native/icons/cake'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import Contact from 'lucide-react-native/icons/contact'
import FileSignature from 'lucide-react-native/icons/file-signature'
import Gem from 'lucide-react-native/icons/gem'
import Hand from 'lucide-react-native/icons/hand'
import Mail from 'lucide-react-native/icons/mail'
import MapPin from 'lucide-react-native/icons/map-pin'
import Megaphone from 'lucide-react-native/icons/megaphone'
import Phone from 'lucide-react-native/icons/phone'
import VenusAndMars from 'lucide-react-native/icons/venus-and-mars'
import {useEffect} from 'react'
import {ScrollView, StyleSheet} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {usePrivateInfoQuery} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectESignatureSummaryByGroup} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useUserProfileDetailsQuery} from '@/model/members/profile/userProfileDetails'
import {formatRevenue} from '@/model/payments/money/formatRevenue'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {
  selectStripeMembershipPlanAssignments,
  selectStripePaidMembershipSettings,
  selectStripeSubscriptionsForGroup,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {CopyLinkButton} from '@/ui/buttons/CopyLinkButton'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {Spacer} from '@/ui/layout/Spacer'
import {ZorviListItem} from '@/ui/lists/ZorviListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {NativeModal} from '@/ui/overlays/NativeModal'
import type {MemberInsightsModalProps} from '../memberModals'
import {EditWaiverModal} from './EditWaiverModal'
import {
  describePlan,
  describeGender,
  formatAddress,
  formatBirthday,
  formatEmergencyContact,
  formatTimestamp,
} from './insightTexts'

type MemberIds = {communityId: string; memberId: string}

/** Implementation of `MemberInsightsModal`, loaded when it first opens. */
export function MemberInsightsModalImpl({onDismiss, visible, ...member}: MemberInsightsModalProps) {
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t('memberInsights:title')}
      closesWithScreen
      visible={visible}
    >
      {visible && <MemberInsights {...member} />}
    </NativeModal>
  )
}

const useInsightListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    dispatch(PaymentsFirebase.PaidMembershipSettingsListener(communityId))
    dispatch(
      PaymentsFirebase.StripeSubscriptionsMembershipPlanAssignmentsListener_ForGroup(communityId),
    )
    dispatch(PaymentsFirebase.StripeSubscriptionsListener_ForGroup(communityId))
    dispatch(WaiversFirebase.AttachListenerForESignatureSummaryByGroup(communityId))
    void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
    dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
  }, [communityId, dispatch])
}

const icon = (Icon: LucideIcon) => <Icon color={NewPalette.fg} size={24} />

function MemberInsights({
  communityId,
  member,
  memberId,
}: Omit<MemberInsightsModalProps, 'onDismiss' | 'visible'>) {
  useInsightListeners(communityId)
  const {bottom} = useSafeAreaInsets()
  const {i18n, t} = useTranslation()
  const requestedFields = useCommunityProfile(communityId)?.newMemberSettings ?? {}
  const {data, errorUpdateCount, isFetching, refetch} = usePrivateInfoQuery(communityId, memberId)
  const info = data ?? {}
  const details = useUserProfileDetailsQuery(communityId, memberId).data
  const email = info.email || details?.email
  const isPending = data === undefined
  const hasFailed = isPending && errorUpdateCount > 0
  const {
    allTimeEventAttendanceCount: attended = 0,
    allTimeHostCount: hosted = 0,
    currentMonthEventAttendanceCount: attendedThisMonth = 0,
  } = member?.metrics ?? {}
  /** Shows "Loading…" or an error instead of claiming that the answer is missing. */
  const textOrStatus = (text: string) => {
    if (hasFailed) return t('shared:genericErrorShort')
    return isPending ? `${t('shared:loading')}...` : text
  }
  const address = textOrStatus(formatAddress(info))
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.content, {paddingBottom: 2 * StyleConstants.SPACING + bottom}]}
      showsVerticalScrollIndicator={false}
    >
      {hasFailed && <RetryNote isBusy={isFetching} onRetry={refetch} />}
      {email ? (
        <ZorviListItem
          descriptionEllipsizeMode="tail"
          descriptionNumberOfLines={1}
          leftElement={icon(Mail)}
          primaryText={t('shared:email')}
          rightElement={<CopyLinkButton text={email} />}
          secondaryText={email}
        />
      ) : null}
      {requestedFields.phoneNumber && info.phoneNumber ? (
        <ZorviListItem
          leftElement={icon(Phone)}
          primaryText={t('shared:phoneNumberInputLabel')}
          rightElement={<CopyLinkButton text={info.phoneNumber} />}
          secondaryText={info.phoneNumber}
        />
      ) : null}
      <Spacer size={StyleConstants.SPACING / 2} />
      <ZorviListItem
        leftElement={icon(Hand)}
        primaryText={t('memberInsights:firstJoined')}
        secondaryText={formatTimestamp(member?.timestampFirstJoined)}
      />
      <ZorviListItem
        leftElement={icon(Megaphone)}
        primaryText={t('memberInsights:eventsHosted')}
        secondaryText={t('memberInsights:hosted', {total: hosted})}
      />
      <ZorviListItem
        leftElement={icon(CircleCheck)}
        primaryText={t('memberInsights:eventsAttended')}
        secondaryText={t('memberInsights:attended', {
          thisMonth: attendedThisMonth,
          total: attended,
        })}
      />
      <RevenueListItem communityId={communityId} memberId={memberId} />
      <MembershipTierListItem communityId={communityId} memberId={memberId} />
      <WaiverListItem communityId={communityId} memberId={memberId} />
      {requestedFields.birthDate && (
        <ZorviListItem
          leftElement={icon(Cake)}
          primaryText={t('newMemberOnboardings:birthday')}
          secondaryText={textOrStatus(formatBirthday(info.birthDate, i18n.language))}
        />
      )}
      {requestedFields.gender && (
        <ZorviListItem
          leftElement={icon(VenusAndMars)}
          primaryText={t('newMemberOnboardings:gender')}
          secondaryText={textOrStatus(describeGender(info.gender))}
        />
      )}
      {requestedFields.mailingAddress && (
        <ZorviListItem
          leftElement={icon(MapPin)}
          primaryText={t('newMemberOnboardings:mailingAddress')}
          rightElement={isPending ? undefined : <CopyLinkButton text={address} />}
          secondaryText={address}
        />
      )}
      {requestedFields.emergencyContact && (
        <ZorviListItem
          leftElement={icon(Contact)}
          primaryText={t('newMemberOnboardings:emergencyContact')}
          rightElement={
            info.emergencyContactPhoneNumber ? (
              <CopyLinkButton text={info.emergencyContactPhoneNumber} />
            ) : undefined
          }
          secondaryText={textOrStatus(formatEmergencyContact(info))}
        />
      )}
    </ScrollView>
  )
}

/** Never cached: admins open this to look for a recent payment. */
const useMemberPaymentsQuery = ({communityId, memberId}: MemberIds) =>
  useQuery({
    gcTime: 0,
    queryFn: async () => {
      const payments = await FirebaseDatabase()
        .ref(databasePath`/stripe/communityPayments/${communityId}`)
        .orderByChild('payerUserId')
        .equalTo(memberId)
        .once('value')
      return Object.values(payments.val<Record<string, PaymentRecord>>() ?? {})
    },
    queryKey: ['memberPayments', communityId, memberId],
  })

function RevenueListItem(ids: MemberIds) {
  const {data, isError, refetch} = useMemberPaymentsQuery(ids)
  const currency = useCommunityProfile(ids.communityId)?.presentmentCurrency || 'usd'
  const {i18n, t} = useTranslation()
  const describe = () => {
    if (data) return formatRevenue(data, i18n.language, currency)
    return isError ? t('shared:genericErrorShort') : `${t('shared:loading')}...`
  }
  return (
    <ZorviListItem
      leftElement={icon(Banknote)}
      onPress={isError ? () => void refetch() : undefined}
      primaryText={t('adminSettings:payments')}
      secondaryText={describe()}
    />
  )
}

function MembershipTierListItem({communityId, memberId}: MemberIds) {
  const settings = useSelector(selectStripePaidMembershipSettings)[communityId]
  const assignedPlanId = useSelector(selectStripeMembershipPlanAssignments)[communityId]?.[memberId]
  const subscription = useSelector(selectStripeSubscriptionsForGroup)[communityId]?.[memberId]
  const areSettingsKnown = useSelector(
    (state: RootState) => state.stripe.arePaidMembershipSettingsKnown?.[communityId] === true,
  )
  const {t} = useTranslation()
  const isKnown = settings !== undefined || areSettingsKnown
  return (
    <ZorviListItem
      leftElement={icon(Gem)}
      primaryText={t('adminSettings:membershipPlan')}
      secondaryText={
        isKnown
          ? describePlan(settings ?? null, assignedPlanId, subscription)
          : `${t('shared:loading')}...`
      }
    />
  )
}

function WaiverListItem({communityId, memberId}: MemberIds) {
  const logger = useLoggingService()
  const [documentId] = Object.keys(useCommunityProfile(communityId)?.eSignDocuments ?? {})
  const summary = useSelector(selectESignatureSummaryByGroup)[communityId]
  const [isEditing, edit, stopEditing] = useZorviDialogState()
  const {t} = useTranslation()
  const item = {leftElement: icon(FileSignature), primaryText: t('shared:waiver')}
  if (documentId) {
    const signature = summary?.[documentId]?.[memberId]
    const describe = () => {
      if (!summary) return `${t('shared:loading')}...`
      if (!signature) return t('memberInsights:waiverNotSigned')
      return t('memberInsights:waiverSigned', {
        date: formatTimestamp(signature.timestampLastUpdated),
      })
    }
    return <ZorviListItem {...item} secondaryText={describe()} />
  }
  return (
    <>
      <ZorviListItem
        {...item}
        chevron
        onPress={() => {
          logger.logEvent(AnalyticsEvent.GroupAdmin_WaiverCollection)
          edit()
        }}
        secondaryText={t('memberInsights:waiverNotConfigured')}
      />
      <EditWaiverModal communityId={communityId} onDismiss={stopEditing} visible={isEditing} />
    </>
  )
}

const styles = StyleSheet.create({
  content: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING / 2,
    width: '100%',
  },
})
