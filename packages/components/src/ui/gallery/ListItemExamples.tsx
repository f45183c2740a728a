import Bell from 'lucide-react-native/icons/bell'
import CreditCard from 'lucide-react-native/icons/credit-card'
import LogOut from 'lucide-react-native/icons/log-out'
import {useState} from 'react'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {SquircleListItem} from '@/ui/cards/SquircleListItem'
import {DropDownMenu} from '@/ui/choices/DropDownMenu'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {ZorviMaskInput} from '@/ui/inputs/ZorviMaskInput'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {Example} from './Example'

const digit = /\d/
const phoneMask = [
  '(',
  digit,
  digit,
  digit,
  ')',
  ' ',
  digit,
  digit,
  digit,
  '-',
  digit,
  digit,
  digit,
  digit,
]

export function ListItemExamples() {
  const [phone, setPhone] = useState('')
  const [filter, setFilter] = useState('')
  const [day, setDay] = useState<string>()
  const days = ['Saturday', 'Sunday'].map(label => ({
    icon: 'calendar' as const,
    key: label,
    label,
    onPress: () => setDay(label),
  }))
  return (
    <>
      <Example title="rows">
        <ZorviTextListItem Icon={Bell} isNew title="Notifications" />
        <ZorviTextListItem
          Icon={CreditCard}
          badge={<GreenBadge size="tiny" value={3} />}
          description="What you pay to your groups, and with which card"
          title="Payments and memberships of all of your groups"
        />
        <ZorviTextListItem Icon={CreditCard} busy title="Busy" />
        <ZorviTextListItem
          Icon={LogOut}
          chevron={false}
          color={NewPalette.error.base}
          title="Sign out"
        />
        <SquircleListItem label="The Hiking Club of the North Side" onPress={() => {}} />
        <SquircleListItem
          badge={<GreenBadge containerStyle={{marginLeft: 8}} size="tiny" value={12} />}
          icon="heart"
          label="Book club"
        />
      </Example>
      <Example title="filter">
        <ZorviFilterInput label="Search by name" onChangeText={setFilter} value={filter} />
        <ZorviFilterInput align="flex-start" label="Filter topics" loading value="Hiking" />
      </Example>
      <Example title="masked field">
        <ZorviMaskInput
          helperText="We send a code to this number."
          keyboardType="phone-pad"
          mask={phoneMask}
          onChangeText={setPhone}
          placeholder="(555) 010-0199"
          value={phone}
        />
        <ZorviMaskInput error="That number is too short" mask={phoneMask} value="(555) 01" />
        <ZorviMaskInput editable={false} mask={phoneMask} value="(555) 010-0199" />
      </Example>
      <Example title="drop-down field">
        <DropDownMenu items={days} placeholder="Choose a day" title="Day" value={day} />
        <DropDownMenu error="Choose a day first" items={days} placeholder="Choose a day" />
      </Example>
      <Example title="error">
        <ErrorMessage />
      </Example>
    </>
  )
}
