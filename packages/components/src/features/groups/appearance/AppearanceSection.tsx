import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type AppearanceSectionProps = {
  children: ReactNode
  hasError?: boolean
  hint?: string
  label: string
  /** Reports the section's y position in the form. */
  onTopChange?: (top: number) => void
}

/** A setting in the group appearance form, with its title and hint. */
export function AppearanceSection({
  children,
  hasError = false,
  hint,
  label,
  onTopChange,
}: AppearanceSectionProps) {
  return (
    <View onLayout={({nativeEvent}) => onTopChange?.(nativeEvent.layout.y)} style={styles.section}>
      <View>
        <ZorviTypography role="heading" variant="title2-semibold">
          {label}
        </ZorviTypography>
        {hint && <Hint hasError={hasError}>{hint}</Hint>}
      </View>
      {children}
    </View>
  )
}

export function Hint({children, hasError = false}: {children: string; hasError?: boolean}) {
  return (
    <ZorviTypography
      color={hasError ? NewPalette.error.base : NewPalette.grey[950]}
      variant="body2-regular"
    >
      {children}
    </ZorviTypography>
  )
}

export function Caption({children}: {children: string}) {
  return (
    <ZorviTypography aria-hidden color={NewPalette.grey[500]} variant="caption-regular">
      {children}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({section: {gap: StyleConstants.SPACING / 2}})
