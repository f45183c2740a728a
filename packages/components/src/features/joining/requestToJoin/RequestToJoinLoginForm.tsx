import {StyleSheet, View} from 'react-native'
import {LoginAndRegistrationForm} from '@/features/auth/login/LoginAndRegistrationForm'
import {JoinTopNav} from '@/features/groups/JoinTopNav'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'

type RequestToJoinLoginFormProps = {
  communityProfile: CommunityProfileRecord | null
  context: string
  onDismiss: () => void
  onLoggedIn: () => void
}

/** Asks visitors to sign up or log in before they request to join. */
export function RequestToJoinLoginForm({
  communityProfile,
  context,
  onDismiss,
  onLoggedIn,
}: RequestToJoinLoginFormProps) {
  return (
    <View style={styles.panel}>
      <JoinTopNav communityProfile={communityProfile} onDismiss={onDismiss} />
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
