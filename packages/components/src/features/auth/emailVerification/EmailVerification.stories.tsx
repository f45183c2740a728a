import type {ComponentProps} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {Addresses} from '@/config/settings'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureEmailVerificationResult} from './PureEmailVerificationResult'

type ResultProps = ComponentProps<typeof PureEmailVerificationResult>

const signInLink = 'https://app.zorvi.example/sign-in?code=sample'

const done = async () => undefined

const result = (state: Pick<ResultProps, 'onSignIn' | 'signInLink'>) =>
  function EmailVerificationStory() {
    const {width} = useWindowDimensions()
    return (
      <View style={[styles.frame, {width}]}>
        <PureEmailVerificationResult
          activeUserId=""
          email={Addresses.exampleEmail}
          onSignInLinkFromVerificationCode={async () => signInLink}
          onVerifiedWithVerificationCode={done}
          onVerifyEmail={done}
          {...state}
        />
      </View>
    )
  }

const styles = StyleSheet.create({frame: {height: 500}})

export const EmailVerificationStories: StoryGroup = {
  stories: {
    pending: result({onSignIn: done, signInLink: ''}),
    'signing in': result({
      onSignIn: () => new Promise(resolve => setTimeout(resolve, 100_000)),
      signInLink,
    }),
    success: result({onSignIn: done, signInLink}),
    'error (internal)': result({onSignIn: () => Promise.reject(), signInLink}),
  },
  title: 'Email Verification',
}
