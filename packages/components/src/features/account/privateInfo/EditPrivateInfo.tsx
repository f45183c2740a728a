import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {useTranslation} from '@/translations/useTranslation'
import {NavigationBar} from '@/ui/layout/NavigationBar'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {AnswersGuard} from './AnswersGuard'
import {PrivateInfoForm} from './PrivateInfoForm'
import {PrivateInfoFormProvider} from './PrivateInfoFormProvider'
import {useSavePrivateInfo} from './useSavePrivateInfo'

const maxWidth = StyleConstants.COLUMN

type EditPrivateInfoProps = {
  communityId: string
  onSuccess: () => void
}

export function EditPrivateInfo({communityId, onSuccess}: EditPrivateInfoProps) {
  const {t} = useTranslation()
  const [isSaved, setIsSaved] = useState(false)
  const {isSaving, save} = useSavePrivateInfo({
    communityId,
    context: 'editScreen',
    errorMessage: 'updating private info',
    onSaved: () => {
      setIsSaved(true)
      onSuccess()
    },
  })
  return (
    <CommunityContextProvider communityId={communityId}>
      <PrivateInfoFormProvider onSubmit={save}>
        {formState => (
          <ZorviScrollView
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            testID={TestId.PrivateInfo_ScrollView}
          >
            <ZorviContainer maxWidth={maxWidth} style={{padding: StyleConstants.SPACING}}>
              <AnswersGuard formState={formState} isSaved={isSaved} isSaving={isSaving} />
              <PrivateInfoForm formProps={formState} />
            </ZorviContainer>
            <View style={styles.bar}>
              <NavigationBar
                busy={isSaving}
                buttonLabel={t('shared:save')}
                onNext={formState.submit}
                testID={TestId.PrivateInfo_Save}
              />
            </View>
            <View style={{height: 120}} />
          </ZorviScrollView>
        )}
      </PrivateInfoFormProvider>
    </CommunityContextProvider>
  )
}

const styles = StyleSheet.create({bar: {alignSelf: 'center', maxWidth, width: '100%'}})
