import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Squircle} from '@/ui/cards/Squircle'
import {NewPalette} from '@/ui/look/palette'
import {selectedState} from '@/ui/look/selectedState'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type CommunityTabProps = {
  bucket: 'joined' | 'prospective'
  communityId: string
  communityProfile: CommunityProfileRecord | null
  isSelected: boolean
  /** 0 for no limit */
  maxWidth?: number
  onPress: () => void
  showBadge: boolean
}

/** Placeholder for a group that is still loading. */
export function UnknownCommunityTab({style}: {style?: StyleProp<ViewStyle>}) {
  return (
    <View style={[styles.row, style]}>
      <View style={styles.unknownIcon} />
      <View style={styles.unknownName} />
    </View>
  )
}

/** A group in the drawer. */
export function CommunityTab({
  bucket,
  communityId,
  communityProfile,
  isSelected,
  maxWidth = 0,
  onPress,
  showBadge,
}: CommunityTabProps) {
  const {t} = useTranslation()
  const width = maxWidth > 0 && {maxWidth}
  if (!communityProfile) return <UnknownCommunityTab style={width} />
  return (
    <FadingPressable
      {...selectedState(isSelected)}
      onPress={onPress}
      role="button"
      style={[styles.row, isSelected && styles.selected, width]}
      testID={`${bucket}-group-${communityId}`}
    >
      <View>
        <Squircle
          imageUri={communityProfile.iconUrl}
          label={communityProfile.communityName}
          size={32}
        />
        {showBadge && (
          <GreenBadge
            accessibilityLabel={t('shared:new')}
            containerStyle={styles.badge}
            size="small"
          />
        )}
      </View>
      <ZorviTypography
        color={isSelected ? NewPalette.fg : NewPalette.grey[500]}
        numberOfLines={1}
        style={styles.name}
        variant="body1-medium"
      >
        {communityProfile.communityName}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  badge: {position: 'absolute', right: -4, top: -4},
  name: {flexShrink: 1, marginLeft: StyleConstants.SPACING / 2},
  row: {...ViewStyles.Row, padding: StyleConstants.SPACING / 2},
  selected: {backgroundColor: NewPalette.grey[100], borderRadius: StyleConstants.ROUNDNESS},
  unknownIcon: {backgroundColor: NewPalette.grey[200], borderRadius: 8, height: 32, width: 32},
  unknownName: {
    backgroundColor: NewPalette.grey[200],
    borderRadius: StyleConstants.LESS_ROUNDNESS,
    height: 16,
    marginLeft: StyleConstants.SPACING / 2,
    width: 140,
  },
})
