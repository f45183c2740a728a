import {useEffect} from 'react'
import {Platform} from 'react-native'
import {CodeVersion} from '@/config/CodeVersion'
import type {ZorviConfig} from '@/config/ZorviConfig'
import {FirebaseSetFunctionsContext} from '@/model/data/calls/functionsDependencies'
import {Device} from '@/model/device/device'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {useTranslation} from '@/translations/useTranslation'

const os = Platform.OS === 'android' ? 'android' : 'ios'

/** Sets the app and device information that is sent with every callable. */
export const useFunctionsContext = ({BUILD_VARIANT_STRING}: ZorviConfig) => {
  const {i18n} = useTranslation()
  const locale = i18n.language

  useEffect(() => {
    FirebaseSetFunctionsContext({
      buildVariant: BUILD_VARIANT_STRING,
      codeVersion: CodeVersion,
      formFactor: 'mobile',
      locale,
      os,
      platform: os,
      // Getters, because browsers need a while to determine these values, and the first screen makes no
      // requests.
      get appVersion() {
        return Device.appVersion
      },
      get timezone() {
        return deviceTimezone()
      },
    })
  }, [BUILD_VARIANT_STRING, locale])
}
