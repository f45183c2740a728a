import {View} from 'react-native'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {InAppTutorial} from '@/ui/tips/InAppTutorial'
import {InfoBubble} from '@/ui/tips/InfoBubble'
import {Example} from './Example'

const text = 'Add an email address, so that you can sign in on another phone.'

export function TipExamples() {
  return (
    <>
      {(['dark', 'danger', 'vibrant'] as const).map(variant => (
        <Example key={variant} title={variant}>
          <DismissableTip maxImpressions={null} text={text} variant={variant} />
        </Example>
      ))}
      <Example title="with a header, medium, pressable">
        <DismissableTip
          header="Don't lose your account"
          iconSize="medium"
          maxImpressions={null}
          onPress={() => undefined}
          size="medium"
          text={text}
        />
      </Example>
      <Example title="without icon and cross">
        <DismissableTip Icon={null} dismissable={false} maxImpressions={null} text={text} />
      </Example>
      <Example title="tutorial">
        <InAppTutorial
          buttons={[{label: 'Later'}, {label: 'Show me', style: 'primary'}]}
          text="See who came, and thank them with one press."
          title="Attendance"
          visible
        />
      </Example>
      <Example title="tutorial without buttons">
        <InAppTutorial text="See who came, and thank them with one press." visible />
      </Example>
      <Example title="info bubble">
        <View style={ViewStyles.Row}>
          <ZorviTypography>Priority access</ZorviTypography>
          <InfoBubble
            bodyText="Let some members register before everyone else."
            learnMoreUrl="https://example.com"
            size={18}
            titleText="Priority access"
          />
        </View>
      </Example>
    </>
  )
}
