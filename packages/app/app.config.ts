import {readFileSync} from 'node:fs'
import type {ExpoConfig} from 'expo/config'
import {GetZorviConfig} from '../components/src/config/ZorviConfig.ts'

/**
 * Expo config. Names, ids, schemes, link hosts and permissions depend on the build variant in
 * EXPO_PUBLIC_BUILD_VARIANT (alpha, beta, demo, e2e or prod). .env.example lists all settings.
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
// Leaves out the placeholders of hosts that aren't set: up to Android 11, one host that can't be verified keeps
// links to all hosts from opening the app.
const linkHosts = [
  ...variant.UNIVERSAL_LINK_HOST_NAMES,
  ...variant.FIREBASE_DYNAMIC_LINK_HOST_NAMES,
].filter(host => !host.endsWith('.example'))

const calendar = [
  'Zorvi adds the events that you join to your calendar.',
  '参加するイベントをカレンダーに追加するために使用します。',
]
const location = [
  'Zorvi uses your location to find groups and places near you.',
  '近くのグループや場所を探すために使用します。',
]
const reminders = [
  'Zorvi doesn’t use your reminders.',
  'Zorviがリマインダーを使用することはありません。',
]
/** Permission texts for iOS, in English and Japanese. */
const permissionTexts = {
  NSCalendarsFullAccessUsageDescription: calendar,
  NSCalendarsUsageDescription: calendar,
  NSCalendarsWriteOnlyAccessUsageDescription: calendar,
  NSCameraUsageDescription: [
    'Zorvi uses the camera when you take a photo or a video for your group or profile.',
    'グループやプロフィールに使う写真や動画を撮影するために使用します。',
  ],
  NSContactsUsageDescription: [
    'Zorvi is sent the names and numbers of your contacts, to show which of your friends are here and to help you to invite the others.',
    'Zorviを使っている友だちを見つけたり、友だちを招待したりするため、連絡先の名前と電話番号をZorviに送信します。',
  ],
  NSLocationAlwaysAndWhenInUseUsageDescription: location,
  NSLocationAlwaysUsageDescription: location,
  NSLocationWhenInUseUsageDescription: location,
  NSMicrophoneUsageDescription: [
    'Zorvi records the sound of videos that you take.',
    '動画の音声を録音するために使用します。',
  ],
  NSPhotoLibraryAddUsageDescription: [
    'Zorvi keeps the photos and videos that you save in your library.',
    '写真や動画をこの端末に保存するために使用します。',
  ],
  NSPhotoLibraryUsageDescription: [
    'Zorvi shares the photos and videos that you choose.',
    '選んだ写真や動画をグループやチャットで共有するために使用します。',
  ],
  // Never requested, but the App Store rejects the app without these texts, since some libraries reference
  // the API.
  NSRemindersFullAccessUsageDescription: reminders,
  NSRemindersUsageDescription: reminders,
}
const [english, japanese] = [0, 1].map(language =>
  Object.fromEntries(
    Object.entries(permissionTexts).map(([name, texts]) => [name, texts[language]]),
  ),
)

/** Data types sent to the back end, for Apple's privacy manifest. */
const collected = (purpose: string, kinds: string[]) =>
  kinds.map(kind => ({
    NSPrivacyCollectedDataType: `NSPrivacyCollectedDataType${kind}`,
    NSPrivacyCollectedDataTypeLinked: true,
    NSPrivacyCollectedDataTypePurposes: [`NSPrivacyCollectedDataTypePurpose${purpose}`],
    NSPrivacyCollectedDataTypeTracking: false,
  }))

/** Alpha and e2e builds only use the local back end, so placeholder files are enough. */
const serviceFiles = {
  android: process.env.GOOGLE_SERVICES_JSON || (isLocal && './localServices/google-services.json'),
  ios: process.env.GOOGLE_SERVICES_PLIST || (isLocal && './localServices/GoogleService-Info.plist'),
}

// Also reads `--platform=ios`.
const commandLine = new Set(process.argv.flatMap(argument => argument.split('=')))
const generatesProject = (platform: string, other: string) =>
  commandLine.has(`run:${platform}`) || (commandLine.has('prebuild') && !commandLine.has(other))
const isAndroidBuild = generatesProject('android', 'ios')
const isIosBuild = generatesProject('ios', 'android')

/** If one of these is missing, links, payments, sharing or signing in with Google fail for every user. */
const requiredSettings = [
  ...(isAndroidBuild ? ['GOOGLE_SERVICES_JSON', 'EXPO_PUBLIC_GOOGLE_SIGN_IN_WEB_CLIENT_ID'] : []),
  ...(isIosBuild ? ['GOOGLE_SERVICES_PLIST'] : []),
  ...(variantText === 'beta' ? ['EXPO_PUBLIC_WEB_HOST_BETA'] : []),
  ...(variantText === 'demo' ? ['EXPO_PUBLIC_WEB_HOST_DEMO'] : []),
  'EXPO_PUBLIC_APP_STORE_ID',
  'EXPO_PUBLIC_FACEBOOK_APP_ID',
  'EXPO_PUBLIC_GROUP_LINK_HOST',
  'EXPO_PUBLIC_LINK_DOMAIN',
  'EXPO_PUBLIC_STRIPE_CONNECT_ACCOUNT_ID',
  'EXPO_PUBLIC_STRIPE_PUBLISHABLE_KEY',
  'EXPO_PUBLIC_SUPPORT_EMAIL',
  'EXPO_PUBLIC_WEB_HOST_PRODUCTION',
  'EXPO_PUBLIC_WEBSITE',
]

// Checked before Expo writes any files: the next prebuild would mistake an incomplete native project for a
// complete one.
if (!isLocal && (isAndroidBuild || isIosBuild)) {
  const missing = requiredSettings.filter(name => !process.env[name])
  if (missing.length > 0) {
    throw new Error(
      `Native builds of the ${variantText} variant need these settings: ${missing.join(', ')}. See .env.example.`,
    )
  }
}
const bundleId = variant.IOS_BUNDLE_ID || 'com.danvik.demo'
if (isIosBuild && process.env.GOOGLE_SERVICES_PLIST) {
  const services = readFileSync(process.env.GOOGLE_SERVICES_PLIST, 'utf8')
  // For Android, Gradle checks this.
  if (!isLocal && !services.includes(`<string>${bundleId}</string>`)) {
    throw new Error(
      `GOOGLE_SERVICES_PLIST belongs to another app. Download the file of ${bundleId} from the Firebase project.`,
    )
  }
  // Without this id, the Google SDK crashes the app when the user signs in.
  if (!services.includes('<key>CLIENT_ID</key>')) {
    throw new Error(
      'GOOGLE_SERVICES_PLIST contains no CLIENT_ID. Enable signing in with Google in the Firebase project, and download the file again.',
    )
  }
}

const version = '1.0.0'
/**
 * Must increase with each upload to the stores. Default: derived from the version, so that 1.2.3 gives 10203.
 */
const buildNumber =
  process.env.BUILD_NUMBER ||
  String(version.split('.').reduce((sum, part) => sum * 100 + Number(part), 0))

const updatesUrl = process.env.UPDATES_URL
const updatesCertificate = process.env.UPDATES_CERTIFICATE

// iOS doesn't slant letters itself: without an italic file, it would use any other one.
const robotoFiles = ['400Regular', '400Regular_Italic', '500Medium', '600SemiBold', '700Bold'].map(
  cut => `../../node_modules/@expo-google-fonts/roboto/${cut}/Roboto_${cut}.ttf`,
)

const config: ExpoConfig = {
  name: names[variantText] ?? names.prod!,
  slug: 'zorvi',
  version,
  orientation: 'default',
  icon: './assets/icon.png',
  scheme: variant.DEEP_LINK_SCHEME || undefined,
  userInterfaceStyle: 'automatic',
  experiments: {reactCompiler: true},
  locales: {en: {ios: english}, ja: {ios: japanese}},
  // Over-the-air updates must be signed, so they are disabled without a certificate.
  updates:
    updatesUrl && updatesCertificate
      ? {
          // The app checks for updates itself. expo-updates only checks after an error that closes the app at
          // start-up, before it can do so.
          checkAutomatically: 'ON_ERROR_RECOVERY',
          codeSigningCertificate: updatesCertificate,
          codeSigningMetadata: {alg: 'rsa-v1_5-sha256', keyid: 'main'},
          url: updatesUrl,
        }
      : {enabled: false},
  runtimeVersion: {policy: 'appVersion'},
  android: {
    adaptiveIcon: {backgroundColor: '#7237ff', foregroundImage: './assets/adaptive-icon.png'},
    // Backups would copy users' chats to their Google account.
    allowBackup: false,
    // Requested by libraries, but not needed.
    blockedPermissions: [
      'android.permission.ACCESS_NOTIFICATION_POLICY',
      'android.permission.READ_PHONE_STATE',
      'android.permission.RECORD_AUDIO',
      'android.permission.SCHEDULE_EXACT_ALARM',
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.WRITE_CONTACTS',
    ],
    googleServicesFile: serviceFiles.android || undefined,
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
    versionCode: Number(buildNumber),
  },
  ios: {
    appleTeamId: process.env.APPLE_TEAM_ID,
    associatedDomains: linkHosts.map(host => `applinks:${host}`),
    buildNumber,
    bundleIdentifier: bundleId,
    // Required for push notifications. Xcode changes it to "production" for App Store builds.
    entitlements: {'aps-environment': 'development'},
    googleServicesFile: serviceFiles.ios || undefined,
    infoPlist: {
      ...english,
      LSApplicationQueriesSchemes: ['instagram-stories'],
      UIBackgroundModes: ['remote-notification'],
      // Required because react-native-screens sets the status bar style per screen.
      UIViewControllerBasedStatusBarAppearance: true,
    },
    privacyManifests: {
      NSPrivacyCollectedDataTypes: [
        ...collected('AppFunctionality', [
          'Contacts',
          'CrashData',
          'DeviceID',
          'EmailAddress',
          'EmailsOrTextMessages',
          'Name',
          'OtherUserContactInfo',
          'OtherUserContent',
          'PhoneNumber',
          'PhotosorVideos',
          'PhysicalAddress',
          'PreciseLocation',
          'PurchaseHistory',
          'UserID',
        ]),
        ...collected('Analytics', ['PerformanceData', 'ProductInteraction']),
      ],
      NSPrivacyTracking: false,
    },
    supportsTablet: true,
    usesAppleSignIn: true,
  },
  web: {bundler: 'metro', favicon: './assets/favicon.png', output: 'single'},
  plugins: [
    './plugins/withNativeShell.cjs',
    ['./plugins/withUploadKey.cjs', process.env.ANDROID_UPLOAD_KEY],
    // Release builds with an older version crash when the app signs in or calls a function, if they are compiled
    // with Xcode 26.4 or later. Local builds can't use it: since 12.17, Firebase doesn't send the user's token to
    // a back end in the phone's network. Their release builds still crash when an SMS code is requested.
    ['./plugins/withFirebaseVersion.cjs', isLocal ? '12.16.0' : '12.19.0'],
    [
      'expo-build-properties',
      {
        android: {
          // Stripe references these optional classes.
          extraProguardRules: '-dontwarn com.stripe.android.pushProvisioning.**',
          usesCleartextTraffic: isLocal,
        },
        ios: {useFrameworks: 'static'},
      },
    ],
    ['expo-font', {ios: {fonts: robotoFiles}}],
    ['expo-location', {locationFullAccuracyPermission: false, motionUsagePermission: false}],
    'expo-image-picker',
    // The app only adds photos to the library and never reads it.
    ['expo-media-library', {granularPermissions: []}],
    [
      'expo-splash-screen',
      {backgroundColor: '#31C783', image: './assets/splash.png', imageWidth: 100},
    ],
    [
      'react-native-permissions',
      {
        iosPermissions: [
          'CalendarsWriteOnly',
          'Camera',
          'Contacts',
          'Notifications',
          'PhotoLibrary',
        ],
      },
    ],
    [
      '@stripe/stripe-react-native',
      // With `useFrameworks: 'static'`, Stripe's Swift package doesn't build, so CocoaPods is used. Stripe
      // plans to drop CocoaPods: the app will then have to link dynamically.
      {
        disableSPM: true,
        enableGooglePay: false,
        merchantIdentifier: variant.APPLE_PAY_MERCHANT_ID || undefined,
      },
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
    // When the user changes the phone's language, Android opens a new window, which uses it.
    ['expo-localization', {allowDynamicLocaleChangesAndroid: false}],
    'expo-video',
    '@react-native-firebase/app',
    '@react-native-firebase/auth',
    '@react-native-firebase/app-check',
    '@react-native-firebase/messaging',
  ],
}

export default config
