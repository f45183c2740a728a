import {useAtom} from 'jotai'
import {useState} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useAppStore} from '@/features/notifications/useAppStore'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ShowAppUpgradeModalAtom} from '@/model/device/upgradePromptAtoms'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {AboveScreens} from '@/ui/overlays/layers/AboveScreens'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {TestId} from '@/ui/testIds/TestId'
import {useOtaUpdateInstall} from './useOtaUpdateInstall'
import {ZorviSplash} from './ZorviSplash'

const minBusyTime = 2000

/** Asks the user to update the app when the back end requires a newer version. */
export function AppUpdateModal() {
  const [isVisible, setIsVisible] = useAtom(ShowAppUpgradeModalAtom)
  const hasOpened = useHasOpened(isVisible)
  const [isBusy, setIsBusy] = useState(false)
  const logger = useLoggingService()
  const {goToAppStore} = useAppStore()
  const {t} = useTranslation()
  const {findUpdate, installUpdatesImmediately, state} = useOtaUpdateInstall()

  const update = async () => {
    logger.logEvent(AnalyticsEvent.App_Update)
    setIsBusy(true)
    setTimeout(() => setIsBusy(false), minBusyTime)
    const found = await findUpdate()
    if (found) await installUpdatesImmediately({context: 'minVersionRequired', update: found})
    else goToAppStore()
  }

  if (state === 'fetching' || state === 'restarting') return <ZorviSplash />
  if (!hasOpened) return null
  return (
    <AboveScreens>
      <ZorviContextualMenu
        backdropTestID={TestId.AppUpdateModal_Backdrop}
        onDismiss={() => setIsVisible(false)}
        visible={isVisible}
      >
        <View style={styles.content}>
          <Text role="heading" style={TextStyles.h6}>
            {t('shared:appUpdateHeader')}
          </Text>
          <Spacer />
          <Text style={TextStyles.body1}>{t('shared:appUpdateText')}</Text>
          <Spacer />
          <NewZorviButton
            busy={isBusy}
            label={t('errorFallbacks:updateZorvi')}
            onPress={() => void update()}
            testID={TestId.AppUpdateModal_UpdateButton}
          />
        </View>
      </ZorviContextualMenu>
    </AboveScreens>
  )
}

const styles = StyleSheet.create({
  content: {justifyContent: 'center', padding: StyleConstants.SPACING},
})
