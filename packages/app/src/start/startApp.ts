import {LaunchArgumentOverrides} from '@/config/LaunchArgumentOverrides'
import {BuildSettings} from '@/config/settings'
import {initializeFirebase} from '@/model/data/firebaseClients'
import {deferRequests} from '@/model/data/deferredRequests'
import {UseFirebaseEmulators} from '@/model/data/UseFirebaseEmulators'
import {Device} from '@/model/device/device'
import {startAppStore} from '@/model/root/startAppStore'
import {startMotionSetting} from '@/ui/look/Motion'
import {startAttestation} from './attestation'
import {endFormerSession} from './endFormerSession'
import {preventSplashHiding} from './splash'

const {BUILD_VARIANT, EMULATOR_HOST} = BuildSettings

const connect = async () => {
  if (BUILD_VARIANT === 'alpha' || BUILD_VARIANT === 'e2e') {
    UseFirebaseEmulators(EMULATOR_HOST)
  } else {
    initializeFirebase()
    startAttestation()
  }
  if (LaunchArgumentOverrides.useFirebaseEmulators && (await Device.isEmulator())) {
    UseFirebaseEmulators(EMULATOR_HOST)
  }
}

/** Start-up steps before the first screen, in this order. */
export const startApp = () => {
  preventSplashHiding()
  // First, so that the persisted state loads while the rest starts.
  startAppStore()
  deferRequests()
  startMotionSetting()
  void connect()
  endFormerSession()
}
