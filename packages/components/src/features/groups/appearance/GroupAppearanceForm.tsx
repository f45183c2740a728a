import {type ComponentRef, useRef, useState} from 'react'
import {type ScrollView, StyleSheet, View} from 'react-native'
import {Hosts} from '@/config/settings'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Squircle} from '@/ui/cards/Squircle'
import {ZorviRadioButton} from '@/ui/choices/ZorviRadioButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviPathInput} from '@/ui/inputs/ZorviPathInput'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {Caption, AppearanceSection, Hint} from './AppearanceSection'
import {useAppearanceEditor} from './useAppearanceEditor'

const imageLabels = {
  heroImageUrl: 'groupAppearance:groupPhoto',
  iconUrl: 'groupAppearance:logo',
} as const

/** Must be inside a GroupAppearanceFormContextProvider. */
export function GroupAppearanceForm({communityId}: {communityId: string}) {
  const profile = useCommunityProfile(communityId)
  // Saving before the profile has loaded would clear its stored fields.
  return profile ? <Form communityId={communityId} profile={profile} /> : <LoadingScreen />
}

function Form(props: {communityId: string; profile: CommunityProfileRecord}) {
  const {communityId, profile} = props
  const {t} = useTranslation()
  const nameTop = useRef(0)
  const scrollView = useRef<ComponentRef<typeof ScrollView>>(null)
  const editor = useAppearanceEditor(communityId, profile, () =>
    // Not animated: the field is focused next, and its title should already be in view.
    scrollView.current?.scrollTo({animated: false, y: nameTop.current}),
  )
  const {fields, hasChanges, hasNameError, isPrivate, isSaving, setField} = editor
  const [uploading, setUploading] = useState({heroImageUrl: false, iconUrl: false})
  const isUploading = uploading.heroImageUrl || uploading.iconUrl
  const [barHeight, setBarHeight] = useState(0)

  const imageProps = (folder: string, field: 'heroImageUrl' | 'iconUrl') => ({
    accessibilityLabel: `${t(imageLabels[field])}, ${t('shared:photoOptions')}`,
    cropShape: 'square' as const,
    imageUri: fields[field],
    onRemove: () => setField(field)(''),
    onUploadComplete: (_: unknown, result: UploadResult) => {
      setUploading(all => ({...all, [field]: false}))
      if (result.success) setField(field)(result.downloadUrl)
    },
    onUploadStart: () => setUploading(all => ({...all, [field]: true})),
    storagePath: `communities/${communityId}/${folder}`,
  })

  return (
    <View style={styles.screen}>
      <LeaveGuard
        hasUnsavedChanges={editor.guard.hasUnsavedChanges || isUploading}
        isSaving={isSaving}
      />
      <ZorviScrollView
        contentContainerStyle={styles.content}
        keyboardOffset={barHeight + errorHeight}
        keyboardShouldPersistTaps="handled"
        ref={scrollView}
      >
        <AppearanceSection
          hint={t('groupAppearance:groupPhotoHelperText')}
          label={t('groupAppearance:groupPhoto')}
        >
          <EditableImage {...imageProps('heroImage', 'heroImageUrl')} aspectRatio={1} />
        </AppearanceSection>
        <AppearanceSection
          hasError={hasNameError}
          hint={t(`groupAppearance:${hasNameError ? 'groupNameError' : 'groupNameInstructions'}`)}
          label={t('groupAppearance:groupLogoAndName')}
          onTopChange={top => {
            nameTop.current = top
          }}
        >
          <View style={styles.identity}>
            <View style={styles.logo}>
              <EditableImage {...imageProps('icon', 'iconUrl')} iconSize={18} width={56}>
                {fields.iconUrl ? (
                  <Squircle busy={uploading.iconUrl} imageUri={fields.iconUrl} size={56} />
                ) : undefined}
              </EditableImage>
              <Caption>{t('groupAppearance:logo')}</Caption>
            </View>
            <View style={styles.name}>
              <NewZorviTextInput
                accessibilityLabel={t('shared:name')}
                autoCapitalize="words"
                autoComplete="off"
                error={hasNameError}
                onChangeText={setField('communityName')}
                ref={editor.nameInput}
                value={fields.communityName}
              />
              <Caption>{t('shared:name')}</Caption>
            </View>
          </View>
        </AppearanceSection>
        <AppearanceSection
          hint={t('groupAppearance:groupLinkInstructions')}
          label={t('groupAppearance:groupLinkTitle')}
        >
          <ZorviPathInput
            accessibilityLabel={t('groupAppearance:groupLinkTitle')}
            error={editor.hasLinkError ? t('groupAppearance:groupLinkError') : ''}
            onChange={setField('vanityUrl')}
            prefix={`${Hosts.groupLink}/`}
            ref={editor.linkInput}
            value={fields.vanityUrl}
          />
        </AppearanceSection>
        <AppearanceSection
          hint={t('groupAppearance:descriptionInstructions')}
          label={t('shared:description')}
        >
          <NewZorviTextInput
            accessibilityLabel={t('shared:description')}
            multiline
            onChangeText={setField('description')}
            value={fields.description}
          />
        </AppearanceSection>
        <AppearanceSection
          hint={t('groupAppearance:locationInstructions')}
          label={t('shared:location')}
        >
          <NewZorviTextInput
            accessibilityLabel={t('shared:location')}
            onChangeText={setField('locationName')}
            value={fields.locationName}
          />
        </AppearanceSection>
        <AppearanceSection label={t('groupAppearance:discoverability')}>
          <View
            aria-label={t('groupAppearance:discoverability')}
            role="radiogroup"
            style={styles.choices}
          >
            <ZorviRadioButton
              label={t('groupAppearance:notVisible')}
              onPress={() => editor.setIsPrivate(true)}
              selectedValue={isPrivate}
              value
            />
            <ZorviRadioButton
              label={t('groupAppearance:visible')}
              onPress={() => editor.setIsPrivate(false)}
              selectedValue={isPrivate}
              value={false}
            />
          </View>
          <Hint>
            {t(
              isPrivate
                ? 'groupAppearance:discoverabilityNotVisibleHelperText'
                : 'groupAppearance:discoverabilityVisibleHelperText',
            )}
          </Hint>
        </AppearanceSection>
        <AppearanceSection
          hint={t('groupAppearance:memberRequirementsInstructions')}
          label={t('groupAppearance:memberRequirementsTitle')}
        >
          <NewZorviTextInput
            accessibilityLabel={t('groupAppearance:memberRequirementsTitle')}
            multiline
            onChangeText={setField('requirements')}
            value={fields.requirements}
          />
        </AppearanceSection>
        <View style={{height: barHeight}} />
      </ZorviScrollView>
      <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        <View style={styles.buttons}>
          <NewZorviButton
            busy={isSaving || isUploading}
            disabled={!hasChanges}
            label={t('shared:save')}
            mode="outlined"
            onPress={() => editor.saveCommunity()}
            size="medium"
          />
          <NewZorviButton
            busy={isSaving || isUploading}
            label={t(hasChanges ? 'shared:saveAndPreview' : 'shared:preview')}
            onPress={() => editor.saveCommunity({showPreview: true})}
            size="medium"
          />
        </View>
      </StickyBottomView>
      <ZorviAlert text={editor.alertText} />
    </View>
  )
}

const {SPACING} = StyleConstants
/** Space for the error message below a field. */
const errorHeight = 40

const styles = StyleSheet.create({
  buttons: {gap: 8, padding: SPACING},
  // Offsets the padding of the radio buttons.
  choices: {flexDirection: 'row', flexWrap: 'wrap', gap: SPACING, marginLeft: -8},
  content: {
    alignSelf: 'center',
    gap: 2 * SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: SPACING,
    width: '100%',
  },
  identity: {alignItems: 'flex-end', flexDirection: 'row', gap: SPACING},
  logo: {alignItems: 'center', gap: 4},
  name: {flex: 1, gap: 4},
  screen: {flex: 1},
})
