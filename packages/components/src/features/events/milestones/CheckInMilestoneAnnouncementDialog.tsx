/*
 * Decides when to show a one-time announcement about milestone cards and renders it in a
 * contextual menu. The hook gathers the conditions from the config, the store and a timer, then
 * latches them into local state, so later changes to those inputs can't close the dialog. Once the
 * dialog is visible, an effect logs the impression and raises the stored count, which keeps the
 * announcement from becoming due again on a later mount. Dismissing only touches local state.
 */
import {useEffect, useEffectEvent, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import milestoneCard from '@/assets/milestoneCard.png'
import {DefaultPictures} from '@/config/settings'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserImpression} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectUserImpressionMetrics,
  selectUserImpressionMetricsLoaded,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserCreationTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {SECOND, WEEK} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {UnorderedList} from '@/ui/text/UnorderedList'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/**
 * Fixed when the module loads, so the account's age doesn't advance while the app runs. An account
 * that was six days old at load isn't due until the app is loaded again after the week is over.
 */
const loadedAt = Date.now()
/**
 * Serves both as the logged event and as the key of the stored count. The hook reads the same key
 * that the dialog increments, and the "once" depends on that.
 */
const counter = AnalyticsEvent.CheckInMilestone_AnnouncementImpression

/** Shows the announcement once, after 5 seconds, to admins whose account is at least a week old. */
export const useAnnouncementVisibility = () => {
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const communityId = useSelector(selectActiveCommunityId)
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const isLoaded = useSelector(selectUserImpressionMetricsLoaded)
  // A missing entry counts as 0, which looks the same as metrics that haven't arrived yet. That is
  // why `isDue` also requires `isLoaded`.
  const count = useSelector(selectUserImpressionMetrics)[counter]?.count ?? 0
  const createdAt = useSelector(selectActiveUserCreationTimestamp)
  const [hasWaited, setHasWaited] = useState(false)
  const [isDismissed, setIsDismissed] = useState(false)
  // Set once and never reset. Dismissal has its own flag, so closing the dialog doesn't make the
  // condition below open it again.
  const [isShown, setIsShown] = useState(false)

  // The wait starts when the hook mounts, not when the user becomes eligible. If the metrics load
  // after 8 seconds, the dialog can open at once.
  useEffect(() => {
    const timer = setTimeout(() => setHasWaited(true), 5 * SECOND)
    return () => clearTimeout(timer)
  }, [])

  const isDue =
    !E2E_TEST_MODE && isAdmin && hasWaited && isLoaded && createdAt <= loadedAt - WEEK && !count
  // Another open overlay postpones the announcement rather than cancelling it. After `isShown` is
  // set this no longer matters, so overlays opened later don't hide the dialog.
  const isBusy = useHasOpenOverlay()
  // Showing the dialog increments `count`, which must not close it.
  if (isDue && !isShown && !isBusy) setIsShown(true)
  // The setter takes the open state and stores its inverse. Passing true only undoes a dismissal;
  // it can't open a dialog that was never due.
  return [isShown && !isDismissed, (isOpen: boolean) => setIsDismissed(!isOpen)] as const
}

/** Introduces milestone cards to group admins. */
export function CheckInMilestoneAnnouncementDialog() {
  const {t} = useTranslation()
  const {height} = useContentDimensions()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const [isVisible, setIsOpen] = useAnnouncementVisibility()

  // An effect event reads the current logger and dispatch without making them dependencies, so a
  // new logger doesn't count a second impression.
  const countImpression = useEffectEvent(() => {
    logger.logEvent(counter)
    void dispatch(IncrementUserImpression(counter))
  })
  useEffect(() => {
    if (isVisible) countImpression()
  }, [isVisible])

  const dismiss = () => {
    logger.logEvent(AnalyticsEvent.CheckInMilestone_AnnouncementDismissed)
    setIsOpen(false)
  }
  return (
    <ZorviContextualMenu onDismiss={dismiss} visible={isVisible}>
      <ScrollView contentContainerStyle={styles.content} style={{maxHeight: height - 32}}>
        <ZorviImage
          resizeHeight={350}
          resizeMode="contain"
          source={milestoneCard}
          style={styles.card}
          uri={DefaultPictures.milestoneCard}
        />
        <ZorviTypography role="heading" variant="body1-semibold">
          {t('events:announcementTitle')}
        </ZorviTypography>
        <ZorviTypography>{t('events:announcementBody')}</ZorviTypography>
        <UnorderedList
          data={[
            t('events:announcementBranded'),
            t('events:announcementDelivered'),
            t('events:announcementGenerated'),
          ]}
        />
        <NewZorviButton label={t('shared:ok')} onPress={dismiss} size="large" />
      </ScrollView>
      <View style={styles.close}>
        <CloseButton onPress={dismiss} />
      </View>
    </ZorviContextualMenu>
  )
}

/**
 * The card's 197 by 350 is 9:16 in whole pixels, since 350 * 9 / 16 = 196.875.
 */
const styles = StyleSheet.create({
  card: {
    alignSelf: 'center',
    borderColor: NewPalette.grey[200],
    borderWidth: 1,
    height: 350,
    width: 197,
  },
  close: {position: 'absolute', right: 0, top: 0},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
