import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CheckInMilestoneVariant} from '@/model/events/milestones/CheckInMilestoneVariant'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {TestId} from '@/ui/testIds/TestId'

const milestones: readonly {
  target: number
  targetText: TextKey
  variant: CheckInMilestoneVariant
}[] = [
  {target: 1, targetText: 'shared:first', variant: CheckInMilestoneVariant.firstCheckIn},
  {
    target: 10,
    targetText: 'groupSettings:checkInMilestone.tenth',
    variant: CheckInMilestoneVariant.tenthCheckIn,
  },
]

/** Badges for all reached milestones, and for the next one, which opens the group's events. */
export const useMilestoneData = (communityId: string, total: number) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()

  const goToEvents = () => {
    navigation.goToGroup_Events(communityId)
    logger.logEvent(AnalyticsEvent.CheckInMilestoneBadge_GoToEvent, {totalCheckIns: total})
  }
  const next = milestones.find(({target}) => target > total)
  return milestones
    .filter(milestone => milestone.target <= total || milestone === next)
    .map(({target, targetText: targetKey, variant}) => {
      const targetText = t(targetKey)
      if (target <= total) {
        const testId = `${TestId.GroupSettings_CheckInMilestones}-${variant}`
        return {hasReached: true, linkText: '', onPress: undefined, targetText, testId}
      }
      return {
        hasReached: false,
        linkText: total
          ? t('groupSettings:checkInMilestone.goToEventCount', {target: target - total})
          : t('newMemberOnboardings:joinEvents'),
        onPress: goToEvents,
        targetText,
        testId: `${TestId.GroupSettings_CheckInMilestones_GoToEvent}-${variant}`,
      }
    })
}
