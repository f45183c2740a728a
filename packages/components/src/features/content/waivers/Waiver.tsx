import {useEffect} from 'react'
import {ScrollView, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useWaiver, WaiverUiState} from './WaiverContext'

type WaiverProps = {
  /** Event registration renders its own checkbox and button. */
  context?: 'eventRegistrationFlow'
}

/** The waiver's text, with the checkbox and button to sign it. */
export function Waiver({context}: WaiverProps) {
  const logger = useLoggingService()
  const {height} = useWindowDimensions()
  const {t} = useTranslation()
  useEffect(() => void WarmUpFunction('waivers-saveESignature', logger), [logger])

  if (context === 'eventRegistrationFlow') {
    return (
      <View style={styles.step}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('waiverCollections:signWaiver')}
        </ZorviTypography>
        <HorizontalSeparator />
        <View style={{height: height / 2}}>
          <WaiverText />
        </View>
      </View>
    )
  }
  return (
    <View style={styles.screen}>
      <WaiverText />
      <WaiverFooter />
    </View>
  )
}

function WaiverText() {
  const {document} = useWaiver()
  const {t} = useTranslation()
  return (
    <ScrollView
      contentContainerStyle={styles.text}
      // While registering for an event, it is inside the step's ScrollView.
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      style={styles.pane}
    >
      {document ? (
        <ZorviTypography>{document.body}</ZorviTypography>
      ) : (
        <View style={styles.loading}>
          <Spinner />
          <ZorviTypography>{t('shared:loading')}...</ZorviTypography>
          <SlowLoadingNote />
        </View>
      )}
    </ScrollView>
  )
}

/** The checkbox for agreeing to the waiver. */
export function WaiverConsent() {
  const {communityProfile, consent, document, hasTextChanged, title, toggleConsent, uiState} =
    useWaiver()
  const {t} = useTranslation()
  return (
    <View>
      {hasTextChanged && (
        <ZorviTypography color={NewPalette.error.base} role="alert" variant="body2-regular">
          {t('waiverCollections:textChanged')}
        </ZorviTypography>
      )}
      <NewZorviCheckbox
        checked={consent}
        disabled={!document || uiState === WaiverUiState.SAVING_CONSENT}
        label={
          <ZorviTypography>
            <TranslatedMarkup
              components={{bold: <ZorviTypography variant="body1-semibold" />}}
              i18nKey="waiverCollections:agreements"
              values={{
                communityName: communityProfile?.communityName ?? '',
                documentTitle: title ?? '',
              }}
            />
          </ZorviTypography>
        }
        onPress={toggleConsent}
        testID={TestId.Waiver_ConsentBox}
      />
    </View>
  )
}

/** Shows an error from signing. The checkbox stays checked, so that the user can retry. */
export function WaiverErrorAlert() {
  const {failureKey, setUiState, uiState} = useWaiver()
  const {t} = useTranslation()
  return uiState === WaiverUiState.ERROR ? (
    <ZorviAlert
      onDismiss={() => setUiState(WaiverUiState.IDLE)}
      text={[t('shared:genericErrorShort'), t(failureKey)]}
    />
  ) : null
}

function WaiverFooter() {
  const {consent, document, sign, uiState} = useWaiver()
  const {t} = useTranslation()
  return (
    <View style={styles.footer}>
      <WaiverConsent />
      <HorizontalSeparator />
      <NewZorviButton
        busy={uiState === WaiverUiState.SAVING_CONSENT}
        disabled={!consent || !document}
        label={t('shared:continue')}
        onPress={() => void sign()}
        size="medium"
        testID={TestId.Waiver_Continue}
      />
      <WaiverErrorAlert />
    </View>
  )
}

const styles = StyleSheet.create({
  footer: {gap: StyleConstants.SPACING / 2, padding: StyleConstants.SPACING},
  loading: {alignItems: 'center', gap: StyleConstants.SPACING / 2, padding: StyleConstants.SPACING},
  pane: {flex: 1},
  screen: {flex: 1},
  step: {gap: StyleConstants.SPACING / 2},
  text: {padding: StyleConstants.SPACING},
})
