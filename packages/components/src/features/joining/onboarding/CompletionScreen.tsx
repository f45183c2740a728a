import {useContext, useEffect, useState} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {GandroContext} from '@/ui/flow/GandroContext'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Confetti} from '@/ui/overlays/Confetti'
import {TestId} from '@/ui/testIds/TestId'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The last step. It has no back button. */
export function CompletionScreen({visible}: Pick<GandroStepComponentProps, 'visible'>) {
  const {t} = useTranslation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {communityProfile} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const [hasConfetti, setHasConfetti] = useState(false)
  const [isBusy, setIsBusy] = useState(false)

  useEffect(() => {
    if (!visible || ANIMATIONS_DISABLED) return undefined
    const timer = setTimeout(() => setHasConfetti(true), 250)
    return () => clearTimeout(timer)
  }, [ANIMATIONS_DISABLED, visible])

  const complete = async () => {
    setIsBusy(true)
    await onNext()
    setIsBusy(false)
  }

  return (
    <View style={styles.step}>
      <Text style={TextStyles.h1}>🎉</Text>
      <ZorviTypography
        align="center"
        role="heading"
        style={balancedLines}
        textBreakStrategy="balanced"
        variant="heading2-semibold"
      >
        {t('shared:congrats')}
      </ZorviTypography>
      <ZorviTypography
        align="center"
        style={balancedLines}
        textBreakStrategy="balanced"
        variant="body1-semibold"
      >
        {t('newMemberOnboardings:welcomeToGroup', {name: communityProfile?.communityName ?? ''})}
      </ZorviTypography>
      <NewZorviButton
        busy={isBusy}
        label={t('shared:letsGo')}
        onPress={() => void complete()}
        size="medium"
        style={styles.button}
        testID={TestId.NewGroup_CongratsDone}
        width={128}
      />
      <Confetti visible={hasConfetti} />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {marginTop: StyleConstants.SPACING},
  step: {
    ...ViewStyles.Centered,
    gap: StyleConstants.SPACING / 2,
    padding: StyleConstants.SPACING,
  },
})
