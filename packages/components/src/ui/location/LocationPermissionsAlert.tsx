import {atom, useAtom} from 'jotai'
import {useEffect} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {openAppSettings} from '@/model/device/openAppSettings'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

export const ShowLocationPermissionsAlertAtom = atom(false)

/** Explains how to allow access to the location after it was denied. */
export function LocationPermissionsAlert() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [isVisible, setIsVisible] = useAtom(ShowLocationPermissionsAlertAtom)

  useEffect(() => {
    if (isVisible) logger.logEvent(AnalyticsEvent.Permissions_NotGranted, {permission: 'location'})
  }, [isVisible, logger])

  const openSettings = () => {
    logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'location'})
    void openAppSettings()
  }

  return (
    <ZorviDialog
      actions={[
        {label: t('shared:notNow')},
        {color: NewPalette.secondary.base, label: t('shared:settings'), onPress: openSettings},
      ]}
      body={t('location:permissionsAlertBody')}
      onDismiss={() => setIsVisible(false)}
      title={t('location:permissionsAlertTitle')}
      visible={isVisible}
    />
  )
}
