import Flag from 'lucide-react-native/icons/flag'
import Pencil from 'lucide-react-native/icons/pencil'
import Sparkles from 'lucide-react-native/icons/sparkles'
import Trash from 'lucide-react-native/icons/trash-2'
import {useState} from 'react'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {PureNewBadge} from '@/ui/badges/PureNewBadge'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {
  type ListMenuItem,
  ZorviListMenu,
  type ZorviListMenuProps,
} from '@/ui/overlays/menus/ZorviListMenu'
import {Example} from './Example'

const items: ListMenuItem[] = [
  {Icon: Pencil, key: 'edit', label: 'Edit', right: <GreenBadge size="small" value={3} />},
  {
    Icon: Sparkles,
    badge: <PureNewBadge />,
    key: 'draw',
    label: 'Draw a cover photo',
    primary: true,
    subLabel: 'Describe the photo you have in mind and pick one of several suggestions for it.',
  },
  {Icon: Flag, disabled: true, key: 'report', label: 'Report'},
  {Icon: Trash, color: NewPalette.error.base, key: 'delete', label: 'Delete'},
]

const manyItems = Array.from({length: 30}, (_, index) => ({
  icon: 'account-outline' as const,
  label: `Member ${index + 1}`,
}))

const menus: Record<string, Partial<ZorviListMenuProps>> = {
  buttons: {items, mode: 'button', title: 'Photo options'},
  plain: {horizontalSeparator: false, items},
  rows: {
    closeButton: true,
    description: 'What would you like to do with this photo?',
    items,
    title: 'Photo options',
  },
  scrolling: {items: manyItems, title: 'Members', underLine: true},
}

export function MenuExamples() {
  const [openMenu, setOpenMenu] = useState('')
  return (
    <>
      {Object.entries(menus).map(([name, menu]) => (
        <Example key={name} title={`list menu: ${name}`}>
          <NewZorviButton
            label={`Open ${name}`}
            mode="outlined"
            onPress={() => setOpenMenu(name)}
          />
          <ZorviListMenu
            items={items}
            {...menu}
            onDismiss={() => setOpenMenu('')}
            visible={openMenu === name}
          />
        </Example>
      ))}
    </>
  )
}
