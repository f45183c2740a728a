import Calendar from 'lucide-react-native/icons/calendar'
import Mail from 'lucide-react-native/icons/mail'
import Search from 'lucide-react-native/icons/search'
import X from 'lucide-react-native/icons/x'
import {type ComponentProps, useState} from 'react'
import {View} from 'react-native'
import {ZorviCheckbox} from '@/ui/choices/ZorviCheckbox'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {Example} from './Example'

const longText =
  'We meet at the north gate, next to the old station. Bring water, a hat and shoes that may get wet. If it rains in the morning we start an hour later; the chat has the latest news. Children are welcome as long as somebody keeps an eye on them at the river.'

type FieldProps = ComponentProps<typeof NewZorviTextInput>

function Field({value: firstValue = '', ...props}: FieldProps) {
  const [value, setValue] = useState(firstValue)
  return <NewZorviTextInput {...props} onChangeText={setValue} value={value} />
}

const fields: Record<string, FieldProps> = {
  empty: {label: 'Name', placeholder: 'First and last name'},
  filled: {label: 'Name', value: 'Hanako Yamada'},
  'with an icon': {LeftIcon: Mail, label: 'Email', placeholder: 'name@example.com'},
  'with a control at the end': {
    LeftIcon: Search,
    accessibilityLabel: 'Search',
    RightComponent: <X color={NewPalette.grey[950]} size={16} />,
    value: 'A long search text that does not fit into the field on a phone',
  },
  marked: {error: true, label: 'Name', value: '???'},
  'with an error': {error: 'Please enter a name', label: 'Name', placeholder: 'Your name'},
  'read-only': {editable: false, label: 'Email', value: 'hanako@example.com'},
  'characters left': {characterCount: 20, label: 'Title', value: 'Walk by the river'},
  'too many characters, with an error': {
    accessibilityLabel: 'Title',
    characterCount: 10,
    error: 'This title is too long',
    value: 'Walk by the river',
  },
  'several lines': {label: 'Description', multiline: true, placeholder: 'What is it about?'},
  'a long text': {label: 'Description', multiline: true, value: longText},
  'opens something': {
    LeftIcon: Calendar,
    label: 'Date',
    onPress: () => undefined,
    placeholder: 'Choose a date',
    presentationOnly: true,
    value: undefined,
  },
}

export function InputExamples() {
  const [isChecked, setIsChecked] = useState(true)
  const toggle = () => setIsChecked(!isChecked)
  return (
    <>
      {Object.entries(fields).map(([title, props]) => (
        <Example key={title} title={title}>
          <View>
            {props.presentationOnly ? <NewZorviTextInput {...props} /> : <Field {...props} />}
          </View>
        </Example>
      ))}
      <Example title="checkbox">
        <ZorviCheckbox checked={isChecked} label="Tell all members" onPress={toggle} />
        <ZorviCheckbox checked={!isChecked} label="Tell nobody" onPress={toggle} />
        <ZorviCheckbox checked disabled label="Disabled" />
      </Example>
    </>
  )
}
