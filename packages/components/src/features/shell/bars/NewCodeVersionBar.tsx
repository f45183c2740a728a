/*
 * Compares the running code version with the newest one known to the app, and shows a banner while
 * the running one is behind. The banner itself updates nothing: a tap is logged and then opens the
 * upgrade prompt through a shared atom.
 */
import {useAtomValue, useSetAtom} from 'jotai'
import RefreshCw from 'lucide-react-native/icons/refresh-cw'
import {CodeVersion} from '@/config/CodeVersion'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  NewestCodeVersionAvailable,
  ShowAppUpgradeModalAtom,
} from '@/model/device/upgradePromptAtoms'
import {useTranslation} from '@/translations/useTranslation'
import {GrowingBanner} from '@/ui/layout/notes/GrowingBanner'
import {NewPalette} from '@/ui/look/palette'

/** Shown until the app is updated to a version that one of its screens has required. */
export function NewCodeVersionBar() {
  // The comparison is strict, so the banner disappears as soon as both versions are equal. Reading
  // the atom here also makes it appear while the app is running.
  const isDue = useAtomValue(NewestCodeVersionAvailable) > CodeVersion
  const logger = useLoggingService()
  const {t} = useTranslation()
  const showPrompt = useSetAtom(ShowAppUpgradeModalAtom)
  return (
    <GrowingBanner
      Icon={RefreshCw}
      backgroundColor={NewPalette.secondary.base}
      color={NewPalette.white}
      isVisible={isDue}
      onPress={() => {
        logger.logEvent(AnalyticsEvent.APP_UPDATE_BANNER_TAPPED)
        showPrompt(true)
      }}
      text={t('shared:installAppUpdate')}
    />
  )
}
