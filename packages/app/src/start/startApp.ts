import {LaunchArgumentOverrides} from '@zorvi/components/src/config/LaunchArgumentOverrides'
import {BuildSettings} from '@zorvi/components/src/config/settings'
import {startBackEnd} from '@zorvi/components/src/model/data/firebaseClients'
import {holdListeners} from '@zorvi/components/src/model/data/listenerHold'
import {UseFirebaseEmulators} from '@zorvi/components/src/model/data/UseFirebaseEmulators'
import {Device} from '@zorvi/components/src/model/device/device'
import {startAppStore} from '@zorvi/components/src/model/root/startAppStore'
import {startMotionSetting} from '@zorvi/components/src/ui/look/Motion'
import {startAttestation} from './attestation'
import {keepSplash} from './splash'

const {BUILD_VARIANT, EMULATOR_HOST} = BuildSettings

const connect = async () => {
  if (BUILD_VARIANT === 'alpha' || BUILD_VARIANT === 'e2e') {
    UseFirebaseEmulators(EMULATOR_HOST)
  } else {
    startBackEnd()
    startAttestation()
  }
  if (LaunchArgumentOverrides.useFirebaseEmulators && (await Device.isEmulator())) {
    UseFirebaseEmulators(EMULATOR_HOST)
  }
}

/** Everything that happens before the first screen, in this order. */
export const startApp = () => {
  keepSplash()
  // First, so that the stored state is read while the rest gets ready.
  startAppStore()
  holdListeners()
  startMotionSetting()
  void connect()
}
