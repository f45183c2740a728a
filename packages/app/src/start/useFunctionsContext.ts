import {CodeVersion} from '@zorvi/components/src/config/CodeVersion'
import type {ZorviConfig} from '@zorvi/components/src/config/ZorviConfig'
import {FirebaseSetFunctionsContext} from '@zorvi/components/src/model/data/calls/functionsDependencies'
import {Device} from '@zorvi/components/src/model/device/device'
import {deviceTimezone} from '@zorvi/components/src/model/time/deviceTimezone'
import {useTranslation} from '@zorvi/components/src/translations/useTranslation'
import {useEffect} from 'react'
import {Platform} from 'react-native'

const os = Platform.OS === 'android' ? 'android' : 'ios'

/** Tells the back end with every call which app asks. */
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
      // Browsers take long to find these two, and the first screen asks for nothing.
      get appVersion() {
        return Device.appVersion
      },
      get timezone() {
        return deviceTimezone()
      },
    })
  }, [BUILD_VARIANT_STRING, locale])
}
