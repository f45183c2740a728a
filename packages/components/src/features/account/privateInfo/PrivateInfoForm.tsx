import {useRef} from 'react'
import {useController, useWatch} from 'react-hook-form'
import {StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Addresses} from '@/config/settings'
import {GenderOptions} from '@/model/account/privateInfo/privateInfoRecords'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {DropDownMenu} from '@/ui/choices/DropDownMenu'
import type {MaterialIconName} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {BirthdayFields} from './BirthdayFields'
import {MailingAddressFields} from './MailingAddressFields'
import {DigitField, FormContext, Label, TextField, useFormContext} from './privateInfoFields'
import type {PrivateInfoFormState} from './PrivateInfoFormProvider'

type PrivateInfoFormProps = {
  /** The flow that contains the form. */
  context?: string
  formProps: PrivateInfoFormState
}

/** Fields for the private info that the group asks for, without a title or a button. */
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
        registerInput: (name, input) => void inputs.current.set(name, input),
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
        {showBirthDate && <BirthdayFields />}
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
        {showAddress && <MailingAddressFields />}
        <CustomQuestions />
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

function CustomQuestions() {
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
  form: {gap: StyleConstants.SPACING},
  group: {gap: StyleConstants.SPACING / 2},
})
