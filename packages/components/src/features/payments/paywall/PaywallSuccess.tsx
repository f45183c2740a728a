import {useEffect, useState} from 'react'
import {Animated, StyleSheet} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {PaywallUiState} from '@/model/payments/PaywallUiState'
import {t} from '@/translations/translate'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Motion} from '@/ui/look/Motion'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The success message, which replaces the sheet's content. A tap anywhere closes it. */
export function PaywallSuccess({onPress, uiState}: {onPress: () => void; uiState: PaywallUiState}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [scale] = useState(() => new Animated.Value(ANIMATIONS_DISABLED ? 1 : 0))
  useEffect(() => {
    if (!ANIMATIONS_DISABLED) Motion.spring(scale, {toValue: 1, useNativeDriver: false}).start()
  }, [ANIMATIONS_DISABLED, scale])

  const isBought = uiState === PaywallUiState.MEMBERSHIP_SUCCESS
  const title = isBought ? t('paywall:thanks') : t('paywall:almostThere')
  useAnnouncement(title)
  return (
    <FadingPressable
      accessibilityLabel={title}
      onPress={onPress}
      role="button"
      style={styles.area}
      testID={TestId.Paywall_Success}
    >
      <Animated.View style={[styles.content, {transform: [{scale}]}]}>
        <ZorviTypography style={styles.glyph}>{isBought ? '🎉' : '👍'}</ZorviTypography>
        <ZorviTypography align="center" variant="title1-semibold">
          {title}
        </ZorviTypography>
        {!isBought && <ZorviTypography align="center">{t('paywall:notified')}</ZorviTypography>}
      </Animated.View>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  area: {alignItems: 'center', flex: 1, justifyContent: 'center'},
  content: {alignItems: 'center', gap: StyleConstants.SPACING, maxWidth: 300},
  glyph: {fontSize: 64, lineHeight: 80},
})
