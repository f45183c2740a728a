import {globSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {root} from './run.ts'

/** What any app may do without asking. */
const harmless = [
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

/** Answers what a store would refuse, or what people would be asked for without a reason. */
export const findNativeFaults = (folder: string) => {
  const read = (pattern: string) => {
    const [file] = globSync(pattern, {cwd: folder})
    return file ? readFileSync(join(folder, file), 'utf8') : ''
  }
  const activity = read('android/**/MainActivity.kt')
  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const plist = read('ios/*/Info.plist')
  const gradle = read('android/app/build.gradle')
  const delegate = read('ios/*/AppDelegate.swift')
  const scene = read('ios/*/SceneDelegate.swift')
  const rights = read('ios/*/*.entitlements')
  const merchant = process.env.EXPO_PUBLIC_APPLE_PAY_MERCHANT_ID
  const theme = /<style name="AppTheme" parent="([^"]*)"/.exec(
    read('android/app/src/main/res/values/styles.xml'),
  )?.[1]
  const known = [...harmless, ...permissionsOf(manifest)]
  const libraries = globSync('node_modules/{*,@*/*}/android/{,src/main/}AndroidManifest.xml', {
    cwd: root,
  })
  const buildNumber = /<key>CFBundleVersion<\/key>\s*<string>(\d+)</.exec(plist)?.[1]
  const faults: [isFault: boolean, text: string][] = [
    [!activity.includes('"Zorvi"'), 'Android starts another component'],
    [
      !activity.includes('intent.data = null') ||
        !activity.includes('intent.replaceExtras(Bundle())'),
      'Android’s list of recent apps opens old links and notifications again',
    ],
    [!delegate.includes('"Zorvi"'), 'iOS starts another component'],
    [!rights.includes('aps-environment'), 'iPhones get no pushes'],
    [!manifest.includes('android:allowBackup="false"'), 'Android backs stored chats up'],
    [!delegate.includes('isExcludedFromBackup = true'), 'iPhones back stored chats up'],
    [!scene.includes('isHeadless'), 'iPhones draw the app unseen'],
    [
      !scene.includes('"link": link'),
      'A link doesn’t open a new window of an iPhone’s running app',
    ],
    [!scene.includes('UITraitCollection.current = '), 'Dark iPhones start in light colours'],
    [
      !/finalizeDsl \{ it\.compileSdk = /.test(read('android/build.gradle')),
      'Android’s release build stops at libraries that are compiled for an older system',
    ],
    [
      !/android:configChanges="[^"]*\bfontScale\b/.test(manifest),
      'Another size of letters takes the open screens away',
    ],
    [!theme?.includes('.MaterialComponents.'), 'Android’s card form ends the app under this theme'],
    [
      !read('android/app/proguard-rules.pro').includes('-dontwarn com.stripe.android.pushProvisi'),
      'Android’s release build stops at classes that the payment library lacks',
    ],
    [
      !/<key>UIViewControllerBasedStatusBarAppearance<\/key>\s*<true\/>/.test(plist),
      'iPhones don’t colour the status bar',
    ],
    [
      rights.includes('in-app-payments') !== Boolean(merchant) || !rights.includes(merchant ?? ''),
      'iPhones are signed for another merchant',
    ],
    [!(Number(buildNumber) > 1), 'The build number stands still'],
    [!gradle.includes(`versionCode ${buildNumber}\n`), 'Android has a build number of its own'],
    [/\$\(PRODUCT_NAME\) to /.test(plist), 'A library asks iPhones’ owners in its own words'],
    ...libraries.flatMap(library =>
      permissionsOf(readFileSync(join(root, library), 'utf8')).map((name): [boolean, string] => [
        !known.includes(name),
        `${library} asks for ${name}: use it or block it in app.config.ts`,
      ]),
    ),
  ]
  return faults.filter(([isFault]) => isFault).map(([, text]) => text)
}
