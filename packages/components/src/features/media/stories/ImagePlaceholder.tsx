import CircleAlert from 'lucide-react-native/icons/circle-alert'
import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ImagePlaceholderProps = {
  label: ReactNode
  style?: StyleProp<ViewStyle>
  variant: 'error' | 'loading'
}

/** Shown while a picture is being generated, or if that failed. */
export function ImagePlaceholder({label, style, variant}: ImagePlaceholderProps) {
  const isError = variant === 'error'
  return (
    <View style={[styles.box, isError ? styles.error : styles.loading, style]}>
      {isError ? <CircleAlert color={NewPalette.error.base} size={24} /> : <Spinner size="small" />}
      {typeof label === 'string' ? (
        <ZorviTypography
          align="center"
          color={isError ? NewPalette.error.base : NewPalette.grey[950]}
          variant="body2-medium"
        >
          {label}
        </ZorviTypography>
      ) : (
        label
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: StyleConstants.SPACING / 2,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  error: {borderColor: NewPalette.error.base},
  loading: {backgroundColor: NewPalette.grey[100], borderColor: NewPalette.clear},
})
