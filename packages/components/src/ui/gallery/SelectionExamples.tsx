import Bell from 'lucide-react-native/icons/bell'
import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import {useState} from 'react'
import {View} from 'react-native'
import {PureNewBadge} from '@/ui/badges/PureNewBadge'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {NewZorviSelect} from '@/ui/choices/NewZorviSelect'
import {NewZorviSelector} from '@/ui/choices/NewZorviSelector'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {ZorviRadioButton} from '@/ui/choices/ZorviRadioButton'
import {ZorviPathInput} from '@/ui/inputs/ZorviPathInput'
import {HeaderToggle} from '@/ui/layout/HeaderToggle'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

const options = [
  {Icon: Eye, label: 'Visible to members', subLabel: 'Everyone sees this plan', value: 'all'},
  {Icon: EyeOff, label: 'Hidden', subLabel: 'Only admins see this plan', value: 'admins'},
  {disabled: true, label: 'Invited people only', value: 'invited'},
]

const topics = {
  private: {Icon: EyeOff, description: 'Only participants see it', title: 'private topic'},
  public: {Icon: Eye, description: 'Visible to all members', title: 'public topic'},
}

export function SelectionExamples() {
  const [isOn, setIsOn] = useState(true)
  const [chosen, setChosen] = useState('all')
  const [topic, setTopic] = useState<keyof typeof topics>('public')
  const [path, setPath] = useState('riverside-runners')
  const toggle = () => setIsOn(!isOn)
  return (
    <>
      <Example title="switch rows">
        <SwitchControl onValue={setIsOn} title="Waitlist" value={isOn} />
        <SwitchControl
          Icon={Bell}
          badge="Beta"
          description="We tell you a day before, so that you can still give your place to a friend."
          infoBubble={{body: 'Reminders reach everyone who is going.', title: 'Reminders'}}
          onValue={setIsOn}
          title="Reminders before the event"
          value={isOn}
        />
        <SwitchControl
          Badge={<PureNewBadge />}
          disabled
          onValue={setIsOn}
          title="Disabled"
          value={isOn}
        />
        <SwitchControl loading onValue={setIsOn} title="Loading" value={isOn} />
      </Example>
      <Example title="checkbox rows">
        <NewZorviCheckbox checked={isOn} label="Photographers" onPress={toggle} />
        <NewZorviCheckbox
          checked={!isOn}
          label="A long answer of a poll that needs more than one line on a phone"
          onPress={toggle}
          right={<ZorviTypography variant="body2-regular">3 votes</ZorviTypography>}
        />
        <NewZorviCheckbox checked disabled label="Disabled" />
      </Example>
      <Example title="radio buttons">
        <View role="radiogroup">
          {options.map(({disabled, label, value}) => (
            <ZorviRadioButton
              disabled={disabled}
              key={value}
              label={label}
              onPress={() => setChosen(value)}
              selectedValue={chosen}
              value={value}
            />
          ))}
        </View>
      </Example>
      <Example title="select">
        <NewZorviSelect
          onChange={setChosen}
          options={options}
          title="Who sees this plan?"
          value={chosen}
        />
        <NewZorviSelect disabled onChange={setChosen} options={options} />
      </Example>
      <Example title="selector">
        <NewZorviSelector items={topics} onChange={setTopic} title="Visibility" value={topic} />
      </Example>
      <Example title="sections">
        <HeaderToggle defaultShown title="Open section">
          <ZorviTypography>What the section holds.</ZorviTypography>
        </HeaderToggle>
        <HeaderToggle justifyContent="space-between" title="Closed section">
          <ZorviTypography>What the section holds.</ZorviTypography>
        </HeaderToggle>
      </Example>
      <Example title="link path">
        <ZorviPathInput
          helperText="Letters, digits and hyphens"
          onChange={setPath}
          prefix="zorvi.test/"
          value={path}
        />
        <ZorviPathInput
          error="Group link already taken!"
          onChange={setPath}
          prefix="zorvi.test/"
          value={path}
        />
      </Example>
    </>
  )
}
