import {View} from 'react-native'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewMemberOnboardingFlow} from './NewMemberOnboardingFlow'

/** Stands in place of a group's tabs until the new member has been welcomed. */
export function NewMemberOnboardingScreen() {
  return (
    <View style={SharedStyles.screenContainer}>
      <NewMemberOnboardingFlow />
    </View>
  )
}
