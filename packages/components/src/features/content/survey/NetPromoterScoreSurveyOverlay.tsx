import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {ACTION_HIDE_NPS_BANNER} from '@/model/auth/surveysSlice'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {requestAppReview} from '@/model/device/appReview'
import {useIsAppReviewAvailable} from '@/model/device/useIsAppReviewAvailable'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export enum NpsSurveyStep {
  NPS = 0,
  FEEDBACK = 1,
  SUCCESS = 3,
}

const scores = Array.from({length: 11}, (_, score) => score)
const initialAnswer = {feedback: '', isTextMissing: false, score: -1, step: NpsSurveyStep.NPS}

type SurveyProps = {onClose: () => void; visible: boolean}

/** Asks how likely the user is to recommend the app, and why. */
export function NetPromoterScoreSurveyOverlay({onClose, visible}: SurveyProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)
  const [answer, setAnswer] = useState(initialAnswer)
  const change = (changes: Partial<typeof initialAnswer>) =>
    setAnswer(current => ({...current, ...changes}))
  const {feedback, isTextMissing, score, step} = answer

  const close = () => {
    dispatch(ACTION_HIDE_NPS_BANNER())
    onClose()
    // Resets after the closing animation.
    setTimeout(() => setAnswer(initialAnswer), 1000)
  }
  const store = () => {
    FirebaseDatabase()
      .ref('/npsSurveys')
      .push({feedback, score, timestamp: FirebaseServerTimestamp(), userId})
      .catch((error: unknown) => logger.logError(error, 'failed to store a survey'))
    change({step: NpsSurveyStep.SUCCESS})
  }

  return (
    <ZorviModal
      accessibilityLabel={t(step === NpsSurveyStep.FEEDBACK ? 'survey:improve' : 'survey:question')}
      dismissable={false}
      style={styles.box}
      visible={visible}
    >
      {step === NpsSurveyStep.NPS && (
        <ScoreStep
          onChange={newScore => change({score: newScore})}
          onDecline={() => {
            logger.logEvent(AnalyticsEvent.SURVEY_NPS_DISMISS)
            close()
          }}
          onSubmit={() => {
            logger.logEvent(AnalyticsEvent.SURVEY_NPS_SUBMIT, {score})
            change({step: NpsSurveyStep.FEEDBACK})
          }}
          score={score}
        />
      )}
      {step === NpsSurveyStep.FEEDBACK && (
        <FeedbackStep
          isTextMissing={isTextMissing}
          onChange={text => change({feedback: text, isTextMissing: false})}
          onSkip={score > 6 ? store : undefined}
          onSubmit={() => (feedback ? store() : change({isTextMissing: true}))}
          text={feedback}
        />
      )}
      {step === NpsSurveyStep.SUCCESS && <ThanksStep onClose={close} score={score} />}
    </ZorviModal>
  )
}

type ScoreStepProps = {
  onChange: (score: number) => void
  onDecline: () => void
  onSubmit: () => void
  score: number
}

function ScoreStep({onChange, onDecline, onSubmit, score}: ScoreStepProps) {
  const {t} = useTranslation()
  return (
    <View style={styles.step}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('survey:question')}
      </ZorviTypography>
      <View style={styles.ends}>
        <ZorviTypography variant="caption-regular">{t('survey:notLikely')}</ZorviTypography>
        <ZorviTypography variant="caption-regular">{t('survey:veryLikely')}</ZorviTypography>
      </View>
      <View role="radiogroup" style={styles.scores}>
        {scores.map(choice => (
          <ChoicePressable
            accessibilityLabel={String(choice)}
            hitSlop={{bottom: 8, top: 8}}
            isChosen={choice === score}
            key={choice}
            onPress={() => onChange(choice)}
            role="radio"
            style={[styles.score, choice === score && styles.chosen]}
          >
            <ZorviTypography
              allowFontScaling={false}
              color={choice === score ? NewPalette.bg : NewPalette.fg}
              variant={choice === score ? 'body2-semibold' : 'body2-regular'}
            >
              {choice}
            </ZorviTypography>
          </ChoicePressable>
        ))}
      </View>
      <View style={styles.buttons}>
        <NewZorviButton label={t('shared:notNow')} mode="text" onPress={onDecline} size="medium" />
        <NewZorviButton
          disabled={score < 0}
          label={t('shared:submit')}
          onPress={onSubmit}
          size="medium"
        />
      </View>
    </View>
  )
}

type FeedbackStepProps = {
  isTextMissing: boolean
  onChange: (text: string) => void
  /** Undefined for low scores, which need a reason. */
  onSkip?: () => void
  onSubmit: () => void
  text: string
}

function FeedbackStep({isTextMissing, onChange, onSkip, onSubmit, text}: FeedbackStepProps) {
  const {t} = useTranslation()
  return (
    <View style={styles.step}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('survey:improve')}
      </ZorviTypography>
      <NewZorviTextInput
        accessibilityLabel={t('survey:improve')}
        autoFocus
        error={isTextMissing && t('survey:textMissing')}
        maxHeight={160}
        multiline
        numberOfLines={4}
        onChangeText={onChange}
        value={text}
      />
      <View style={styles.buttons}>
        {onSkip && (
          <NewZorviButton label={t('shared:skip')} mode="text" onPress={onSkip} size="medium" />
        )}
        <NewZorviButton label={t('shared:submit')} onPress={onSubmit} size="medium" />
      </View>
    </View>
  )
}

function ThanksStep({onClose, score}: {onClose: () => void; score: number}) {
  const logger = useLoggingService()
  const canReview = useIsAppReviewAvailable() && score === 10
  const {t} = useTranslation()
  const review = async () => {
    onClose()
    const isLaunched = await requestAppReview()
    if (isLaunched) logger.logEvent(AnalyticsEvent.InAppReview_Launched, {context: 'NPS'})
  }
  return (
    <View style={styles.step}>
      <ZorviTypography align="center" style={styles.hands}>
        🙌
      </ZorviTypography>
      <ZorviTypography align="center">{t('survey:thanks')}</ZorviTypography>
      {canReview && <ZorviTypography align="center">{t('survey:askForReview')}</ZorviTypography>}
      <View style={styles.buttons}>
        <NewZorviButton label={t('shared:close')} mode="text" onPress={onClose} size="medium" />
        {canReview && (
          <NewZorviButton label={t('survey:review')} onPress={() => void review()} size="medium" />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {marginBottom: 200, maxWidth: 500, width: '92%'},
  buttons: {flexDirection: 'row', gap: 8, justifyContent: 'flex-end'},
  chosen: {backgroundColor: NewPalette.primary.base, borderColor: NewPalette.primary.base},
  ends: {flexDirection: 'row', justifyContent: 'space-between'},
  hands: {fontSize: 48, lineHeight: 64},
  score: {
    alignItems: 'center',
    aspectRatio: 1,
    backgroundColor: NewPalette.grey[100],
    borderColor: NewPalette.grey[500],
    borderRadius: 4,
    borderWidth: 1,
    justifyContent: 'center',
    width: '8%',
  },
  scores: {flexDirection: 'row', justifyContent: 'space-between'},
  step: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
