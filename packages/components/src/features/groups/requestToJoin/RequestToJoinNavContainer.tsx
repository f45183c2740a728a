import {type ReactNode, useContext, useState} from 'react'
import {Platform, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {GandroTopNav} from '../../../ui/flow/GandroTopNav'
import {DropShadowScrollView} from '../../../ui/layout/DropShadowScrollView'
import {StickyBottomView} from '../../../ui/layout/StickyBottomView'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {CommunityContext} from '../CommunityContext'
import type {RequestToJoinFlowSteps} from './RequestToJoinFlowContext'

type RequestToJoinNavContainerProps = {
  backDisabled?: boolean
  /** Stands above the buttons. */
  bottomElement?: ReactNode
  busy?: boolean
  buttonStyle?: StyleProp<ViewStyle>
  children: ReactNode
  disabled?: boolean
  /** What the main button offers. */
  navButton?: 'continue' | 'getZorviApp'
  onDismiss: (isCompleted: boolean) => void
  onNext: (screen: string) => void
  /** Adds a button that passes the step over. */
  onSkip?: () => void
  /** The step inside. */
  screen: RequestToJoinFlowSteps
  style?: StyleProp<ViewStyle>
  testIdNext?: string
  testIdScroll?: string
  testIdSkip?: string
}

/** The frame of every step. */
export function RequestToJoinNavContainer({
  backDisabled = false,
  bottomElement,
  busy = false,
  buttonStyle,
  children,
  disabled = false,
  navButton = 'continue',
  onDismiss,
  onNext,
  onSkip,
  screen,
  style,
  testIdNext,
  testIdScroll,
  testIdSkip,
}: RequestToJoinNavContainerProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  const {activeColumn, columns} = useContext(GandroContext)
  const [barHeight, setBarHeight] = useState(0)
  const isActive = columns[activeColumn]?.screenName === screen
  return (
    <View style={[styles.step, style]}>
      <GandroTopNav
        backButton={!backDisabled}
        entityImageUrl={communityProfile?.heroImageUrl}
        entityName={communityProfile?.communityName}
        onDismiss={onDismiss}
        title="Join Group"
      />
      <DropShadowScrollView
        contentContainerStyle={[
          styles.content,
          {paddingBottom: StyleConstants.SPACING + barHeight},
        ]}
        keyboardOffset={200}
        testID={testIdScroll}
      >
        {children}
      </DropShadowScrollView>
      {isActive && (
        <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
          <View style={styles.buttons}>
            {bottomElement}
            {onSkip && (
              <NewZorviButton
                label={t('shared:skip')}
                mode="outlined"
                onPress={onSkip}
                size="large"
                testID={testIdSkip}
                width="100%"
              />
            )}
            <NewZorviButton
              busy={busy}
              disabled={disabled}
              label={t(navButton === 'continue' ? 'shared:continue' : 'installApps:getZorviApp')}
              onPress={() => onNext(screen)}
              size="large"
              style={buttonStyle}
              testID={testIdNext}
              width="100%"
            />
          </View>
        </StickyBottomView>
      )}
    </View>
  )
}

const barPadding = StyleConstants.SPACING * 1.5

const styles = StyleSheet.create({
  buttons: {
    gap: StyleConstants.SPACING,
    padding: barPadding,
    // The room that Apple's phones keep under the bar is enough.
    paddingBottom: Platform.OS === 'ios' ? StyleConstants.SPACING / 2 : barPadding,
  },
  content: {
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
  step: {flex: 1},
})
