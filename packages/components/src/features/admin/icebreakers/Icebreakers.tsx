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

const mostPrompts = 6
const longestPrompt = 64

type IcebreakersProps = {
  communityId: string
  form: IcebreakersForm
  rows: NonNullable<IcebreakersForm['rows']>
}

/** What a group asks its members about themselves. An answered question can't become another one. */
export function Icebreakers({communityId, form, rows}: IcebreakersProps) {
  const {t} = useTranslation()
  const countAnswers = useAnswerCounts(communityId)
  const [removedId, setRemovedId] = useState('')

  return (
    <DismissKeyboard>
      <ZorviContainer maxWidth="xs" style={styles.content}>
        <ZorviTypography style={GroupSettingsStyles.settingsDescription}>
          {t('adminSettings:icebreakersDescriptionBody')}
        </ZorviTypography>
        {rows.map(({fieldId, prompt}) => {
          const isStored = form.isStored(fieldId)
          const count = isStored ? countAnswers(fieldId) : 0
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
                maxLength={longestPrompt}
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
        {rows.length < mostPrompts && (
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

/** Tells how many have answered a question; nothing before that is known. */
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
