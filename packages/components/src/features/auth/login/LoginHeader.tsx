import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviLogo} from '@/ui/branding/ZorviLogo'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {isFlowContext} from './loginFormState'

export type LoginEvent = {image?: string; name?: string}

type LoginHeaderProps = {
  /** Shown in the row of the compact header. */
  backButton: ReactNode
  context: string
  event?: LoginEvent
  isVerifyingNumber: boolean
}

export function LoginHeader({backButton, context, event, isVerifyingNumber}: LoginHeaderProps) {
  const {t} = useTranslation()
  if (isFlowContext(context)) {
    return (
      <View style={styles.row}>
        {backButton}
        <ZorviTypography role="heading" style={styles.title} variant="title1-bold">
          {t(isVerifyingNumber ? 'login:verifyYourNumber' : 'login:completeYourInfo')}
        </ZorviTypography>
      </View>
    )
  }
  if (context === 'publicEvent') {
    return (
      <View style={styles.centered}>
        {event?.image ? <ZorviImage style={styles.image} uri={event.image} /> : null}
        {event?.name ? (
          <ZorviTypography align="center" variant="title1-bold">
            {event.name}
          </ZorviTypography>
        ) : null}
        <ZorviTypography align="center" role="heading" variant="title2-semibold">
          {t('login:completeYourInfo')}
        </ZorviTypography>
      </View>
    )
  }
  return (
    <View style={styles.centered}>
      <ZorviLogo scale={0.4} />
      <ZorviTypography align="center" role="heading" variant="heading1-bold">
        {t('login:welcomeHeader')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  centered: {alignItems: 'center', gap: StyleConstants.SPACING},
  image: {aspectRatio: 1, borderRadius: StyleConstants.ROUNDNESS, width: 120},
  row: {...ViewStyles.Row, alignSelf: 'stretch', gap: StyleConstants.SPACING / 2},
  title: {flex: 1},
})
