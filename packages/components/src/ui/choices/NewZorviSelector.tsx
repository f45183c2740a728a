import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {SelectButton} from './SelectButton'
import {type SelectorItem, ZorviContextualMenuSelector} from './ZorviContextualMenuSelector'

type NewZorviSelectorProps<Key extends string> = {
  items: Record<Key, SelectorItem>
  onChange: (key: Key) => void
  /** Accessible name of the choice. The visible title is drawn by the caller. */
  title: string
  value: Key
}

/** Shows the chosen item with its description; opens a sheet with all items. */
export function NewZorviSelector<Key extends string>({
  items,
  onChange,
  title,
  value,
}: NewZorviSelectorProps<Key>) {
  const [isOpen, setIsOpen] = useState(false)
  const {Icon, description, title: chosen} = items[value]

  return (
    <View>
      <SelectButton
        isOpen={isOpen}
        name={[title, chosen]}
        onOpen={() => setIsOpen(true)}
        style={styles.row}
        testID={TestId.Topics_PrivateSwitch}
      >
        {Icon && (
          <>
            <Icon color={NewPalette.grey[990]} size={16} />
            <Spacer size={8} />
          </>
        )}
        <ZorviTypography color={NewPalette.grey[990]} style={styles.title} variant="body2-regular">
          {chosen}
        </ZorviTypography>
        <ChevronRight color={NewPalette.grey[990]} size={16} />
      </SelectButton>
      {description ? (
        <ZorviTypography
          color={NewPalette.grey[500]}
          style={styles.description}
          variant="body2-regular"
        >
          {description}
        </ZorviTypography>
      ) : null}
      <ZorviContextualMenuSelector
        accessibilityLabel={title}
        items={items}
        onChange={onChange}
        onDismiss={() => setIsOpen(false)}
        value={value}
        visible={isOpen}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  description: {marginTop: 8},
  row: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[500],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    padding: 14,
  },
  title: {flex: 1, textTransform: 'capitalize'},
})
