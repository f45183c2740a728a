import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {FlowTopNav} from '@/ui/flow/FlowTopNav'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroContext} from '@/ui/flow/GandroContext'
import {GandroStep, type GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {GandroTopNav} from '@/ui/flow/GandroTopNav'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

function FlowStep({screenName}: GandroStepComponentProps) {
  const {onDismiss, onNext} = useContext(GandroContext)
  return (
    <>
      <GandroTopNav entityName="The Hiking Club" onDismiss={onDismiss} title="Join Group" />
      <View style={styles.step}>
        <ZorviTypography>{screenName}</ZorviTypography>
        <NewZorviButton debounce={false} label="Next" onPress={() => void onNext()} size="medium" />
      </View>
    </>
  )
}

/** Simulates a step that waits for the back end. */
function SlowStep(props: GandroStepComponentProps) {
  return <FlowStep {...props} />
}
SlowStep.shouldShow = () => new Promise<boolean>(resolve => setTimeout(() => resolve(true), 1000))

export function FlowExamples() {
  const [outcome, setOutcome] = useState('')
  return (
    <>
      <Example title={`steps ${outcome}`}>
        <View style={styles.flow}>
          <GandroContainer
            context="controls"
            dismissBehavior={{resetFlow: false}}
            onDismiss={completed => setOutcome(completed ? '(completed)' : '(closed)')}
          >
            <GandroStep component={FlowStep} screenName="First step" />
            <GandroStep component={SlowStep} screenName="Slow step" />
            <GandroStep component={FlowStep} screenName="Last step" />
          </GandroContainer>
        </View>
      </Example>
      <Example title="top bar">
        <FlowTopNav
          entityImageUrl="https://zorvi.example/missing.jpg"
          entityName="A walk around the lake with everybody and their dogs"
        />
      </Example>
      <Example title="loading">
        <View style={styles.loading}>
          <LoadingScreen />
          <LoadingScreen darkMode />
        </View>
      </Example>
    </>
  )
}

const styles = StyleSheet.create({
  flow: {height: 240},
  loading: {flexDirection: 'row', height: 160},
  step: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
