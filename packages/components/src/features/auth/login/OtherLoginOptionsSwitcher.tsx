import {StyleSheet, Text} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function OtherLoginOptionsSwitcher({onPress}: {onPress: () => void}) {
  const {t} = useTranslation()
  return (
    <FadingPressable
      onPress={onPress}
      role="button"
      style={lineTouchTarget}
      testID={TestId.Login_OtherLoginOptionsSwitcher}
    >
      <ZorviTypography variant="body2-regular">
        {t('login:cantFindYourAccount')}{' '}
        <Text style={styles.link}>{t('shared:tryAnotherWay')}</Text>
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({link: {textDecorationLine: 'underline'}})
