import type {MaterialIconName} from '../../../ui/icons/MaterialIcon'
import {useRef} from 'react'
import {useController, useWatch} from 'react-hook-form'
import {StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Addresses} from '../../../config/settings'
import {DropDownMenu} from '../../../ui/inputs/DropDownMenu'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {isJapanese} from '../../../translations/isJapanese'
import {useTranslation} from '../../../translations/useTranslation'
import {selectActiveUserEmail} from '../../../model/auth/userSettingsSelectors'
import {birthdayOrder} from './fieldOrder'
import {DigitField, FormContext, Label, TextField, useFormContext} from './privateInfoFields'
import type {PrivateInfoFormState} from './PrivateInfoFormProvider'
import {GenderOptions} from '../../../model/account/privateInfo/privateInfoRecords'

type PrivateInfoFormProps = {
  /** The flow that asks. */
  context?: string
  formProps: PrivateInfoFormState
}

/** The questions that the group asks, without a title or a button. */
export function PrivateInfoForm({formProps}: PrivateInfoFormProps) {
  const inputs = useRef(new Map<string, TextInputInstance | null>())
  const [showGhin, showGender, showBirthDate, showPhoneNumber, showContact, showAddress] = useWatch(
    {
      control: formProps.control,
      name: [
        'showGhin',
        'showGender',
        'showBirthDate',
        'showPhoneNumber',
        'showEmergencyContact',
        'showMailingAddress',
      ],
    },
  )
  const {t} = useTranslation()
  return (
    <FormContext
      value={{
        focusInput: name => inputs.current.get(name)?.focus(),
        form: formProps,
        keepInput: (name, input) => void inputs.current.set(name, input),
      }}
    >
      <View style={styles.form}>
        <EmailField />
        {showGhin && (
          <TextField
            keyboardType="number-pad"
            label={t('userProfile:ghin')}
            maxLength={7}
            name="ghin"
            placeholder="1234567"
            testID={TestId.PrivateInfo_Ghin}
          />
        )}
        {showGender && <GenderField />}
        {showBirthDate && <Birthday />}
        {showPhoneNumber && (
          <View>
            <Label>{t('newMemberOnboardings:phoneNumber')}</Label>
            <DigitField
              accessibilityLabel={t('newMemberOnboardings:phoneNumber')}
              autoComplete="tel"
              digits={15}
              isPhoneNumber
              name="phoneNumber"
              placeholder={t('newMemberOnboardings:phoneNumberPlaceholder')}
              returnKeyType="done"
              testID={TestId.PrivateInfo_PhoneNumber}
            />
          </View>
        )}
        {showContact && <EmergencyContact />}
        {showAddress && <MailingAddress />}
        <OwnQuestions />
      </View>
    </FormContext>
  )
}

function EmailField() {
  const hasEmail = useSelector(selectActiveUserEmail) !== ''
  const {t} = useTranslation()
  return (
    <View>
      <TextField
        autoCapitalize="none"
        editable={!hasEmail}
        keyboardType="email-address"
        label={t('shared:email')}
        maxLength={254}
        name="email"
        placeholder={Addresses.exampleEmail}
        testID={TestId.PrivateInfo_Email}
      />
      {hasEmail && (
        <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
          {t('newMemberOnboardings:changeEmailInAccount')}
        </ZorviTypography>
      )}
    </View>
  )
}

const genderIcons: Partial<Record<string, MaterialIconName>> = {
  female: 'gender-female',
  male: 'gender-male',
  nonBinary: 'gender-non-binary',
}

function GenderField() {
  const {form} = useFormContext()
  const {field, fieldState} = useController({control: form.control, name: 'gender'})
  const {t} = useTranslation()
  const placeholder = t('newMemberOnboardings:selectGender')
  return (
    <View>
      <Label>{t('newMemberOnboardings:gender')}</Label>
      <DropDownMenu
        error={fieldState.error?.message}
        items={Object.entries(GenderOptions).map(([key, {label}], index) => ({
          icon: genderIcons[key],
          key,
          label,
          onPress: () => field.onChange(key),
          testID: `${TestId.PrivateInfo_Gender}-${index + 1}`,
        }))}
        placeholder={placeholder}
        testID={TestId.PrivateInfo_Gender}
        title={placeholder}
        value={field.value}
      />
    </View>
  )
}

const birthdayParts = {
  day: {
    autoComplete: 'birthdate-day',
    digits: 2,
    name: 'birthDay',
    placeholder: 'DD',
    testID: TestId.PrivateInfo_BirthDay,
  },
  month: {
    autoComplete: 'birthdate-month',
    digits: 2,
    name: 'birthMonth',
    placeholder: 'MM',
    testID: TestId.PrivateInfo_BirthMonth,
  },
  year: {
    autoComplete: 'birthdate-year',
    digits: 4,
    name: 'birthYear',
    placeholder: 'YYYY',
    testID: TestId.PrivateInfo_BirthYear,
  },
} as const

function Birthday() {
  const {t} = useTranslation()
  return (
    <View>
      <Label>{t('newMemberOnboardings:birthday')}</Label>
      <View style={styles.row}>
        {birthdayOrder().map(part => {
          const {placeholder, ...field} = birthdayParts[part]
          const label = t(`newMemberOnboardings:${part}`)
          return (
            <View key={part} style={styles.cell}>
              <DigitField
                {...field}
                label={label}
                // The sign for the year, month or day stands over it already.
                placeholder={isJapanese() ? '' : placeholder}
              />
            </View>
          )
        })}
      </View>
    </View>
  )
}

function EmergencyContact() {
  const {t} = useTranslation()
  const label = t('newMemberOnboardings:emergencyContact')
  return (
    <View style={styles.group}>
      <ZorviTypography variant="body1-medium">{label}</ZorviTypography>
      <TextField
        accessibilityLabel={`${label}: ${t('newMemberOnboardings:emergencyContactName')}`}
        autoCapitalize="words"
        autoComplete="name"
        name="emergencyContactName"
        placeholder={t('newMemberOnboardings:emergencyContactName')}
        testID={TestId.PrivateInfo_EmergencyContactName}
      />
      <DigitField
        accessibilityLabel={`${label}: ${t('newMemberOnboardings:phoneNumber')}`}
        autoComplete="tel"
        digits={15}
        isPhoneNumber
        name="emergencyContactPhoneNumber"
        placeholder={t('newMemberOnboardings:phoneNumberPlaceholder')}
        testID={TestId.PrivateInfo_EmergencyContactPhoneNumber}
      />
      <TextField
        accessibilityLabel={`${label}: ${t('newMemberOnboardings:emergencyContactRelationship')}`}
        autoComplete="off"
        name="emergencyContactRelationship"
        placeholder={t('newMemberOnboardings:emergencyContactRelationship')}
        returnKeyType="done"
        testID={TestId.PrivateInfo_EmergencyContactRelationship}
      />
    </View>
  )
}

function MailingAddress() {
  const {t} = useTranslation()
  const street = (
    <View key="street" style={styles.group}>
      <TextField
        autoComplete="street-address"
        label={t('newMemberOnboardings:streetAddress')}
        name="addressLine1"
        placeholder={t('newMemberOnboardings:streetAddressPlaceholder')}
        testID={TestId.PrivateInfo_MailingAddressLine1}
        textContentType="streetAddressLine1"
      />
      <TextField
        accessibilityLabel={t('newMemberOnboardings:streetAddress2Placeholder')}
        name="addressLine2"
        placeholder={t('newMemberOnboardings:streetAddress2Placeholder')}
        testID={TestId.PrivateInfo_MailingAddressLine2}
        textContentType="streetAddressLine2"
      />
    </View>
  )
  const city = (
    <TextField
      key="city"
      label={t('newMemberOnboardings:city')}
      name="addressCity"
      placeholder={t('newMemberOnboardings:cityPlaceholder')}
      testID={TestId.PrivateInfo_MailingAddressCity}
      textContentType="addressCity"
    />
  )
  const state = (
    <View key="state" style={styles.cell}>
      <TextField
        autoCapitalize="characters"
        autoComplete="postal-address-region"
        label={t('newMemberOnboardings:state')}
        maxLength={isJapanese() ? undefined : 2}
        name="addressState"
        placeholder={t('newMemberOnboardings:statePlaceholder')}
        testID={TestId.PrivateInfo_MailingAddressState}
        textContentType="addressState"
      />
    </View>
  )
  const zip = (
    <View key="zip" style={styles.cell}>
      <TextField
        autoComplete="postal-code"
        label={t('newMemberOnboardings:zip')}
        name="addressZip"
        placeholder={t('newMemberOnboardings:zipPlaceholder')}
        returnKeyType={isJapanese() ? 'next' : 'done'}
        testID={TestId.PrivateInfo_MailingAddressZip}
        textContentType="postalCode"
      />
    </View>
  )
  const region = (
    <View key="region" style={styles.row}>
      {isJapanese() ? [zip, state] : [state, zip]}
    </View>
  )
  return isJapanese() ? [region, city, street] : [street, city, region]
}

function OwnQuestions() {
  const {form} = useFormContext()
  const questions = useWatch({control: form.control, name: 'customQuestions'})
  return Object.entries(questions).map(([id, question], index) => (
    <TextField
      key={id}
      label={question}
      name={`customResponses.${id}`}
      testID={`${TestId.PrivateInfo_CustomInput}-${index + 1}`}
    />
  ))
}

const styles = StyleSheet.create({
  cell: {flex: 1},
  form: {gap: StyleConstants.SPACING},
  group: {gap: StyleConstants.SPACING / 2},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
})
