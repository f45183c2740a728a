/**
 * Creates the files that link hosts must serve, so that links open in the app. iOS and Android use them to
 * verify that the app belongs to the host.
 */
import {mkdirSync, writeFileSync} from 'node:fs'
import {join} from 'node:path'
import config from '../packages/app/app.config.ts'
import {root} from './run.ts'

const {ANDROID_FINGERPRINTS = '', APPLE_TEAM_ID} = process.env
if (!ANDROID_FINGERPRINTS || !APPLE_TEAM_ID) {
  console.error('Set ANDROID_FINGERPRINTS and APPLE_TEAM_ID in packages/app/.env.local')
  process.exit(1)
}

const {android, ios} = config
const appId = `${APPLE_TEAM_ID}.${ios?.bundleIdentifier}`
const files = {
  'apple-app-site-association': {
    applinks: {details: [{appIDs: [appId], components: [{'/': '*'}]}]},
  },
  'assetlinks.json': [
    {
      relation: ['delegate_permission/common.handle_all_urls'],
      target: {
        namespace: 'android_app',
        package_name: android?.package,
        sha256_cert_fingerprints: ANDROID_FINGERPRINTS.split(','),
      },
    },
  ],
}

const folder = join(root, 'dist/.well-known')
mkdirSync(folder, {recursive: true})
for (const [name, content] of Object.entries(files)) {
  writeFileSync(join(folder, name), JSON.stringify(content, null, 2))
}
console.log(`Upload ${folder} unchanged to each of these hosts, without redirects:\n`)
for (const domain of ios?.associatedDomains ?? []) {
  console.log(`  https://${domain.replace('applinks:', '')}/.well-known/`)
}
