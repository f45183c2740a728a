import CircleCheck from 'lucide-react-native/icons/circle-check'
import Share from 'lucide-react-native/icons/share'
import {useEffect, useState} from 'react'
import {ImageBackground, Platform, ScrollView, StyleSheet, Text, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import confetti from '@/assets/referral/confetti.png'
import {Hosts} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {openShareSheet} from '@/model/invites/shareSheet'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Cover, useCoverScroll} from '@/ui/layout/header/CoverFrame'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviBenefitsGrid} from './ZorviBenefitsGrid'
import {ZorviBenefitsModal} from './ZorviBenefitsModal'

const isWeb = Platform.OS === 'web'
const shownLink = `link.${Hosts.link}/join`
const referralLink = `https://${shownLink}`

/** Asks the user to recommend the app to other groups. */
export function ReferZorvi() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const copyText = useCopyText()
  const {bottom, top} = useSafeAreaInsets()
  const [isCopied, setIsCopied] = useState(false)
  useEffect(() => logger.logEvent(AnalyticsEvent.REFER_ZORVI_SCREEN), [logger])

  const copy = async () => {
    logger.logEvent(AnalyticsEvent.REFER_ZORVI_LINK_COPIED)
    if (await copyText(referralLink)) setIsCopied(true)
  }
  const share = async () => {
    logger.logEvent(AnalyticsEvent.REFER_ZORVI_LINK_SHARED)
    try {
      const {activity, outcome} = await openShareSheet(referralLink, '', NewPalette.primary.base)
      if (outcome !== 'shared') return
      logger.logEvent(AnalyticsEvent.ReferZorvi_LinkShare_Complete, {activityType: activity})
    } catch {
      // Sharing isn't available, but the link can still be copied.
    }
  }

  return (
    <ScrollView
      {...useCoverScroll()}
      contentContainerStyle={[styles.screen, {paddingBottom: bottom}]}
      showsVerticalScrollIndicator={false}
    >
      <ImageBackground resizeMode="repeat" source={confetti} style={styles.top}>
        <Cover>
          <View style={{height: top + StyleConstants.MOBILE_HEADER_HEIGHT}} />
        </Cover>
        <View style={styles.offer}>
          <Text role="heading" style={TextStyles.h4}>
            {t('referrals:title')}
          </Text>
          <Text style={TextStyles.body1}>{t('referrals:call')}</Text>
          <Text role="heading" style={TextStyles.h6}>
            {t('referrals:linkTitle')}
          </Text>
          <FadingPressable onPress={() => void copy()} role="button" style={styles.link}>
            <ZorviTypography numberOfLines={1} style={styles.address}>
              {shownLink}
            </ZorviTypography>
            <ZorviTypography color={NewPalette.secondary.base} variant="body1-semibold">
              {t('referrals:copy')}
            </ZorviTypography>
          </FadingPressable>
          {!isWeb && (
            <NewZorviButton
              IconLeft={Share}
              label={t('shared:share')}
              onPress={() => void share()}
              size="large"
            />
          )}
        </View>
      </ImageBackground>
      <View style={styles.benefits}>
        <Text role="heading" style={[TextStyles.h6, isWeb && TextStyles.center]}>
          {t('referrals:benefits')}
        </Text>
        {isWeb ? <ZorviBenefitsGrid /> : <ZorviBenefitsModal />}
      </View>
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setIsCopied(false)}
        text={t('referrals:copied')}
        visible={isCopied}
      />
    </ScrollView>
  )
}

const {ROUNDNESS, SPACING} = StyleConstants

const styles = StyleSheet.create({
  address: {flex: 1},
  benefits: {gap: SPACING, padding: SPACING},
  link: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.bg,
    borderRadius: ROUNDNESS,
    gap: SPACING,
    minHeight: 56,
    paddingHorizontal: SPACING,
  },
  offer: {
    alignSelf: 'center',
    gap: SPACING,
    maxWidth: 500,
    paddingHorizontal: SPACING,
    width: '100%',
  },
  screen: {flexGrow: 1},
  top: {
    backgroundColor: NewPalette.secondary.lightest,
    overflow: 'hidden',
    paddingBottom: SPACING,
  },
})
