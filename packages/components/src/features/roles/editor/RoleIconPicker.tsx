import {useDeferredValue, useMemo, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {toStoredIconName} from '@/ui/icons/iconNames'
import {useIconSet} from '@/ui/icons/useNamedIcon'
import {SearchInput} from '@/ui/inputs/SearchInput'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {createIconFilter, createIconLabels} from './iconWords'

type RoleIconPickerProps = {
  onChange: (iconName: string) => void
  onDismiss: () => void
  visible: boolean
}

const columns = 7
/** Excluded: it marks private content. */
const privateIconName = 'eye-off'

/** A modal with all available icons and a search. */
export function RoleIconPicker({onChange, onDismiss, visible}: RoleIconPickerProps) {
  const {t} = useTranslation()
  const choose = (name: string) => {
    Keyboard.dismiss()
    onChange(name)
    onDismiss()
  }
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t('roles:chooseIcon')}
      titleColor={NewPalette.grey[950]}
      visible={visible}
    >
      {visible && <IconGrid onChoose={choose} />}
    </NativeModal>
  )
}

function IconGrid({onChoose}: {onChoose: (name: string) => void}) {
  const {t} = useTranslation()
  const [query, setQuery] = useState('')
  // Keeps typing responsive while 2,000 icons are filtered.
  const searchText = useDeferredValue(query).trim()
  const icons = useNamedIcons()
  const [getIconLabel] = useState(() =>
    isJapanese() ? createIconLabels() : (name: string) => name,
  )
  const shown = useMemo(() => {
    const matches = createIconFilter(searchText)
    return searchText ? icons.filter(({name}) => matches(name)) : icons
  }, [icons, searchText])
  return (
    <View style={styles.picker}>
      <SearchInput
        autoCapitalize="words"
        onChangeText={setQuery}
        opensKeyboard
        placeholder={t('roles:searchIcons')}
        returnKeyType="search"
        value={query}
      />
      {icons.length === 0 && <Spinner size="large" />}
      <KeyboardAwareList
        ListEmptyComponent={
          icons.length > 0 ? (
            <ZorviTypography align="center" aria-live="polite" color={NewPalette.grey[500]}>
              {t('roles:noIcons')}
            </ZorviTypography>
          ) : undefined
        }
        data={shown}
        initialNumToRender={16}
        keyExtractor={({name}) => name}
        keyboardShouldPersistTaps="handled"
        numColumns={columns}
        renderItem={({item: {Icon, name}}) => (
          <FadingPressable
            accessibilityLabel={getIconLabel(name)}
            onPress={() => onChoose(name)}
            role="button"
            style={styles.cell}
          >
            <Icon color={NewPalette.grey[950]} size={24} />
          </FadingPressable>
        )}
      />
    </View>
  )
}

const useNamedIcons = () => {
  const iconSet = useIconSet(true)
  return useMemo(
    () =>
      Object.entries(iconSet ?? {}).flatMap(([key, Icon]): {Icon: ButtonIcon; name: string}[] => {
        const name = toStoredIconName(key)
        return Icon && name !== privateIconName ? [{Icon, name}] : []
      }),
    [iconSet],
  )
}

const styles = StyleSheet.create({
  cell: {
    alignItems: 'center',
    height: 48,
    justifyContent: 'center',
    width: `${100 / columns}%`,
  },
  picker: {flex: 1, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
