import CalendarDays from 'lucide-react-native/icons/calendar-days'
import {use, useEffect, useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '@/model/payments/membershipRules'
import {useGroupMembershipStatuses} from '@/model/payments/useGroupMembershipStatuses'
import {addDays, addMonths, dayText, startOfDayText} from '@/model/time/dates'
import {createDateFormat} from '@/model/time/dateFormats'
import {useToday} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DayCalendar} from './DayCalendar'
import {useFreeTrialOverrideMutation, useFreeTrialOverrideQuery} from './freeTrialOverrideQueries'

const monthsAhead = 24
const trialStatuses: readonly PaidMembershipStatus[] = [
  PaidMembershipStatus.TRIAL_EXPIRED,
  PaidMembershipStatus.TRIALING,
]

const formatDay = createDateFormat({day: 'numeric', month: 'numeric', year: 'numeric'})

/** Shows the end of a member's free trial to admins, who can change it. */
export function FreeTrialOverride({memberId}: {memberId: string}) {
  const {communityId} = use(CommunityContext)
  const status = useGroupMembershipStatuses(communityId)[memberId]
  const {data: override, refetch} = useFreeTrialOverrideQuery({communityId, userId: memberId})
  const statusEnd = status?.currentPeriodEndTimestamp
  // The query isn't live, but a change by another leader also updates the membership status.
  useEffect(() => {
    if (statusEnd) void refetch()
  }, [refetch, statusEnd])
  const end = override?.freeTrialEnd || status?.currentPeriodEndTimestamp || 0
  const isShown = end !== 0 && trialStatuses.includes(ResolvePaidMembershipStatus(status))
  return isShown ? <TrialEnd communityId={communityId} end={end} memberId={memberId} /> : null
}

type TrialEndProps = {communityId: string; end: number; memberId: string}

function TrialEnd({communityId, end, memberId}: TrialEndProps) {
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const {isPending, mutate} = useFreeTrialOverrideMutation({communityId, userId: memberId})
  useMarkSending(isPending)
  const [isOpen, setIsOpen] = useState(false)
  const today = useToday()
  // On the smallest phones, the modal is narrower.
  const width = Math.min(320, 0.9 * useWindowDimensions().width)

  const chooseDay = (day: string) => {
    mutate(startOfDayText(day), {
      onError: error =>
        showSnackbar({
          text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
          variant: 'danger',
        }),
    })
    // Shows the selected day before closing.
    setTimeout(() => setIsOpen(false), 500)
  }
  return (
    <View style={styles.field}>
      <HorizontalSeparator size={0} style={styles.separator} />
      <ZorviTypography variant="body1-medium">{t('planMembers:freeTrialEnd')}</ZorviTypography>
      <FadingPressable onPress={() => setIsOpen(true)} role="button" style={styles.row}>
        <CalendarDays color={NewPalette.fg} size={24} />
        <ZorviTypography>{formatDay(end)}</ZorviTypography>
      </FadingPressable>
      <ZorviModal
        accessibilityLabel={t('planMembers:freeTrialEnd')}
        onDismiss={() => setIsOpen(false)}
        visible={isOpen}
      >
        <DayCalendar
          firstDay={dayText(addDays(today, -1))}
          lastDay={dayText(addMonths(today, monthsAhead))}
          onDayPress={chooseDay}
          selectedDay={dayText(end)}
          width={width}
        />
      </ZorviModal>
    </View>
  )
}

const styles = StyleSheet.create({
  field: {gap: 8},
  row: {
    ...ViewStyles.Row,
    alignSelf: 'flex-start',
    gap: StyleConstants.SPACING / 2,
    justifyContent: 'flex-start',
    minHeight: 40,
  },
  separator: {marginBottom: StyleConstants.SPACING},
})
