import type {ExpoConfig} from 'expo/config'
import {GetZorviConfig} from '../components/src/config/ZorviConfig.ts'

/**
 * Names, ids, schemes, link hosts and permissions of each build variant. The variant is chosen by
 * EXPO_PUBLIC_BUILD_VARIANT (alpha, beta, demo, e2e or prod); .env.example lists every setting.
 */
const variantText = process.env.EXPO_PUBLIC_BUILD_VARIANT ?? 'prod'
const variant = GetZorviConfig(variantText)

const names: Record<string, string> = {
  alpha: 'Zorvi Alpha',
  beta: 'Zorvi Beta',
  demo: 'Zorvi Demo',
  e2e: 'Zorvi E2E',
  prod: 'Zorvi',
}

const isLocal = variantText === 'alpha' || variantText === 'e2e'
const linkHosts = [
  ...variant.UNIVERSAL_LINK_HOST_NAMES,
  ...variant.FIREBASE_DYNAMIC_LINK_HOST_NAMES,
]

const reasons = {
  calendar: 'Zorvi adds the events that you join to your calendar.',
  camera: 'Zorvi uses the camera when you take a photo or a video for your group or profile.',
  contacts:
    'Zorvi is sent the names and numbers of your contacts, to show which of your friends are here and to help you to invite the others.',
  location: 'Zorvi uses your location to find groups and places near you.',
  microphone: 'Zorvi records the sound of videos that you take.',
  photos: 'Zorvi shares the photos and videos that you choose.',
  savedPhotos: 'Zorvi keeps the photos and videos that you save in your library.',
}

const googleUrlScheme = process.env.GOOGLE_SIGN_IN_IOS_URL_SCHEME
const updatesUrl = process.env.UPDATES_URL
const updatesCertificate = process.env.UPDATES_CERTIFICATE

const robotoFiles = ['400Regular', '500Medium', '600SemiBold', '700Bold'].map(
  cut => `../../node_modules/@expo-google-fonts/roboto/${cut}/Roboto_${cut}.ttf`,
)

const config: ExpoConfig = {
  name: names[variantText] ?? names.prod!,
  slug: 'zorvi',
  version: '1.0.0',
  orientation: 'default',
  icon: './assets/icon.png',
  scheme: variant.DEEP_LINK_SCHEME || undefined,
  userInterfaceStyle: 'automatic',
  experiments: {reactCompiler: true},
  // A downloaded script is taken only when its signature holds, so without a certificate none is.
  updates:
    updatesUrl && updatesCertificate
      ? {
          checkAutomatically: 'NEVER',
          codeSigningCertificate: updatesCertificate,
          codeSigningMetadata: {alg: 'rsa-v1_5-sha256', keyid: 'main'},
          url: updatesUrl,
        }
      : {enabled: false},
  runtimeVersion: {policy: 'appVersion'},
  android: {
    adaptiveIcon: {backgroundColor: '#7237ff', foregroundImage: './assets/adaptive-icon.png'},
    // Libraries ask for these too; the app only reads contacts, and the carrier's name is free to read.
    blockedPermissions: [
      'android.permission.READ_PHONE_STATE',
      'android.permission.WRITE_CONTACTS',
    ],
    googleServicesFile: process.env.GOOGLE_SERVICES_JSON,
    intentFilters: linkHosts.length
      ? [
          {
            action: 'VIEW',
            autoVerify: true,
            category: ['BROWSABLE', 'DEFAULT'],
            data: linkHosts.map(host => ({host, scheme: 'https'})),
          },
        ]
      : [],
    package: variant.ANDROID_PACKAGE_NAME || 'com.danvik.demo',
    permissions: [
      'android.permission.ACCESS_COARSE_LOCATION',
      'android.permission.ACCESS_FINE_LOCATION',
      'android.permission.CAMERA',
      'android.permission.POST_NOTIFICATIONS',
      'android.permission.READ_CALENDAR',
      'android.permission.READ_CONTACTS',
      'android.permission.WRITE_CALENDAR',
    ],
  },
  ios: {
    associatedDomains: linkHosts.map(host => `applinks:${host}`),
    bundleIdentifier: variant.IOS_BUNDLE_ID || 'com.danvik.demo',
    // Without it a phone gets no push. Xcode makes it "production" in what goes to the store.
    entitlements: {'aps-environment': 'development'},
    googleServicesFile: process.env.GOOGLE_SERVICES_PLIST,
    infoPlist: {
      LSApplicationQueriesSchemes: ['instagram-stories'],
      NSCalendarsFullAccessUsageDescription: reasons.calendar,
      NSCameraUsageDescription: reasons.camera,
      NSContactsUsageDescription: reasons.contacts,
      NSLocationWhenInUseUsageDescription: reasons.location,
      NSMicrophoneUsageDescription: reasons.microphone,
      NSPhotoLibraryUsageDescription: reasons.photos,
      UIBackgroundModes: ['remote-notification'],
    },
    supportsTablet: true,
    usesAppleSignIn: true,
  },
  web: {bundler: 'metro', favicon: './assets/favicon.png', output: 'single'},
  plugins: [
    './plugins/withNativeShell.cjs',
    [
      'expo-build-properties',
      {android: {usesCleartextTraffic: isLocal}, ios: {useFrameworks: 'static'}},
    ],
    ['expo-font', {ios: {fonts: robotoFiles}}],
    ['expo-location', {locationWhenInUsePermission: reasons.location}],
    [
      'expo-image-picker',
      {
        cameraPermission: reasons.camera,
        microphonePermission: reasons.microphone,
        photosPermission: reasons.photos,
      },
    ],
    [
      'expo-media-library',
      // Photos are only added to the library: nothing looks at the others.
      {
        granularPermissions: [],
        photosPermission: reasons.photos,
        savePhotosPermission: reasons.savedPhotos,
      },
    ],
    ['expo-contacts', {contactsPermission: reasons.contacts}],
    [
      'expo-splash-screen',
      {backgroundColor: '#31C783', image: './assets/splash.png', imageWidth: 100},
    ],
    [
      'react-native-permissions',
      {iosPermissions: ['Calendars', 'Camera', 'Contacts', 'Notifications', 'PhotoLibrary']},
    ],
    [
      '@stripe/stripe-react-native',
      // Apple builds link statically, which the library's Swift package refuses. Its makers will drop
      // this way: by then the build has to link dynamically.
      {disableSPM: true, enableGooglePay: false, merchantIdentifier: variant.APPLE_PAY_MERCHANT_ID},
    ],
    [
      'react-native-notify-kit',
      {
        android: {
          icons: [
            {name: 'notification_icon', path: './assets/notification-icon.png', type: 'small'},
          ],
        },
      },
    ],
    'expo-apple-authentication',
    'expo-localization',
    'expo-video',
    '@react-native-firebase/app',
    '@react-native-firebase/auth',
    '@react-native-firebase/app-check',
    '@react-native-firebase/messaging',
    ...(googleUrlScheme
      ? [
          ['@react-native-google-signin/google-signin', {iosUrlScheme: googleUrlScheme}] as [
            string,
            object,
          ],
        ]
      : []),
  ],
}

export default config
