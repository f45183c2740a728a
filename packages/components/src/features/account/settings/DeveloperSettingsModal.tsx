import Settings from 'lucide-react-native/icons/settings'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {ExperimentFlags} from '@/model/analytics/experiments/ExperimentFlags'
import {
  ExperimentFlagOverridden,
  ExperimentFlagsReset,
  type ExperimentsSliceState,
} from '@/model/analytics/experiments/experimentsSlice'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const readFlags = () =>
  Object.fromEntries(Object.entries(ExperimentFlags).map(([name, flag]) => [name, flag.value()]))

/** Overrides of experiment flags and a button to install the latest update. Only in developer builds. */
export function DeveloperSettingsModal({onUpdate}: {onUpdate?: () => void}) {
  const {DEVELOPER_SETTINGS} = useZorviConfig()
  return DEVELOPER_SETTINGS ? <DeveloperSettings onUpdate={onUpdate} /> : null
}

function DeveloperSettings({onUpdate}: {onUpdate?: () => void}) {
  const dispatch = useAppDispatch()
  const {top} = useSafeAreaInsets()
  const hasOverrides = useSelector(
    ({experiments}: {experiments: ExperimentsSliceState}) =>
      Object.keys(experiments.flagOverrides ?? {}).length > 0,
  )
  const [isOpen, open, close] = useZorviDialogState()
  const [flags, setFlags] = useState(readFlags)

  return (
    <>
      <SimpleIconButton
        Icon={Settings}
        accessibilityLabel="Developer settings"
        color={NewPalette.fg}
        onPress={open}
        size={24}
        style={[styles.gear, {top: top + StyleConstants.SPACING}]}
      />
      <NativeModal closeButton onDismiss={close} title="Developer settings" visible={isOpen}>
        <DropShadowScrollView contentContainerStyle={styles.content}>
          {onUpdate && (
            <NewZorviButton
              label="Install the latest update"
              mode="outlined"
              onPress={onUpdate}
              size="medium"
            />
          )}
          <NewZorviButton
            disabled={!hasOverrides}
            label="Reset experiment flags"
            mode="outlined"
            onPress={() => {
              dispatch(ExperimentFlagsReset({}))
              setFlags(readFlags())
            }}
            size="medium"
          />
          <HorizontalSeparator />
          <ZorviTypography role="heading" variant="title2-semibold">
            Feature Flags
          </ZorviTypography>
          {Object.entries(flags).map(([flagName, value]) => (
            <View key={flagName} style={styles.flag}>
              <SwitchControl
                onValue={isOn => {
                  setFlags({...flags, [flagName]: isOn})
                  dispatch(ExperimentFlagOverridden({flagName, value: isOn}))
                }}
                title={flagName}
                value={value}
              />
            </View>
          ))}
        </DropShadowScrollView>
      </NativeModal>
    </>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  flag: {height: 40},
  gear: {position: 'absolute', right: StyleConstants.SPACING},
})
