/*
 * Shows the public texts of a profile: the bio, the link and the interests. ProfileAnswers decides
 * which sections appear, and Answer draws a heading with either the text or a link to the profile
 * editor. Sections without text are left out unless the viewer can fill them in.
 */
import {StyleSheet, View} from 'react-native'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useTranslation} from '@/translations/useTranslation'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ProfileLink} from '../ProfileLink'
import {UserProfileLabel} from '../UserProfileLabel'
import {AddResponseLink} from './AddResponseLink'
import {useCloseModalsAndOpen} from './useCloseModalsAndOpen'

type ProfileAnswersProps = {
  /** The signed-in user views their own profile and can fill in missing answers. */
  canAnswer: boolean
  readOnly: boolean
  userProfile: UserProfileRecord | null
}

/** The public "about me", link and interests of a user. */
export function ProfileAnswers({canAnswer, readOnly, userProfile}: ProfileAnswersProps) {
  const {t} = useTranslation()
  // A profile that is null or lacks a field yields '', so the checks below need to test for one
  // kind of missing text only.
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

/**
 * Text takes precedence over the link, so hasLink matters only when text is ''. A filled bio is
 * cut to three lines until expanded.
 */
function Answer({hasLink, isShown, label, text}: AnswerProps) {
  const closeModalsAndOpen = useCloseModalsAndOpen()
  const openEditor = () => closeModalsAndOpen(ZorviLinks.MyAccount_ProfileEdit())
  // Comes after the hook so that the hook also runs for hidden answers. With a bio of '' and
  // canAnswer false, the heading disappears as well.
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
