import {globSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {root} from './run.ts'

/** Permissions that Android grants without asking the user. */
const grantedByDefault = [
  'ACCESS_NETWORK_STATE',
  'ACCESS_WIFI_STATE',
  'FOREGROUND_SERVICE',
  'RECEIVE_BOOT_COMPLETED',
  'WAKE_LOCK',
]

const permissionsOf = (manifest: string) =>
  [...manifest.matchAll(/<uses-permission[^>]*"android\.permission\.(\w+)"/g)].map(
    ([, name = '']) => name,
  )

/**
 * Returns problems in the native projects that would break the app or the store review, or request unneeded
 * permissions.
 */
export const findNativeProblems = (folder: string) => {
  const read = (pattern: string) => {
    const [file] = globSync(pattern, {cwd: folder})
    return file ? readFileSync(join(folder, file), 'utf8') : ''
  }
  const activity = read('android/**/MainActivity.kt')
  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const entry = /<activity android:name="\.MainActivity"[^]*?<\/activity>/.exec(manifest)?.[0] ?? ''
  const plist = read('ios/*/Info.plist')
  const gradle = read('android/app/build.gradle')
  const delegate = read('ios/*/AppDelegate.swift')
  const scene = read('ios/*/SceneDelegate.swift')
  const rights = read('ios/*/*.entitlements')
  const googleScheme = /<key>REVERSED_CLIENT_ID<\/key>\s*<string>([^<]+)/.exec(
    read('ios/*/GoogleService-Info.plist'),
  )?.[1]
  const merchant = process.env.EXPO_PUBLIC_APPLE_PAY_MERCHANT_ID
  const theme = /<style name="AppTheme" parent="([^"]*)"/.exec(
    read('android/app/src/main/res/values/styles.xml'),
  )?.[1]
  const known = [...grantedByDefault, ...permissionsOf(manifest)]
  const libraries = globSync('node_modules/{*,@*/*}/android/{,src/main/}AndroidManifest.xml', {
    cwd: root,
  })
  const buildNumber = /<key>CFBundleVersion<\/key>\s*<string>(\d+)</.exec(plist)?.[1]
  const problems: [isProblem: boolean, text: string][] = [
    [!activity.includes('"Zorvi"'), 'Android starts the wrong root component'],
    [
      !activity.includes('intent.data = null') ||
        !activity.includes('intent.replaceExtras(Bundle())'),
      'Opening the app from Android’s recent apps repeats old links and notifications',
    ],
    [
      entry.includes('category.LAUNCHER'),
      'Returning to the app by its icon closes the bank’s page on Android',
    ],
    [
      !manifest.includes('".LauncherActivity"') || !activity.includes('class LauncherActivity '),
      'The app’s icon is missing or crashes the app on Android',
    ],
    [
      !entry.includes('category.INFO'),
      'Pressed notifications open behind the bank’s page on Android',
    ],
    [!delegate.includes('"Zorvi"'), 'iOS starts the wrong root component'],
    [!rights.includes('aps-environment'), 'Push notifications don’t work on iOS'],
    [!manifest.includes('android:allowBackup="false"'), 'Android backups contain stored chats'],
    [
      !manifest.includes('android:dataExtractionRules="@xml/device_transfer"') ||
        !read('android/app/src/main/res/xml/device_transfer.xml').includes('sharedpref'),
      'Users who have moved to a new Android phone may have to sign in at every start',
    ],
    [!delegate.includes('isExcludedFromBackup = true'), 'iCloud backups contain stored chats'],
    [!scene.includes('isHeadless'), 'iOS renders the app in the background'],
    [!scene.includes('"link": link'), 'Links don’t work in new windows of the running app on iOS'],
    [
      !scene.includes('UITraitCollection.current = '),
      'iOS starts with the light palette in dark mode',
    ],
    [
      !/finalizeDsl \{ it\.compileSdk = /.test(read('android/build.gradle')),
      'The release build for Android fails, because some libraries have a lower compileSdk',
    ],
    [
      /android:host="[^"]*\.example"/.test(manifest),
      'Links don’t open the app on Android 11 and older, because a placeholder host can’t be verified',
    ],
    [
      !/android:configChanges="[^"]*\bfontScale\b/.test(manifest),
      'Changing the font size on Android resets the open screens',
    ],
    [
      /android:configChanges="[^"]*\blocale\b/.test(manifest),
      'The app keeps the old language when the user changes that of an Android phone',
    ],
    [
      !theme?.includes('.MaterialComponents.'),
      'Stripe’s card form crashes on Android with this theme',
    ],
    [
      !read('android/app/proguard-rules.pro').includes('-dontwarn com.stripe.android.pushProvisi'),
      'The release build for Android fails, because Stripe references missing classes',
    ],
    [
      !/<key>UIViewControllerBasedStatusBarAppearance<\/key>\s*<true\/>/.test(plist),
      'Screens can’t set the status bar style on iOS',
    ],
    [
      !googleScheme || !plist.includes(`<string>${googleScheme}</string>`),
      'Signing in with Google crashes the app on iOS, because its URL scheme is missing',
    ],
    [
      rights.includes('in-app-payments') !== Boolean(merchant) || !rights.includes(merchant ?? ''),
      'The Apple Pay entitlement has the wrong merchant id',
    ],
    [!(Number(buildNumber) > 1), 'The build number isn’t derived from the version'],
    [
      !gradle.includes(`versionCode ${buildNumber}\n`),
      'Android and iOS have different build numbers',
    ],
    [
      /\$\(PRODUCT_NAME\) to /.test(plist),
      'A permission text for iOS is missing, so a library’s default text is used',
    ],
    ...libraries.flatMap(library =>
      permissionsOf(readFileSync(join(root, library), 'utf8')).map((name): [boolean, string] => [
        !known.includes(name),
        `${library} requests ${name}: use the permission or block it in app.config.ts`,
      ]),
    ),
  ]
  return problems.filter(([isProblem]) => isProblem).map(([, text]) => text)
}
