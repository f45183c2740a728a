/*
 * Renders a section heading, announced as one to screen readers; the caller's style comes last, so
 * it can override the capitalization.
 */
import type {StyleProp, TextStyle} from 'react-native'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type UserProfileLabelProps = {label: string; style?: StyleProp<TextStyle>}

/** The heading of a profile section. */
export const UserProfileLabel = ({label, style}: UserProfileLabelProps) => (
  <ZorviTypography
    role="heading"
    style={[{textTransform: 'capitalize'}, style]}
    variant="body1-semibold"
  >
    {label}
  </ZorviTypography>
)
