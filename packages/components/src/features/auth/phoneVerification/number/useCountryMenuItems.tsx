import {useMemo} from 'react'
import {StyleSheet, Text} from 'react-native'
import {CountryList} from '@/model/auth/phoneVerification/number/countryTable'
import {useTranslation} from '@/translations/useTranslation'
import type {ListMenuItem} from '@/ui/overlays/menus/ZorviListMenu'

const firstCountries = ['CA', 'US']

/** The most common countries first, the others sorted by name. */
export const useCountryMenuItems = (onPress: (countryCode: string) => void): ListMenuItem[] => {
  const {i18n, t} = useTranslation()
  const language = i18n.languages[0]
  return useMemo(() => {
    const {compare} = new Intl.Collator(language)
    return CountryList.map(country => ({...country, name: t(`countries:${country.countryCode}`)}))
      .sort(
        (one, other) =>
          firstCountries.indexOf(other.countryCode) - firstCountries.indexOf(one.countryCode) ||
          compare(one.name, other.name),
      )
      .map(({countryCode, flag, name}) => ({
        key: `country-${countryCode}`,
        label: name,
        left: <Text style={styles.flag}>{flag}</Text>,
        onPress: () => onPress(countryCode),
        testID: `country-${countryCode.toLowerCase()}`,
      }))
  }, [language, onPress, t])
}

const styles = StyleSheet.create({flag: {fontSize: 24}})
