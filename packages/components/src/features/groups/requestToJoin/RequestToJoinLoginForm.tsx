import {StyleSheet, View} from 'react-native'
import {FlowTopNav} from '../../../ui/flow/FlowTopNav'
import {LoginAndRegistrationForm} from '../../auth/login/LoginAndRegistrationForm'
import type {CommunityProfileRecord} from '../communityProfileRecord'

type RequestToJoinLoginFormProps = {
  communityProfile: CommunityProfileRecord | null
  context: string
  onDismiss: () => void
  onLoggedIn: () => void
}

/** Whoever asks to join must be known first. */
export function RequestToJoinLoginForm({
  communityProfile,
  context,
  onDismiss,
  onLoggedIn,
}: RequestToJoinLoginFormProps) {
  return (
    <View style={styles.panel}>
      <FlowTopNav
        backButton={false}
        entityImageUrl={communityProfile?.heroImageUrl}
        entityName={communityProfile?.communityName}
        onDismiss={onDismiss}
        title="Join Group"
      />
      <LoginAndRegistrationForm
        alignCenter={false}
        context={context}
        mode="registration"
        onComplete={onLoggedIn}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  // As wide as the steps that follow.
  panel: {alignSelf: 'center', flex: 1, maxWidth: 500, minHeight: '90%', width: '100%'},
})
