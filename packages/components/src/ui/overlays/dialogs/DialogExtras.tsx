import {StyleSheet, Text} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCheckbox} from '@/ui/choices/ZorviCheckbox'
import {TextStyles} from '@/ui/look/textStyles'

type CheckboxProps = {isChecked: boolean; onPress: () => void}

export function DontShowAgainCheckbox({isChecked, onPress}: CheckboxProps) {
  const {t} = useTranslation()
  return (
    <ZorviCheckbox
      checked={isChecked}
      label={t('shared:dontShowAgain')}
      labelStyle={TextStyles.body1}
      onPress={onPress}
      style={styles.tick}
    />
  )
}

export function LearnMoreLink({url}: {url: string}) {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  return (
    <Text
      allowFontScaling={false}
      onPress={() => navigation.goToExternalUri(url, true)}
      role="link"
      style={styles.link}
    >
      {t('shared:clickHere')}
    </Text>
  )
}

const styles = StyleSheet.create({
  link: {...TextStyles.body1, ...TextStyles.link},
  // Makes up for the checkbox's padding.
  tick: {marginLeft: -6},
})
