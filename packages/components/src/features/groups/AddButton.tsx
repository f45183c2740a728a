import CirclePlus from 'lucide-react-native/icons/circle-plus'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewPalette} from '@/ui/look/palette'

type AddButtonProps = {label: string; onPress: () => void; testID?: string}

/** The plus button beside a section's title. */
export const AddButton = ({label, onPress, testID}: AddButtonProps) => (
  <SimpleIconButton
    Icon={CirclePlus}
    accessibilityLabel={label}
    color={NewPalette.secondary.base}
    onPress={onPress}
    size={20}
    testID={testID}
  />
)
