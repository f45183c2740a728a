import {useContext, useState} from 'react'
import {Animated, Easing, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {ContactsSheet} from '@/features/invites/contacts/ContactsSheet'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementCommunityInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectCommunityInteractionMetricsLoaded,
  selectCommunityInteractions,
} from '@/model/analytics/userEventsSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const context = 'SyncContactsCard'
const dismissalMetric = 'SyncContactsCard_Dismiss'

/** Asks for access to the user's contacts, until they have answered once in this group. */
export function SyncContactsCard() {
  const {E2E_TEST_MODE} = useZorviConfig()
  const {communityId} = useContext(CommunityContext)
  const {invalidate, isMissing, requestPermissions} = useContactsPermissions({
    enabled: true,
  })
  const isLoaded = useSelector(selectCommunityInteractionMetricsLoaded)[communityId]
  const isDismissed = useSelector(selectCommunityInteractions)[communityId]?.[dismissalMetric]
  const [isSheetOpen, openSheet, closeSheet] = useZorviDialogState()
  const isOffered = isMissing && isLoaded && !isDismissed && !E2E_TEST_MODE

  const enable = async () => {
    await requestPermissions(context, true)
    await invalidate()
    openSheet()
  }
  return (
    <>
      {isOffered && <ContactsOffer key={communityId} onEnable={enable} />}
      <ContactsSheet
        asksForAccess={false}
        context={context}
        loggingParams={{context, inviteType: 'member'}}
        onDismiss={closeSheet}
        visible={isSheetOpen}
      />
    </>
  )
}

function ContactsOffer({onEnable}: {onEnable: () => void}) {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const [height, setHeight] = useState(0)
  const [animatedStyle, setAnimatedStyle] = useState<{
    height: Animated.Value
    opacity: Animated.Value
  }>()

  const enable = () => {
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context})
    onEnable()
  }
  const dismiss = () => {
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Skip, {context})
    const values = {height: new Animated.Value(height), opacity: new Animated.Value(1)}
    setAnimatedStyle(values)
    const shrink = {duration: 1000, toValue: 0, useNativeDriver: false}
    Animated.sequence([
      Motion.timing(values.opacity, shrink),
      Motion.timing(values.height, {...shrink, easing: Easing.out(Easing.exp)}),
    ]).start()
    setTimeout(
      () => void dispatch(IncrementCommunityInteraction(communityId, dismissalMetric)),
      3000,
    )
  }

  return (
    <Animated.View
      onLayout={({nativeEvent}) => {
        if (height === 0) setHeight(nativeEvent.layout.height)
      }}
      style={[styles.place, animatedStyle]}
    >
      <View style={styles.card}>
        <ZorviTypography numberOfLines={1} variant="body1-semibold">
          {t('invites:syncContactsTitle')}
        </ZorviTypography>
        <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
          {t('invites:syncContactsDescription', {
            communityName: communityProfile?.communityName ?? '',
          })}
        </ZorviTypography>
        <View style={styles.buttons}>
          <NewZorviButton
            color={NewPalette.grey[100]}
            height={48}
            label={t('shared:noThanks')}
            labelColor={NewPalette.fg}
            onPress={dismiss}
            style={styles.button}
          />
          <NewZorviButton
            height={48}
            label={t('shared:enable')}
            onPress={enable}
            style={styles.button}
          />
        </View>
      </View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  button: {flex: 1},
  buttons: {flexDirection: 'row', gap: StyleConstants.SPACING, marginTop: StyleConstants.SPACING},
  card: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    padding: StyleConstants.SPACING,
  },
  place: {
    marginHorizontal: StyleConstants.SPACING,
    overflow: 'hidden',
    paddingTop: 2 * StyleConstants.SPACING,
  },
})
