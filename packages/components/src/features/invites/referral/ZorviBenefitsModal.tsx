import {LinearGradient} from 'expo-linear-gradient'
import {useState} from 'react'
import {ScrollView, StyleSheet, Text, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {findBenefitSummary, listBenefitPictures} from './benefitPictures'

/** Opens the benefits full-screen, for the user to take a screenshot and share it. */
export function ZorviBenefitsModal() {
  const logger = useLoggingService()
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)
  const open = () => {
    logger.logEvent(AnalyticsEvent.REFER_ZORVI_SCREENSHOT_VIEWED)
    setIsOpen(true)
  }
  return (
    <>
      <ZorviCard onPress={open} style={styles.card}>
        <ZorviImage aspectRatio={1019 / 722} source={findBenefitSummary()} style={styles.summary} />
        <Text style={[TextStyles.body1, TextStyles.link, TextStyles.center]}>
          {t('referrals:screenshot')}
        </Text>
      </ZorviCard>
      <NativeModal onDismiss={close} closesWithScreen visible={isOpen}>
        <LinearGradient
          colors={[NewPalette.primary.lightest, NewPalette.primary.base]}
          style={styles.window}
        >
          <ScrollView>
            <FadingPressable accessibilityLabel={t('shared:close')} onPress={close} role="button">
              <Benefits />
            </FadingPressable>
          </ScrollView>
        </LinearGradient>
      </NativeModal>
    </>
  )
}

function Benefits() {
  const {bottom, top} = useSafeAreaInsets()
  return (
    <View style={[styles.column, {paddingBottom: SPACING + bottom, paddingTop: SPACING + top}]}>
      {listBenefitPictures().map(({label, source}) => (
        <ZorviCard key={label}>
          <ZorviImage aspectRatio={1.9} source={source} style={styles.benefit} />
        </ZorviCard>
      ))}
    </View>
  )
}

const {ROUNDNESS, SPACING} = StyleConstants

const styles = StyleSheet.create({
  benefit: {borderRadius: ROUNDNESS, width: '100%'},
  card: {alignItems: 'center', gap: 8, padding: SPACING},
  column: {
    alignSelf: 'center',
    gap: SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingHorizontal: SPACING,
    width: '100%',
  },
  summary: {height: 200},
  window: {flex: 1},
})
