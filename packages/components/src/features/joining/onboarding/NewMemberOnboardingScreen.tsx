import {View} from 'react-native'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewMemberOnboardingFlow} from './NewMemberOnboardingFlow'

/** Replaces the group's tabs until a new member has completed the onboarding. */
export function NewMemberOnboardingScreen() {
  return (
    <View style={SharedStyles.screenContainer}>
      <NewMemberOnboardingFlow />
    </View>
  )
}
