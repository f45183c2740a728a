import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {FlowTopNav} from '../../../ui/flow/FlowTopNav'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {HorizontalSeparator} from '../../../ui/layout/HorizontalSeparator'
import {NavigationBar} from '../../../ui/layout/NavigationBar'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {CommunityContext} from '../CommunityContext'
import type {NewMemberOnboardingStep} from './NewMemberOnboardingStep'

type OnboardingNavContainerProps = {
  busy?: boolean
  /** "Continue" without one. */
  buttonLabel?: string
  children: ReactNode
  /** What the main button does; without it, it leads to the next step. */
  onNext?: () => void
  /** Adds a button that passes the step over. */
  onSkip?: () => void
  /** The step inside. */
  screen: NewMemberOnboardingStep
  testIdNext?: string
  testIdScroll?: string
  testIdSkip?: string
}

/** The frame of every onboarding step but the last. */
export function OnboardingNavContainer({
  busy = false,
  buttonLabel,
  children,
  onNext,
  onSkip,
  screen,
  testIdNext,
  testIdScroll,
  testIdSkip,
}: OnboardingNavContainerProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  const flow = useContext(GandroContext)
  const isActive = flow.columns[flow.activeColumn]?.screenName === screen
  return (
    <View style={styles.step}>
      <FlowTopNav
        entityImageUrl={communityProfile?.heroImageUrl}
        entityName={communityProfile?.communityName}
        onBack={flow.onBack}
        onDismiss={() => flow.onDismiss(false)}
        title={t('newMemberOnboardings:joinGroup')}
      />
      <DropShadowScrollView
        contentContainerStyle={styles.content}
        keyboardOffset={200}
        testID={testIdScroll}
      >
        {children}
      </DropShadowScrollView>
      {isActive && (
        <>
          <HorizontalSeparator size={0} />
          <NavigationBar
            busy={busy}
            buttonLabel={buttonLabel ?? t('shared:continue')}
            onNext={onNext ?? (() => void flow.onNext())}
            onSkip={onSkip}
            testID={testIdNext}
            testIdSkip={testIdSkip}
          />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  content: {
    gap: StyleConstants.SPACING,
    paddingBottom: 100,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
  step: {flex: 1},
})
