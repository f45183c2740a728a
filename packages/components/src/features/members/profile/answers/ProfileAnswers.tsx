import {StyleSheet, View} from 'react-native'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useTranslation} from '@/translations/useTranslation'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ProfileLink} from '../ProfileLink'
import {UserProfileLabel} from '../UserProfileLabel'
import {AddResponseLink} from './AddResponseLink'
import {useOpenOwnScreen} from './useOpenOwnScreen'

type ProfileAnswersProps = {
  /** The person looks at their own profile, and may fill in what is missing. */
  canAnswer: boolean
  readOnly: boolean
  userProfile: UserProfileRecord | null
}

/** What people tell everybody about themselves. */
export function ProfileAnswers({canAnswer, readOnly, userProfile}: ProfileAnswersProps) {
  const {t} = useTranslation()
  const {bio = '', goals = '', profileLink = ''} = userProfile ?? {}
  return (
    <>
      <Answer
        hasLink={!readOnly}
        isShown={bio !== '' || canAnswer}
        label={t('userProfile:aboutMe')}
        text={bio}
      />
      {profileLink !== '' && <ProfileLink profileLink={profileLink} />}
      <Answer
        hasLink
        isShown={goals !== '' || canAnswer}
        label={t('userProfile:interests')}
        text={goals}
      />
    </>
  )
}

type AnswerProps = {hasLink: boolean; isShown: boolean; label: string; text: string}

function Answer({hasLink, isShown, label, text}: AnswerProps) {
  const openOwnScreen = useOpenOwnScreen()
  const openEditor = () => openOwnScreen(ZorviLinks.MyAccount_ProfileEdit())
  if (!isShown) return null
  return (
    <View style={styles.answer}>
      <UserProfileLabel label={label} />
      {text !== '' ? (
        <ExpandableText numberOfLines={3}>{text}</ExpandableText>
      ) : (
        hasLink && <AddResponseLink onPress={openEditor} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({answer: {gap: 4}})
