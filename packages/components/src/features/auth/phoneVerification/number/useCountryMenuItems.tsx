import {useMemo} from 'react'
import {StyleSheet, Text} from 'react-native'
import type {ListMenuItem} from '../../../../ui/overlays/ZorviListMenu'
import {useTranslation} from '../../../../translations/useTranslation'
import {CountryList} from '../../../../model/auth/phoneVerification/number/countryTable'

const firstCountries = ['CA', 'US']

/** Most people's countries first, the others by name. */
export const useCountryMenuItems = (onPress: (countryCode: string) => void): ListMenuItem[] => {
  const {i18n} = useTranslation()
  const language = i18n.languages[0]
  return useMemo(() => {
    const {compare} = new Intl.Collator(language)
    return [...CountryList]
      .sort(
        (one, other) =>
          firstCountries.indexOf(other.countryCode) - firstCountries.indexOf(one.countryCode) ||
          compare(one.countryNameEn, other.countryNameEn),
      )
      .map(({countryCode, countryNameEn, flag}) => ({
        key: `country-${countryCode}`,
        label: countryNameEn,
        left: <Text style={styles.flag}>{flag}</Text>,
        onPress: () => onPress(countryCode),
        testID: `country-${countryCode.toLowerCase()}`,
      }))
  }, [language, onPress])
}

const styles = StyleSheet.create({flag: {fontSize: 24}})
