import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {SelectButton} from './SelectButton'
import {ChoicePressable} from './ChoicePressable'

export type SelectOption<Value extends boolean | string = boolean | string> = {
  Icon?: ButtonIcon
  disabled?: boolean
  label: string
  subLabel?: string
  testID?: string
  value: Value
}

type NewZorviSelectProps<Value extends boolean | string> = {
  disabled?: boolean
  onChange: (value: Value) => void
  options: readonly SelectOption<Value>[]
  testID?: string
  title?: string
  value?: Value
}

/** Shows the chosen option; opens a sheet with all options. */
export function NewZorviSelect<Value extends boolean | string>({
  disabled = false,
  onChange,
  options,
  testID,
  title,
  value,
}: NewZorviSelectProps<Value>) {
  const [isOpen, setIsOpen] = useState(false)
  const shownOption = options.find(option => option.value === value) ?? options[0]

  const close = () => setIsOpen(false)
  const choose = (chosen: Value) => {
    onChange(chosen)
    close()
  }

  return (
    <>
      <SelectButton
        disabled={disabled}
        isOpen={isOpen}
        name={[title, shownOption?.label, shownOption?.subLabel]}
        onOpen={() => setIsOpen(true)}
        style={[styles.box, disabled && styles.disabled]}
        testID={testID}
      >
        {shownOption && <OptionContent color={NewPalette.grey[950]} option={shownOption} />}
        <ChevronDown color={NewPalette.grey[950]} size={24} />
      </SelectButton>
      <ZorviContextualMenu accessibilityLabel={title} onDismiss={close} visible={isOpen}>
        <View aria-label={title} role="radiogroup" style={styles.sheet}>
          {title ? (
            <ZorviTypography role="heading" style={styles.title}>
              {title}
            </ZorviTypography>
          ) : null}
          {options.map(option => {
            const isChosen = option.value === value
            const color = isChosen ? NewPalette.fg : NewPalette.grey[500]
            return (
              <ChoicePressable
                disabled={option.disabled}
                isChosen={isChosen}
                key={String(option.value)}
                onPress={() => choose(option.value)}
                role="radio"
                style={[
                  styles.option,
                  {borderColor: isChosen ? NewPalette.fg : NewPalette.grey[200]},
                  option.disabled && styles.disabled,
                ]}
                testID={option.testID}
              >
                <OptionContent color={color} option={option} textColor={color} />
              </ChoicePressable>
            )
          })}
        </View>
      </ZorviContextualMenu>
    </>
  )
}

type OptionContentProps = {color: string; option: SelectOption; textColor?: string}

function OptionContent({color, option, textColor}: OptionContentProps) {
  const {Icon, label, subLabel} = option
  return (
    <View style={styles.content}>
      {Icon && (
        <View style={styles.icon}>
          <Icon color={color} size={24} />
        </View>
      )}
      <View style={styles.texts}>
        {/* The space separates the two lines for voice control, which matches the text content. */}
        <ZorviTypography color={textColor}>{subLabel ? `${label} ` : label}</ZorviTypography>
        {subLabel ? (
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {subLabel}
          </ZorviTypography>
        ) : null}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[950],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    padding: 12,
    width: '100%',
  },
  content: {...ViewStyles.Row, flex: 1},
  disabled: {opacity: 0.5},
  icon: {marginRight: 16},
  option: {
    ...ViewStyles.Row,
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    marginBottom: 16,
    padding: 16,
  },
  sheet: {padding: StyleConstants.SPACING},
  texts: {flex: 1},
  title: {...TextStyles.body1, ...TextStyles[600], marginBottom: StyleConstants.SPACING},
})
