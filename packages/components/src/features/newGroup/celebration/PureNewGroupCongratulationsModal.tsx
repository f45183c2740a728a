import {StyleSheet, View} from 'react-native'
import handsIn from '@/assets/hands-in.jpg'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {BlackoutModal} from '@/ui/overlays/BlackoutModal'
import {Confetti} from '@/ui/overlays/Confetti'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type PureNewGroupCongratulationsModalProps = {
  buttonLabel: string
  heroImageUrl?: string
  line1: string
  line2: string
  onClosed?: () => void
  onDismiss: () => void
  onPress: () => void
  visible: boolean
}

const maxWidth = 400

export function PureNewGroupCongratulationsModal({
  buttonLabel,
  heroImageUrl,
  line1,
  line2,
  onClosed,
  onDismiss,
  onPress,
  visible,
}: PureNewGroupCongratulationsModalProps) {
  const {t} = useTranslation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  return (
    <BlackoutModal
      accessibilityLabel={line1}
      dismissable={false}
      onClosed={onClosed}
      onDismiss={onDismiss}
      visible={visible}
    >
      <View style={styles.column}>
        <ZorviImage
          aspectRatio={1}
          resizeHeight={2 * maxWidth}
          resizeWidth={2 * maxWidth}
          source={handsIn}
          style={styles.picture}
          uri={heroImageUrl}
        />
        <View style={styles.texts}>
          <ZorviTypography
            align="center"
            color={NewPalette.white}
            role="heading"
            variant="heading2-semibold"
          >
            {line1}
          </ZorviTypography>
          <ZorviTypography align="center" color={NewPalette.white} style={styles.line2}>
            {line2}
          </ZorviTypography>
        </View>
        <NewZorviButton
          label={buttonLabel}
          onPress={onPress}
          size="medium"
          testID={TestId.Discovery_Congrats_GoToGroup}
          width="80%"
        />
        <NewZorviButton
          color={NewPalette.white}
          label={t('shared:notNow')}
          mode="text"
          onPress={onDismiss}
          size="medium"
          testID={TestId.Discovery_Congrats_Dismiss}
          width="80%"
        />
        <Confetti startDelay={500} visible={visible && !ANIMATIONS_DISABLED} />
      </View>
    </BlackoutModal>
  )
}

const {ROUNDNESS, SPACING} = StyleConstants

const styles = StyleSheet.create({
  column: {
    alignItems: 'center',
    flex: 1,
    gap: SPACING / 2,
    justifyContent: 'center',
    maxWidth,
    padding: SPACING,
    width: '100%',
  },
  line2: {lineHeight: 26},
  picture: {borderRadius: ROUNDNESS, flexShrink: 1, width: '100%'},
  texts: {gap: SPACING / 2, paddingVertical: SPACING * 2},
})
