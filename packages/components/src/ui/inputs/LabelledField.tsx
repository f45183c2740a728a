import type {ReactNode, Ref} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviInputHelper} from './ZorviInputHelper'

type LabelledFieldProps = {
  /** Negative if the text is too long. */
  charactersLeft?: number
  children: ReactNode
  error?: unknown
  errorId?: string
  helperText?: string
  label?: string
  ref?: Ref<HostInstance>
}

/** A field with its label above and its error or remaining characters below. */
export function LabelledField({
  charactersLeft,
  children,
  error,
  errorId,
  helperText,
  label,
  ref,
}: LabelledFieldProps) {
  const field = (
    <>
      {children}
      {charactersLeft !== undefined && (
        <ZorviTypography
          allowFontScaling={false}
          color={charactersLeft < 1 ? NewPalette.error.base : NewPalette.grey[500]}
          style={styles.charactersLeft}
          variant="body2-regular"
        >
          {charactersLeft}
        </ZorviTypography>
      )}
      <ZorviInputHelper
        error={typeof error === 'string' && error}
        helperText={helperText}
        id={errorId}
      />
    </>
  )
  if (!label) return field
  return (
    <View ref={ref}>
      <ZorviTypography
        allowFontScaling={false}
        // The field has the label as its accessible name.
        aria-hidden
        color={NewPalette.grey[990]}
        style={styles.label}
        variant="body1-medium"
      >
        {label}
      </ZorviTypography>
      {field}
    </View>
  )
}

const styles = StyleSheet.create({
  charactersLeft: {alignSelf: 'flex-end', marginTop: 4},
  label: {marginBottom: 8},
})
