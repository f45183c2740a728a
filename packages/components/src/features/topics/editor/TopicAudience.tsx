import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {ManageMembers} from '@/features/members/picker/ManageMembers'
import {MemberAndRolePickerContext} from '@/features/members/picker/MemberAndRolePickerContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviSelector} from '@/ui/choices/NewZorviSelector'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {TopicRolesField} from './TopicRolesField'

type Audience = {isPrivate: boolean; roleIds: readonly string[]}

/** The visibility, roles and members of a new topic. */
export function TopicAudience({
  isPrivate,
  onChange,
  roleIds,
}: Audience & {onChange: (audience: Audience) => void}) {
  const {t} = useTranslation()
  const [{userIds}] = useContext(MemberAndRolePickerContext)
  return (
    <>
      <View style={styles.field}>
        <ZorviTypography variant="body1-medium">{t('permissions:visibility')}</ZorviTypography>
        <NewZorviSelector
          items={{
            public: {
              Icon: Eye,
              description: t('topics:publicTopicHelperText'),
              testID: TestId.Topics_Public,
              title: t('topics:publicTopic'),
            },
            private: {
              Icon: EyeOff,
              description: t('topics:privateTopicHelperText'),
              testID: TestId.Topics_Private,
              title: t('topics:privateTopic'),
            },
          }}
          onChange={key =>
            onChange(
              key === 'private' ? {isPrivate: true, roleIds} : {isPrivate: false, roleIds: []},
            )
          }
          title={t('permissions:visibility')}
          value={isPrivate ? 'private' : 'public'}
        />
      </View>
      {isPrivate && (
        <TopicRolesField
          onChange={chosenIds => onChange({isPrivate, roleIds: chosenIds})}
          roleIds={roleIds}
        />
      )}
      <ManageMembers
        description={t('topics:addParticipantsExplainerText')}
        expanded
        memberType="threadParticipant"
        members={userIds.threadParticipant}
      />
    </>
  )
}

const styles = StyleSheet.create({field: {gap: 8}})
