import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical'
import {useState} from 'react'
import {Platform} from 'react-native'
import {type ButtonIcon, NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewPalette} from '@/ui/look/palette'
import {ZorviListMenu, type ZorviListMenuProps} from './ZorviListMenu'

type ThreeDotMenuProps = Pick<ZorviListMenuProps, 'description' | 'items' | 'title'> & {
  Icon?: ButtonIcon
  backgroundColor?: string
  /** Web only: shows a labelled button instead of an icon. */
  buttonLabel?: string
  color?: string
  iconSize?: number
  testID?: string
}

export function ThreeDotMenu({
  Icon = EllipsisVertical,
  backgroundColor = 'transparent',
  buttonLabel = '',
  color = NewPalette.fg,
  description,
  iconSize,
  items,
  testID = 'three-dot-menu',
  title,
}: ThreeDotMenuProps) {
  const [isOpen, setIsOpen] = useState(false)
  if (items.length === 0) return null

  const open = () => setIsOpen(true)
  return (
    <>
      {Platform.OS === 'web' && buttonLabel ? (
        <NewZorviButton
          IconLeft={Icon}
          color={NewPalette.fg}
          label={buttonLabel}
          onPress={open}
          size="medium"
          testID={testID}
        />
      ) : (
        <ZorviIconButton
          Icon={Icon}
          accessibilityLabel={title ?? buttonLabel}
          backgroundColor={backgroundColor}
          iconColor={color}
          onPress={open}
          size={iconSize}
          testID={testID}
        />
      )}
      <ZorviListMenu
        description={description}
        items={items}
        onDismiss={() => setIsOpen(false)}
        title={title}
        visible={isOpen}
      />
    </>
  )
}
