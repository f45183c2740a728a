import {type ReactNode, useRef} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

const body =
  'Everyone who has registered will hear that the event does not take place. This cannot be undone.'

type Overlay = (visible: boolean, hide: () => void) => ReactNode

const overlays: Record<string, Overlay> = {
  sheet: (visible, hide) => (
    <ZorviContextualMenu onDismiss={hide} visible={visible}>
      <SheetContent onClose={hide} />
    </ZorviContextualMenu>
  ),
  'floating sheet': (visible, hide) => (
    <ZorviContextualMenu detached onDismiss={hide} visible={visible}>
      <SheetContent onClose={hide} />
    </ZorviContextualMenu>
  ),
  'sheet that stays': (visible, hide) => (
    <ZorviContextualMenu dismissable={false} visible={visible}>
      <SheetContent onClose={hide} />
    </ZorviContextualMenu>
  ),
  'sheet dialog': (visible, hide) => (
    <NewZorviDialog
      actions={[
        {color: NewPalette.error.base, label: 'Cancel event'},
        {color: NewPalette.fg, label: 'Keep it', mode: 'outlined'},
      ]}
      body={body}
      learnMoreUrl="https://example.com"
      offerDontShowAgain
      onDismiss={hide}
      title="Cancel this event?"
      visible={visible}
    />
  ),
  dialog: (visible, hide) => (
    <ZorviDialog
      actions={[
        {backgroundColor: '', label: 'Keep it'},
        {backgroundColor: NewPalette.error.base, color: NewPalette.white, label: 'Cancel event'},
      ]}
      body={body}
      learnMoreUrl="https://example.com"
      offerDontShowAgain
      onDismiss={hide}
      title="Cancel this event?"
      visible={visible}
    />
  ),
  'plain dialog': (visible, hide) => (
    <ZorviDialog body="The link was sent." onDismiss={hide} title="Done" visible={visible} />
  ),
  box: (visible, hide) => (
    <ZorviModal onDismiss={hide} visible={visible}>
      <SheetContent onClose={hide} />
    </ZorviModal>
  ),
  window: (visible, hide) => (
    <NativeModal
      closeButton
      onDismiss={hide}
      subText="Saturday walkers"
      title="take attendance"
      visible={visible}
    >
      <SheetContent onClose={hide} />
    </NativeModal>
  ),
  'window without a title': (visible, hide) => (
    <NativeModal closeButton onDismiss={hide} visible={visible}>
      <View style={styles.picture} />
      <SheetContent onClose={hide} />
    </NativeModal>
  ),
}

export function OverlayExamples() {
  const showSnackbar = useShowSnackbar()
  const showToast = useFullScreenToast()
  const anchor = useRef<HostInstance>(null)
  return (
    <>
      <Example title="overlays">
        <View style={styles.row}>
          {Object.entries(overlays).map(([name, overlay]) => (
            <OverlayButton key={name} name={name} overlay={overlay} />
          ))}
        </View>
      </Example>
      <Example title="message cards">
        <View style={styles.row}>
          <NewZorviButton
            label="card"
            onPress={() => showSnackbar({text: 'Your answer was saved.'})}
            size="tiny"
          />
          <SlowRequestButton />
          <View ref={anchor}>
            <NewZorviButton
              label="card next to this"
              onPress={() => showSnackbar({anchorRef: anchor, text: 'Here!', variant: 'vibrant'})}
              size="tiny"
            />
          </View>
        </View>
      </Example>
      <Example title="toast">
        <View style={styles.row}>
          <NewZorviButton
            label="toast"
            onPress={() => showToast({icon: 'content-copy', text: 'Link copied'})}
            size="tiny"
          />
          <NewZorviButton
            label="long toast"
            onPress={() =>
              showToast({
                autoDismiss: false,
                emoji: '🎉',
                subtext: 'This upload will be hidden, but you can try sending it again.',
                text: 'Upload failed',
              })
            }
            size="tiny"
          />
        </View>
      </Example>
      <Example title="close button">
        <View style={styles.row}>
          <CloseButton onPress={() => undefined} />
          <CloseButton backgroundColor="none" onPress={() => undefined} />
          <CloseButton onPress={() => undefined} size={16} />
        </View>
      </Example>
    </>
  )
}

function OverlayButton({name, overlay}: {name: string; overlay: Overlay}) {
  const [isVisible, show, hide] = useZorviDialogState()
  return (
    <>
      <NewZorviButton label={name} onPress={show} size="tiny" />
      {overlay(isVisible, hide)}
    </>
  )
}

/** Times out immediately, so that the app shows its own error. */
function SlowRequestButton() {
  const ask = () =>
    FirebaseFunctionsCallable({
      enableGlobalErrorHandling: true,
      name: 'api-fetch',
      options: {timeout: 1},
      payload: {warmUp: true},
    }).catch(() => undefined)
  return <NewZorviButton label="slow request" onPress={() => void ask()} size="tiny" />
}

function SheetContent({onClose}: {onClose: () => void}) {
  const showSnackbar = useShowSnackbar()
  return (
    <View style={styles.content}>
      <ZorviTypography variant="title2-semibold">Add a note</ZorviTypography>
      <NewZorviTextInput label="Note" placeholder="For the hosts" />
      <NewZorviButton
        label="Show a card here"
        mode="outlined"
        onPress={() => showSnackbar({text: 'Shown above all of this.'})}
      />
      <SlowRequestButton />
      <NewZorviButton label="Close" onPress={onClose} />
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  picture: {backgroundColor: NewPalette.primary.light, height: 200},
  row: {alignItems: 'center', flexDirection: 'row', flexWrap: 'wrap', gap: 8},
})
