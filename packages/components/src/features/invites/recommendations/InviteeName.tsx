import {View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InviteStyles} from './InviteStyles'

export function InviteeName({name, note}: {name: string; note?: string}) {
  return (
    <View style={InviteStyles.name}>
      <ZorviTypography numberOfLines={1} variant="body1-medium">
        {name}
      </ZorviTypography>
      {note && (
        <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
          {note}
        </ZorviTypography>
      )}
    </View>
  )
}
