import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {GandroContext} from '@/ui/flow/GandroContext'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'

const incomeSourceTexts = {
  donations: 'newGroup:meansDonations',
  paidEvents: 'newGroup:meansPaidEvents',
  memberships: 'newGroup:meansMemberships',
  fundraisers: 'newGroup:meansFundraisers',
  merch: 'newGroup:meansMerch',
  other: 'newGroup:meansOther',
} as const

type IncomeSource = keyof typeof incomeSourceTexts
type PaymentSurveyAnswers = Record<IncomeSource, boolean> & {otherText: string}

const noAnswers: PaymentSurveyAnswers = {
  donations: false,
  fundraisers: false,
  memberships: false,
  merch: false,
  other: false,
  otherText: '',
  paidEvents: false,
}

const incomeSources = Object.keys(incomeSourceTexts) as IncomeSource[]

/** Asks how the group collects money. The answers are only sent to analytics. */
export function NewGroupPaymentSurvey() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const [answers, setAnswers] = useState(noAnswers)

  const toggle = (item: IncomeSource) => {
    logger.logEvent(AnalyticsEvent.NewGroup_PaymentSurvey_ItemToggled, {item})
    setAnswers(current => ({...current, [item]: !current[item]}))
  }

  return (
    <NewGroupNavContainer
      onNext={() => {
        logger.logEvent(AnalyticsEvent.NewGroup_PaymentSurvey_Submitted, answers)
        void onNext()
      }}
      onSkip={() => {
        logger.logEvent(AnalyticsEvent.NewGroup_PaymentSurvey_Skipped)
        void onNext()
      }}
      screen={NewGroupFlowSteps.PAYMENTS_SURVEY}
      testIdNext={TestId.NewGroup_PaymentSurveySubmit}
      testIdSkip={TestId.NewGroup_PaymentSurveySkip}
    >
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('newGroup:paymentSurveyQuestion')}
      </ZorviTypography>
      <View style={styles.options}>
        {incomeSources.map(item => (
          <NewZorviCheckbox
            checked={answers[item]}
            key={item}
            label={t(incomeSourceTexts[item])}
            onPress={() => toggle(item)}
          />
        ))}
      </View>
      {answers.other && (
        <NewZorviTextInput
          accessibilityLabel={t(incomeSourceTexts.other)}
          autoCapitalize="words"
          autoFocus
          onChangeText={otherText => setAnswers(current => ({...current, otherText}))}
          testID={TestId.NewGroup_PaymentSurveyOtherInput}
          value={answers.otherText}
        />
      )}
    </NewGroupNavContainer>
  )
}

const styles = StyleSheet.create({options: {gap: 4}})
