import {type ReactNode, useContext} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {GandroContext} from '../../ui/flow/GandroContext'
import {GandroTopNav} from '../../ui/flow/GandroTopNav'
import {useSystemBack} from '../../ui/flow/useSystemBack'
import {DropShadowScrollView} from '../../ui/layout/DropShadowScrollView'
import {StickyBottomView} from '../../ui/layout/StickyBottomView'
import {StyleConstants} from '../../ui/look/styleConstants'
import {useTranslation} from '../../ui/translations/useTranslation'
import {useNewGroupFlowState} from './NewGroupFlowContext'
import {type NewGroupFlowStep, NewGroupFlowSteps} from './NewGroupFlowSteps'
import {NewGroupTexts} from './newGroupTexts'

type NewGroupNavContainerProps = {
  backDisabled?: boolean
  /** "Next" without one. */
  buttonLabel?: string
  buttonStyle?: StyleProp<ViewStyle>
  /** Something is being saved: nobody leaves the step meanwhile. */
  busy?: boolean
  children: ReactNode
  disabled?: boolean
  onNext: (screen: NewGroupFlowStep) => void
  /** Adds a button that passes the step over. */
  onSkip?: (screen: NewGroupFlowStep) => void
  /** The step inside. */
  screen: NewGroupFlowStep
  testIdNext?: string
  testIdScroll?: string
  testIdSkip?: string
}

const captions: Partial<Record<NewGroupFlowStep, string>> = {
  [NewGroupFlowSteps.EDUCATION]: NewGroupTexts.education,
  [NewGroupFlowSteps.EDIT_PROFILE]: NewGroupTexts.editProfile,
  [NewGroupFlowSteps.GROUP_NAME]: NewGroupTexts.groupName,
}

/** The frame of every step. */
export function NewGroupNavContainer({
  backDisabled = false,
  buttonLabel,
  buttonStyle,
  busy = false,
  children,
  disabled = false,
  onNext,
  onSkip,
  screen,
  testIdNext,
  testIdScroll,
  testIdSkip,
}: NewGroupNavContainerProps) {
  const {t} = useTranslation()
  const {activeColumn, columns, onBack} = useContext(GandroContext)
  const [{communityName, communityPhotoUri}] = useNewGroupFlowState()
  const isActive = columns[activeColumn]?.screenName === screen
  const canGoBack = !backDisabled && !busy
  // From the first step one leaves as from any other screen.
  useSystemBack(isActive && activeColumn > 0, () => canGoBack && onBack())

  return (
    <View style={styles.step}>
      <GandroTopNav
        backButton={canGoBack}
        closeButton={false}
        entityImageUrl={communityPhotoUri}
        entityName={captions[screen] ?? communityName}
        title={t('newGroup:newGroup')}
      />
      <DropShadowScrollView
        contentContainerStyle={styles.content}
        keyboardOffset={200}
        testID={testIdScroll}
      >
        {children}
      </DropShadowScrollView>
      {isActive && (
        <StickyBottomView style={styles.bar}>
          <View style={[styles.buttons, buttonStyle]}>
            {onSkip && (
              <NewZorviButton
                disabled={busy}
                label={t('shared:skip')}
                mode="outlined"
                onPress={() => onSkip(screen)}
                size="large"
                testID={testIdSkip}
                width="100%"
              />
            )}
            <NewZorviButton
              busy={busy}
              disabled={disabled}
              label={buttonLabel ?? t('shared:next')}
              onPress={() => onNext(screen)}
              size="large"
              testID={testIdNext}
              width="100%"
            />
          </View>
        </StickyBottomView>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // Stands under the content instead of over it: steps are as long as they are.
  bar: {position: 'relative'},
  buttons: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  step: {flex: 1},
})
