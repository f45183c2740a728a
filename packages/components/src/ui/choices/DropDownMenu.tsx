import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {useScrollToError} from '@/ui/inputs/ScrollToErrorContext'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {type ListMenuItem, ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {SelectButton} from './SelectButton'

type DropDownMenuProps = {
  error?: boolean | string
  /** Each item's `onPress` stores the choice. */
  items: readonly ListMenuItem[]
  placeholder?: string
  testID?: string
  title?: string
  /** The key of the chosen item. */
  value?: string
}

export function DropDownMenu({error, items, placeholder, testID, title, value}: DropDownMenuProps) {
  const [isOpen, setIsOpen] = useState(false)
  const scrollTarget = useScrollToError(Boolean(error), false)
  const chosen = items.find(({key}) => key === value)

  return (
    <View ref={scrollTarget}>
      <SelectButton
        isOpen={isOpen}
        name={[title, chosen?.label || placeholder]}
        onOpen={() => setIsOpen(true)}
        style={[styles.field, isOpen && styles.openField, Boolean(error) && styles.wrongField]}
        testID={testID}
      >
        {chosen?.icon && (
          <MaterialIcon
            color={NewPalette.grey[500]}
            name={chosen.icon}
            size={22}
            style={styles.icon}
          />
        )}
        <ZorviTypography
          color={chosen?.label ? NewPalette.fg : NewPalette.grey[500]}
          numberOfLines={1}
          style={styles.text}
        >
          {chosen?.label || placeholder}
        </ZorviTypography>
        <ChevronDown color={NewPalette.fg} size={30} />
      </SelectButton>
      <ZorviInputHelper error={error} />
      <ZorviListMenu
        items={items}
        onDismiss={() => setIsOpen(false)}
        title={title}
        visible={isOpen}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  field: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    minHeight: 48,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  icon: {paddingRight: 8},
  // Less padding makes up for the wider border, so the text doesn't move.
  openField: {
    borderColor: NewPalette.grey[950],
    borderWidth: 2,
    paddingHorizontal: StyleConstants.SPACING - 1,
  },
  text: {flex: 1},
  wrongField: {
    borderColor: NewPalette.error.base,
    borderWidth: 1,
    paddingHorizontal: StyleConstants.SPACING,
  },
})
