import {randomFillSync, randomUUID} from 'node:crypto'
import {readFileSync} from 'node:fs'
import {createRequire} from 'node:module'
import type {Platform} from './declarations/libraries.ts'
import type {Declarations} from './declarations/readDeclarations.ts'
import type {Answers} from './turboModules.ts'
import type {Realm} from './realm.ts'

type Device = {
  isDark?: boolean
  language?: 'en' | 'ja'

  declared: Declarations
  files: Map<string, Map<string, unknown>>
  platform: Platform
  realm: Realm
  fontScale?: number
  size: {height: number; width: number}
}

const {resolve} = createRequire(import.meta.url)
const versionOf = (library: string): string =>
  JSON.parse(readFileSync(resolve(`${library}/package.json`), 'utf8')).version

/** Fake of react-native-mmkv, which is installed through JSI. */
const installStorage = (realm: Realm, files: Device['files']) => {
  const open = ({id}: {id: string}) => {
    const file = files.get(id) ?? new Map<string, unknown>()
    files.set(id, file)
    const read = (type: string) => (key: string) =>
      typeof file.get(key) === type ? file.get(key) : undefined
    return {
      addOnValueChangedListener: () => ({remove: () => undefined}),
      checkContentChanged: () => undefined,
      clearAll: () => file.clear(),
      contains: (key: string) => file.has(key),
      getAllKeys: () => realm.toRealm([...file.keys()]),
      getBoolean: read('boolean'),
      getNumber: read('number'),
      getString: read('string'),
      get length() {
        return file.size
      },
      remove: (key: string) => file.delete(key),
      set: (key: string, value: unknown) => void file.set(key, value),
      trim: () => undefined,
    }
  }
  const objects: Record<string, object> = {
    MMKVFactory: {
      createMMKV: open,
      defaultMMKVInstanceId: 'mmkv.default',
      initializeMMKV: () => undefined,
    },
    MMKVPlatformContext: {getAppGroupDirectory: () => undefined, getBaseDirectory: () => '/'},
  }
  realm.global.NitroModulesProxy = {
    createHybridObject: (name: string) => objects[name],
    version: versionOf('react-native-nitro-modules'),
  }
}

const photo = {
  fileName: 'photo.jpg',
  height: 900,
  mimeType: 'image/jpeg',
  type: 'image',
  uri: 'file:///photo.jpg',
  width: 1200,
}

/**
 * Fakes of the native modules that return information about the device or have behaviour that the tests need.
 */
export const fakeDevice = ({
  declared,
  files,
  isDark = false,
  language = 'en',
  platform,
  realm,
  fontScale = 1,
  size,
}: Device): Answers => {
  const regionCode = 'US'
  const cache = files.get('cache') ?? new Map<string, unknown>()
  files.set('cache', cache)
  /** Each photo gets its own file, which is still there after the app was killed. */
  const pick = () => {
    const uri = `file:///ImagePicker/${randomUUID()}.jpg`
    cache.set(uri, Date.now())
    return {assets: [{...photo, uri}], canceled: false}
  }
  const window = {
    ...size,
    densityDpi: platform === 'android' ? 420 : 480,
    fontScale,
    scale: platform === 'android' ? 2.625 : 3,
  }
  const pixels = {
    ...window,
    height: window.scale * size.height,
    width: window.scale * size.width,
  }
  const [major, minor, patch] = versionOf('react-native').split('.').map(Number)
  const reactNativeVersion = {major, minor, patch, prerelease: null}
  const system =
    platform === 'android'
      ? {Brand: 'google', Manufacturer: 'Google', Model: 'Pixel', Release: '15', Version: 35}
      : {
          interfaceIdiom: Math.min(size.height, size.width) < 700 ? 'phone' : 'pad',
          osVersion: '18.0',
          systemName: 'iOS',
        }
  return {
    Appearance: {getColorScheme: isDark ? 'dark' : 'light'},
    DeviceInfo: {
      getConstants: {
        Dimensions: {
          screen: window,
          screenPhysicalPixels: pixels,
          window,
          windowPhysicalPixels: pixels,
        },
        isEdgeToEdge: platform === 'android',
      },
    },
    ExpoApplication: {androidId: 'any', getIosIdForVendorAsync: 'any'},
    ExpoImageManipulator: {
      manipulate: () => ({renderAsync: async () => ({saveAsync: async () => photo})}),
    },
    ExponentImagePicker: {
      launchCameraAsync: pick,
      launchImageLibraryAsync: pick,
      requestCameraPermissionsAsync: {granted: true},
    },
    FileSystem: {cacheDirectory: 'file:///', downloadFileAsync: async () => 'file:///download.jpg'},
    'FileSystem.FileSystemDirectory': {
      listAsRecords: () => [...cache.keys()].map(uri => ({isDirectory: false, uri})),
      uri: 'file:///',
    },
    'FileSystem.FileSystemFile': {
      info(this: {uri: string}) {
        return {exists: true, modificationTime: cache.get(this.uri), size: 4}
      },
      open: () => ({close: () => {}, readBytes: async () => new Uint8Array(4), size: 4}),
      uri: photo.uri,
    },
    ExpoCrypto: {
      getRandomValues: (list: Uint8Array) => void randomFillSync(list),
      randomUUID: () => randomUUID(),
    },
    ExpoLocalization: {
      getCalendars: [{calendar: 'gregory', firstWeekday: 1, timeZone: 'America/New_York'}],
      getLocales: [
        {
          languageCode: language,
          languageTag: `${language}-${regionCode}`,
          regionCode,
          textDirection: 'ltr',
        },
      ],
    },
    NativeMicrotasksCxx: {queueMicrotask: (run: () => void) => queueMicrotask(run)},
    NativePerformanceCxx: {now: () => performance.now()},
    NativeReactNativeFeatureFlagsCxx: declared.featureFlags,
    NitroModules: {install: () => installStorage(realm, files)},
    PlatformConstants: {getConstants: {...system, isTesting: false, reactNativeVersion}},
    RNGestureHandlerModule: {installUIRuntimeBindings: true},
    RNPermissions: {
      check: async () => 'granted',
      checkMultiple: async (names: string[]) =>
        Object.fromEntries(names.map(name => [name, 'granted'])),
      checkNotifications: async () => ({settings: {}, status: 'granted'}),
      requestNotifications: async () => ({settings: {}, status: 'granted'}),
    },
  }
}
