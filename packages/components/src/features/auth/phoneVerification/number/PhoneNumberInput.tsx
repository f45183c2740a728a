import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {type ComponentProps, useId, useState} from 'react'
import {Keyboard, Pressable, StyleSheet, View} from 'react-native'
import {formatWithMask} from 'react-native-mask-input'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CountryDetailsByCode} from '@/model/auth/phoneVerification/number/countryTable'
import {
  fieldMaskFor,
  MaskByCountry,
  readForeignNumber,
  withoutCallingCode,
} from '@/model/auth/phoneVerification/number/phoneNumbers'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {invalidFieldProps} from '@/ui/inputs/invalidFieldProps'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {ZorviMaskInput} from '@/ui/inputs/ZorviMaskInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useCountryMenuItems} from './useCountryMenuItems'

type PhoneNumberInputProps = Omit<
  ComponentProps<typeof ZorviMaskInput>,
  'error' | 'mask' | 'onChangeText' | 'readText' | 'style'
> & {
  error?: string
  hideFlagSelector?: boolean
  /** Called with the formatted number, its digits, and the formatted number again. */
  onChangeText?: (formatted: string, digits: string, obfuscated: string) => void
  selectedCountry: string
  /** If omitted, the country can't be changed. */
  setSelectedCountry?: (countryCode: string) => void
}

/** Field for a national number, with the calling code of its country. */
export function PhoneNumberInput({
  editable = true,
  error = '',
  hideFlagSelector = false,
  onChangeText,
  selectedCountry,
  setSelectedCountry,
  ...inputProps
}: PhoneNumberInputProps) {
  const errorId = useId()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  // Renders the country list only after it has first been opened.
  const [wasMenuOpened, setWasMenuOpened] = useState(false)
  const country = CountryDetailsByCode[selectedCountry]

  const openMenu = (source: 'callingCode' | 'flag') => {
    if (!editable || !setSelectedCountry) return
    logger.logEvent(AnalyticsEvent.PhoneVerification_CountrySelectModalOpened, {source})
    Keyboard.dismiss()
    setIsMenuOpen(true)
    setWasMenuOpened(true)
  }

  const changeCountry = (countryCode: string, nationalNumber = '') => {
    logger.logEvent(AnalyticsEvent.PhoneVerification_CountryChanged, {
      from: selectedCountry,
      to: countryCode,
    })
    setSelectedCountry?.(countryCode)
    const {masked, unmasked} = formatWithMask({
      mask: fieldMaskFor(countryCode),
      text: nationalNumber,
    })
    onChangeText?.(masked, unmasked, masked)
  }

  const changeNumber = (formatted: string, digits: string, entered: string) => {
    const international = setSelectedCountry && readForeignNumber(entered, selectedCountry)
    if (international) changeCountry(international.countryCode, international.nationalNumber)
    else onChangeText?.(formatted, digits, formatted)
  }

  return (
    <View>
      <View style={styles.row} testID={TestId.Login_PhoneNumberForm}>
        <Pressable
          accessible={false}
          onPress={() => openMenu('callingCode')}
          style={[styles.callingCode, error !== '' && styles.inError, !editable && styles.readOnly]}
          // Keyboard users can press the flag button instead.
          tabIndex={-1}
        >
          <ZorviTypography allowFontScaling={false} color={NewPalette.grey[950]}>
            +{country?.countryCallingCode}
          </ZorviTypography>
        </Pressable>
        <ZorviMaskInput
          accessibilityLabel={t('shared:phoneNumberInputLabel')}
          allowFontScaling={false}
          autoComplete="tel-national"
          keyboardType="number-pad"
          returnKeyType="done"
          textContentType="telephoneNumber"
          {...(!MaskByCountry[selectedCountry] && {placeholder: ''})}
          {...invalidFieldProps(error, errorId)}
          {...inputProps}
          containerStyle={styles.entry}
          editable={editable}
          error={error !== ''}
          mask={text => fieldMaskFor(selectedCountry, text)}
          onChangeText={changeNumber}
          readText={text => withoutCallingCode(text, selectedCountry)}
          style={[styles.field, !hideFlagSelector && styles.fieldWithFlag]}
        />
        {!hideFlagSelector && (
          <FadingPressable
            accessibilityLabel={[
              t('phoneVerification:countrySelector'),
              country && t(`countries:${country.countryCode}`),
            ]
              .filter(Boolean)
              .join(', ')}
            disabled={!editable}
            onPress={() => openMenu('flag')}
            role="button"
            style={styles.flagButton}
            testID={TestId.Login_PhoneNumberCountrySelectorToggle}
          >
            <ZorviTypography allowFontScaling={false} style={styles.flag}>
              {country?.flag ?? '🌐'}
            </ZorviTypography>
            <ChevronDown color={NewPalette.grey[950]} size={16} />
          </FadingPressable>
        )}
      </View>
      {error !== '' && (
        <View testID={TestId.Login_PhoneNumberError}>
          <ZorviInputHelper error={error} id={errorId} />
        </View>
      )}
      {wasMenuOpened && (
        <CountryMenu
          onChoose={countryCode => changeCountry(countryCode)}
          onDismiss={() => setIsMenuOpen(false)}
          visible={isMenuOpen}
        />
      )}
    </View>
  )
}

type CountryMenuProps = {
  onChoose: (countryCode: string) => void
  onDismiss: () => void
  visible: boolean
}

function CountryMenu({onChoose, onDismiss, visible}: CountryMenuProps) {
  const {t} = useTranslation()
  return (
    <ZorviListMenu
      accessibilityLabel={t('phoneVerification:countrySelector')}
      items={useCountryMenuItems(onChoose)}
      listTestID={TestId.Login_PhoneNumberCountrySelectorList}
      onDismiss={onDismiss}
      style={styles.countries}
      visible={visible}
    />
  )
}

const FLAG_WIDTH = 64

const styles = StyleSheet.create({
  callingCode: {
    backgroundColor: NewPalette.grey[100],
    borderBottomLeftRadius: StyleConstants.ROUNDNESS,
    borderColor: NewPalette.grey[200],
    borderRightWidth: 0,
    borderTopLeftRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    justifyContent: 'center',
    paddingHorizontal: StyleConstants.SPACING * 0.75,
  },
  inError: {borderColor: NewPalette.error.base},
  countries: {maxHeight: 400},
  entry: {flex: 1},
  field: {borderBottomLeftRadius: 0, borderTopLeftRadius: 0},
  fieldWithFlag: {paddingRight: FLAG_WIDTH},
  flag: {fontSize: 22, lineHeight: 28},
  flagButton: {
    ...ViewStyles.Row,
    bottom: 0,
    gap: 4,
    justifyContent: 'center',
    position: 'absolute',
    right: 0,
    top: 0,
    width: FLAG_WIDTH,
  },
  readOnly: {borderColor: NewPalette.grey[100]},
  row: {flexDirection: 'row'},
})
