import SquarePlus from 'lucide-react-native/icons/square-plus'
import Trash2 from 'lucide-react-native/icons/trash-2'
import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {GroupSettingsFirebase} from '@/model/admin/GroupSettingsFirebase'
import {selectIcebreakerResponseCounts} from '@/model/admin/groupSettingsSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupSettingsStyles} from '../frame/GroupSettingsStyles'
import type {IcebreakersForm} from './useIcebreakersForm'

const maxPrompts = 6
const maxPromptLength = 64

type IcebreakersProps = {
  communityId: string
  form: IcebreakersForm
  rows: NonNullable<IcebreakersForm['rows']>
}

/** Edits the questions that members answer on their group profile. Answered questions are locked. */
export function Icebreakers({communityId, form, rows}: IcebreakersProps) {
  const {t} = useTranslation()
  const getAnswerCount = useAnswerCounts(communityId)
  const [removedId, setRemovedId] = useState('')

  return (
    <DismissKeyboard>
      <ZorviContainer maxWidth="xs" style={styles.content}>
        <ZorviTypography style={GroupSettingsStyles.settingsDescription}>
          {t('adminSettings:icebreakersDescriptionBody')}
        </ZorviTypography>
        {rows.map(({fieldId, prompt}) => {
          const isStored = form.isStored(fieldId)
          const count = isStored ? getAnswerCount(fieldId) : 0
          return (
            <View key={fieldId} style={styles.row}>
              <NewZorviTextInput
                RightComponent={
                  <SimpleIconButton
                    Icon={Trash2}
                    accessibilityLabel={`${t('shared:delete')} ${prompt}`.trim()}
                    color={NewPalette.grey[500]}
                    onPress={() => (count === 0 ? form.removeRow(fieldId) : setRemovedId(fieldId))}
                    size={24}
                  />
                }
                accessibilityLabel={prompt || t('adminSettings:addIcebreaker')}
                editable={count === 0}
                maxLength={maxPromptLength}
                onChangeText={text => form.changePrompt(fieldId, text)}
                placeholder={t('adminSettings:addIcebreaker')}
                value={prompt}
              />
              {isStored && (
                <ZorviTypography style={GroupSettingsStyles.settingsDescription}>
                  {count !== undefined && t('adminSettings:respondents', {count})}
                  {'\u00a0'}
                  {count !== undefined && t(count ? 'shared:locked' : 'shared:editable')}
                </ZorviTypography>
              )}
            </View>
          )
        })}
        {rows.length < maxPrompts && (
          <FadingPressable onPress={form.addRow} role="button" style={styles.add}>
            <SquarePlus color={NewPalette.secondary.base} size={24} />
            <ZorviTypography color={NewPalette.secondary.base}>
              {t('adminSettings:addAnotherIcebreaker')}
            </ZorviTypography>
          </FadingPressable>
        )}
      </ZorviContainer>
      <ZorviDialog
        actions={[
          {label: t('shared:cancel')},
          {
            color: NewPalette.error.base,
            label: t('shared:delete'),
            onPress: () => form.removeRow(removedId),
          },
        ]}
        body={t('adminSettings:deleteIcebreakerDialogBody')}
        onDismiss={() => setRemovedId('')}
        title={t('adminSettings:deleteIcebreakerDialogTitle')}
        visible={removedId !== ''}
      />
    </DismissKeyboard>
  )
}

/** Returns the number of answers to a question, or undefined while loading. */
const useAnswerCounts = (communityId: string) => {
  const dispatch = useAppDispatch()
  const [isLoaded, setIsLoaded] = useState(false)
  const counts = useSelector((state: RootState) =>
    selectIcebreakerResponseCounts(state, communityId),
  )
  useEffect(() => {
    void dispatch(GroupSettingsFirebase.LoadAllMemberFieldResponsesForCommunity(communityId)).then(
      () => setIsLoaded(true),
    )
  }, [communityId, dispatch])
  return (fieldId: string) => (isLoaded ? (counts[fieldId] ?? 0) : undefined)
}

const styles = StyleSheet.create({
  add: {...ViewStyles.Row, alignSelf: 'flex-start', gap: 8, paddingVertical: 8},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  row: {gap: 4},
})
