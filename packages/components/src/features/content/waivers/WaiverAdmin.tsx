import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {ESignDocument} from '@/model/content/waivers/waiverRecords'
import {selectGroupWaiver, selectIsGroupWaiverKnown} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {refusalKey} from '@/model/data/calls/refusals'
import {FirebaseServerIncrement, FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type Draft = {body: string; isMandatoryVersion: boolean}

/**
 * The fields to store. The version is incremented on the server, because another leader may be saving at the
 * same time.
 */
const toRecord = (draft: Draft, waiver: ESignDocument | null, title: string) => {
  const changes: Record<string, unknown> = {
    body: draft.body,
    timestampLastUpdated: FirebaseServerTimestamp(),
    title,
  }
  if (!waiver) return {...changes, timestampCreated: FirebaseServerTimestamp(), version: 1}
  return draft.isMandatoryVersion ? {...changes, version: FirebaseServerIncrement(1)} : changes
}

const useWaiverForm = (communityId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  useEffect(() => {
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
  }, [communityId, dispatch])
  const isLoaded = useSelector((state: RootState) => selectIsGroupWaiverKnown(state, communityId))
  const waiver = useSelector((state: RootState) => selectGroupWaiver(state, communityId))
  const {t} = useTranslation()
  const [newId] = useState(randomUuid)
  const [failureKey, setFailureKey] = useState<TextKey | null>(null)
  const [isAsking, ask, close] = useZorviDialogState()
  const record: Draft | undefined = isLoaded
    ? {body: waiver?.body ?? '', isMandatoryVersion: false}
    : undefined
  const form = useRecordForm<Draft>({
    onSaveError: error => {
      const documentId = waiver?.documentId ?? newId
      logger.logError(error, 'failed to save e-sign document', {communityId, documentId})
      setFailureKey(refusalKey(error) ?? 'waiverCollections:saveError')
    },
    record,
    save: (changes, _, {body}) => {
      const documentId = waiver?.documentId ?? newId
      const draft = {body: '', isMandatoryVersion: false, ...record, ...changes}
      const document = {documentId, ...toRecord(draft, waiver, t('shared:waiver'))}
      // Sends the known version, so that it isn't raised twice when two leaders save at the same time.
      const asRead = {body, version: waiver?.version}
      return WaiversFirebase.SaveESignDocument({asRead, communityId, document, documentId})
    },
  })
  return {...form, ask, close, failureKey, isAsking, isNew: waiver === null, setFailureKey}
}

/** Editor for the group's waiver. `onSaved` is called after saving, to continue. */
export const WaiverAdmin = ({communityId, onSaved}: {communityId: string; onSaved: () => void}) => (
  <PureWaiverAdmin form={useWaiverForm(communityId)} onSaved={onSaved} />
)

type PureWaiverAdminProps = {form: ReturnType<typeof useWaiverForm>; onSaved: () => void}

export function PureWaiverAdmin({form, onSaved}: PureWaiverAdminProps) {
  const afterNextRender = useAfterNextRender()
  const {t} = useTranslation()
  const {ask, close, failureKey, resetChanges, guard, isNew, isSaving, submit, values} = form
  if (!values) return <LoadingScreen />

  const save = async () => {
    const isSaved = await submit()
    close()
    if (!isSaved) return
    resetChanges()
    afterNextRender(onSaved)
  }

  return (
    <View style={styles.content}>
      <LeaveGuard {...guard} />
      <ZorviTypography>
        {t('waiverCollections:waiverTextBody')}
        <ZorviTypography color={NewPalette.grey[500]}>
          {t('waiverCollections:waiverTextNote')}
        </ZorviTypography>
      </ZorviTypography>
      <NewZorviTextInput
        autoCorrect={false}
        label={t('waiverCollections:waiverText')}
        maxTextLength={100_000}
        maxHeight={480}
        multiline
        numberOfLines={20}
        onChangeText={body => form.setValue('body', body)}
        testID="waiver-text-field"
        value={values.body}
      />
      <NewZorviButton
        label={t('shared:save')}
        onPress={() => {
          Keyboard.dismiss()
          ask()
        }}
        size="large"
        testID="waiver-admin-save-button"
      />
      <NewZorviDialog
        actions={null}
        body={t(
          isNew
            ? 'waiverCollections:saveChangesDescriptionNew'
            : 'waiverCollections:saveChangesDescription',
        )}
        onDismiss={close}
        title={t('waiverCollections:saveChangesTo')}
        visible={form.isAsking}
      >
        <MarkSending isSending={isSaving} />
        {!isNew && (
          <NewZorviCheckbox
            checked={values.isMandatoryVersion}
            label={t('waiverCollections:saveChangesMandatory')}
            onPress={() => form.setValue('isMandatoryVersion', !values.isMandatoryVersion)}
          />
        )}
        <HorizontalSeparator />
        <View style={styles.buttons}>
          <NewZorviButton
            busy={isSaving}
            label={t('shared:saveChanges')}
            onPress={() => void save()}
            size="medium"
            testID="waiver-admin-confirm-save-button"
          />
          <NewZorviButton
            color={NewPalette.grey[100]}
            disabled={isSaving}
            label={t('shared:back')}
            labelColor={NewPalette.fg}
            onPress={close}
            size="medium"
          />
        </View>
      </NewZorviDialog>
      {failureKey && (
        <ZorviAlert
          onDismiss={() => {
            form.setFailureKey(null)
            ask()
          }}
          text={[t('shared:genericErrorShort'), t(failureKey)]}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {gap: 8},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
