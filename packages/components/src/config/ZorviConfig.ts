import {BuildVariant, BuildVariantToString, ResolveBuildVariant} from './buildVariants.ts'
import {Hosts, ServiceKeys} from './settings.ts'

type VariantSettings = {
  ANDROID_PACKAGE_NAME: string
  ANIMATIONS_DISABLED: boolean
  DEEP_LINK_SCHEME: string
  DEVELOPER_SETTINGS: boolean
  E2E_TEST_MODE?: boolean
  FIREBASE_DYNAMIC_LINK_HOST_NAMES: string[]
  FIREBASE_DYNAMIC_LINK_URL_SCHEME: string
  IOS_BUNDLE_ID: string
  UNIVERSAL_LINK_HOST_NAMES: string[]
  WEB_APP_DOMAIN: string
}

/** The settings that differ between build variants. */
export type ZorviConfig = VariantSettings &
  typeof ServiceKeys & {
    BUILD_VARIANT: BuildVariant
    BUILD_VARIANT_STRING: string
  }

const mainLinkHost = `link.${Hosts.link}`
const releaseLinkHosts = [mainLinkHost, `link.${Hosts.linkSecond}`, Hosts.linkLegacy]

const variantSettings = (variant: BuildVariant): VariantSettings => {
  switch (variant) {
    case BuildVariant.ALPHA:
      return {
        ANDROID_PACKAGE_NAME: 'com.danvik.debug',
        ANIMATIONS_DISABLED: false,
        DEEP_LINK_SCHEME: 'zorvi-alpha',
        DEVELOPER_SETTINGS: true,
        FIREBASE_DYNAMIC_LINK_HOST_NAMES: [
          mainLinkHost,
          `dev.link.${Hosts.link}`,
          `dev.link.${Hosts.linkSecond}`,
          Hosts.linkLegacyDevelopment,
        ],
        FIREBASE_DYNAMIC_LINK_URL_SCHEME: 'dev.link',
        IOS_BUNDLE_ID: 'com.danvik.debug',
        UNIVERSAL_LINK_HOST_NAMES: [Hosts.webProduction, Hosts.webAlpha, Hosts.webBeta],
        WEB_APP_DOMAIN: `https://${Hosts.webAlpha}`,
      }
    case BuildVariant.BETA:
      return {
        ANDROID_PACKAGE_NAME: 'com.danvik.staging',
        ANIMATIONS_DISABLED: false,
        DEEP_LINK_SCHEME: 'zorvi-beta',
        DEVELOPER_SETTINGS: true,
        FIREBASE_DYNAMIC_LINK_HOST_NAMES: [...releaseLinkHosts],
        FIREBASE_DYNAMIC_LINK_URL_SCHEME: 'link',
        IOS_BUNDLE_ID: 'com.danvik.staging',
        UNIVERSAL_LINK_HOST_NAMES: [Hosts.webProduction, Hosts.webBeta],
        WEB_APP_DOMAIN: `https://${Hosts.webBeta}`,
      }
    case BuildVariant.DEMO:
      return {
        ANDROID_PACKAGE_NAME: '',
        ANIMATIONS_DISABLED: false,
        DEEP_LINK_SCHEME: '',
        DEVELOPER_SETTINGS: false,
        FIREBASE_DYNAMIC_LINK_HOST_NAMES: [],
        FIREBASE_DYNAMIC_LINK_URL_SCHEME: 'link',
        IOS_BUNDLE_ID: '',
        UNIVERSAL_LINK_HOST_NAMES: [],
        WEB_APP_DOMAIN: `https://${Hosts.webDemo}`,
      }
    case BuildVariant.E2E:
      return {
        ANDROID_PACKAGE_NAME: 'com.danvik.e2e',
        ANIMATIONS_DISABLED: true,
        DEEP_LINK_SCHEME: 'zorvi-e2e',
        DEVELOPER_SETTINGS: false,
        E2E_TEST_MODE: true,
        FIREBASE_DYNAMIC_LINK_HOST_NAMES: [mainLinkHost],
        FIREBASE_DYNAMIC_LINK_URL_SCHEME: 'link',
        IOS_BUNDLE_ID: 'com.danvik.e2e',
        UNIVERSAL_LINK_HOST_NAMES: [Hosts.webProduction],
        WEB_APP_DOMAIN: `https://${Hosts.webE2e}`,
      }
    default:
      return {
        ANDROID_PACKAGE_NAME: 'com.danvik',
        ANIMATIONS_DISABLED: false,
        DEEP_LINK_SCHEME: 'zorvi',
        DEVELOPER_SETTINGS: false,
        FIREBASE_DYNAMIC_LINK_HOST_NAMES: [...releaseLinkHosts],
        FIREBASE_DYNAMIC_LINK_URL_SCHEME: 'link',
        IOS_BUNDLE_ID: 'com.thedanvik.Danvik',
        UNIVERSAL_LINK_HOST_NAMES: [Hosts.webProduction],
        WEB_APP_DOMAIN: `https://${Hosts.webProduction}`,
      }
  }
}

/** Returns a new object on each call, so that callers may modify it. */
export const GetZorviConfig = (variantText?: string): ZorviConfig => {
  const variant = ResolveBuildVariant(variantText)
  return {
    ...ServiceKeys,
    ...variantSettings(variant),
    BUILD_VARIANT: variant,
    BUILD_VARIANT_STRING: BuildVariantToString(variant) ?? 'prod',
  }
}

/** @public */
export const ResolveHostForBuildVariant = (variant: number) => {
  switch (variant) {
    case BuildVariant.ALPHA:
      return `https://${Hosts.webAlpha}`
    case BuildVariant.BETA:
      return `https://${Hosts.webBeta}`
    case BuildVariant.DEMO:
      return `https://${Hosts.webDemo}`
    default:
      // End-to-end builds only open web links to the production host.
      return `https://${Hosts.webProduction}`
  }
}

/** @public */
export const ResolveAuthHostForBuildVariant = (variant: number) => {
  switch (variant) {
    case BuildVariant.ALPHA:
    case BuildVariant.E2E:
      return 'http://localhost:3000'
    case BuildVariant.BETA:
      return `https://${Hosts.authBeta}`
    case BuildVariant.DEMO:
      return `https://${Hosts.webDemo}`
    default:
      return `https://${Hosts.authProduction}`
  }
}
