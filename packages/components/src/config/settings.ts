/**
 * What a build is given from outside: keys, hosts and addresses. Each is an environment variable
 * of the build, listed with its meaning in packages/app/.env.example; the bundler writes the values
 * into the script. None has a secret default, and an absent key leaves its service silent.
 */
const text = (value: string | undefined, fallback = '') => value || fallback

export const BuildSettings = {
  BUILD_VARIANT: text(process.env.EXPO_PUBLIC_BUILD_VARIANT),
  BUILD_VARIANT_STRING: text(process.env.EXPO_PUBLIC_BUILD_VARIANT, 'prod'),
  EMULATOR_HOST: text(process.env.EXPO_PUBLIC_EMULATOR_HOST, 'localhost'),
  EMULATOR_PORT_OFFSET: Number(process.env.EXPO_PUBLIC_EMULATOR_PORT_OFFSET || 0),
}

export const ServiceKeys = {
  AMPLITUDE_API_KEY_AUTHENTICATED: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_AUTHENTICATED),
  AMPLITUDE_API_KEY_COMMUNITIES: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_COMMUNITIES),
  AMPLITUDE_API_KEY_MARKETPLACES: text(process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY_MARKETPLACES),
  /** Without one the app doesn't offer Apple Pay. */
  APPLE_PAY_MERCHANT_ID: text(process.env.EXPO_PUBLIC_APPLE_PAY_MERCHANT_ID),
  BUNNY_STREAM_API_KEY: text(process.env.EXPO_PUBLIC_BUNNY_STREAM_API_KEY),
  BUNNY_STREAM_PULL_ZONE: text(process.env.EXPO_PUBLIC_BUNNY_STREAM_PULL_ZONE),
  BUNNY_STREAM_VIDEO_LIBRARY_ID: Number(process.env.EXPO_PUBLIC_BUNNY_STREAM_VIDEO_LIBRARY_ID || 0),
  FACEBOOK_APP_ID: text(process.env.EXPO_PUBLIC_FACEBOOK_APP_ID),
  GIPHY_API_KEY: text(process.env.EXPO_PUBLIC_GIPHY_API_KEY),
  GIPHY_HOST: text(process.env.EXPO_PUBLIC_GIPHY_HOST, 'https://api.giphy.com'),
  GOOGLE_PLACES_API_KEY: text(process.env.EXPO_PUBLIC_GOOGLE_PLACES_API_KEY),
  GOOGLE_SIGN_IN_WEB_CLIENT_ID: text(process.env.EXPO_PUBLIC_GOOGLE_SIGN_IN_WEB_CLIENT_ID),
  MIXPANEL_PROJECT_TOKEN: text(process.env.EXPO_PUBLIC_MIXPANEL_PROJECT_TOKEN),
  SENTRY_DSN: text(process.env.EXPO_PUBLIC_SENTRY_DSN),
  STRIPE_CONNECT_ACCOUNT_ID: text(process.env.EXPO_PUBLIC_STRIPE_CONNECT_ACCOUNT_ID),
  STRIPE_PREMIUM_PRODUCT_ID: text(process.env.EXPO_PUBLIC_STRIPE_PREMIUM_PRODUCT_ID),
  STRIPE_PUBLISHABLE_KEY: text(process.env.EXPO_PUBLIC_STRIPE_PUBLISHABLE_KEY),
  WEB_RECAPTCHA_KEY: text(process.env.EXPO_PUBLIC_WEB_RECAPTCHA_KEY),
}

export const StatsigClientKey = text(process.env.EXPO_PUBLIC_STATSIG_CLIENT_KEY)

export const FirebaseSettings = {
  apiKey: text(process.env.EXPO_PUBLIC_FIREBASE_API_KEY, 'local'),
  appId: text(process.env.EXPO_PUBLIC_FIREBASE_APP_ID, '1:1:web:1'),
  databaseURL: text(process.env.EXPO_PUBLIC_FIREBASE_DATABASE_URL),
  functionsRegion: text(process.env.EXPO_PUBLIC_FIREBASE_FUNCTIONS_REGION, 'us-central1'),
  installationsHost: text(
    process.env.EXPO_PUBLIC_FIREBASE_INSTALLATIONS_HOST,
    'https://firebaseinstallations.googleapis.com',
  ),
  projectId: text(process.env.EXPO_PUBLIC_FIREBASE_PROJECT_ID, 'demo-zorvi'),
  storageBucket: text(process.env.EXPO_PUBLIC_FIREBASE_STORAGE_BUCKET, 'demo-zorvi.appspot.com'),
}

/**
 * Where stored pictures lie, and the image CDN that resizes them. A build without a CDN loads the
 * pictures themselves.
 */
export const ImageCdn = {
  /** Takes the place of the storage's download address. */
  downloadCdn: text(process.env.EXPO_PUBLIC_IMAGE_CDN_DOWNLOAD),
  /** What the addresses of both CDNs begin with. */
  prefix: text(process.env.EXPO_PUBLIC_IMAGE_CDN_PREFIX),
  storageApi: text(process.env.EXPO_PUBLIC_STORAGE_API, 'https://storage.googleapis.com'),
  /** Takes the place of the storage's programming interface. */
  storageApiCdn: text(process.env.EXPO_PUBLIC_IMAGE_CDN_API),
  storageDownload: text(
    process.env.EXPO_PUBLIC_STORAGE_DOWNLOAD,
    'https://firebasestorage.googleapis.com',
  ),
}

/** Hosts below reserved names stand in until a build names its own. */
export const Hosts = {
  authBeta: text(process.env.EXPO_PUBLIC_AUTH_HOST_BETA, 'auth-beta.zorvi.example'),
  authProduction: text(process.env.EXPO_PUBLIC_AUTH_HOST_PRODUCTION, 'auth.zorvi.example'),
  /** Stands before a group's own short link. */
  groupLink: text(process.env.EXPO_PUBLIC_GROUP_LINK_HOST, 'zorvi.example'),
  /** The product's web domain; the link hosts stand under it. */
  link: text(process.env.EXPO_PUBLIC_LINK_DOMAIN, 'zorvi.example'),
  linkLegacy: text(process.env.EXPO_PUBLIC_LINK_HOST_LEGACY, 'zorvi.links.example'),
  linkLegacyDevelopment: text(
    process.env.EXPO_PUBLIC_LINK_HOST_LEGACY_DEVELOPMENT,
    'zorvi-dev.links.example',
  ),
  linkSecond: text(process.env.EXPO_PUBLIC_LINK_DOMAIN_SECOND, 'zorvi-groups.example'),
  /** A social network's link shortener, which visitors from there come through. */
  socialLinkShortener: text(process.env.EXPO_PUBLIC_SOCIAL_LINK_SHORTENER),
  webAlpha: text(process.env.EXPO_PUBLIC_WEB_HOST_ALPHA, 'alpha.zorvi.example'),
  webBeta: text(process.env.EXPO_PUBLIC_WEB_HOST_BETA, 'beta.zorvi.example'),
  webDemo: text(process.env.EXPO_PUBLIC_WEB_HOST_DEMO, 'demo.zorvi.example'),
  webE2e: text(process.env.EXPO_PUBLIC_WEB_HOST_E2E, 'e2e.zorvi.example'),
  webProduction: text(process.env.EXPO_PUBLIC_WEB_HOST_PRODUCTION, 'app.zorvi.example'),
}

export const Addresses = {
  /** Apple's number of the app's store listing. */
  appStoreId: text(process.env.EXPO_PUBLIC_APP_STORE_ID),
  /** Where groups link the account that they are paid through. */
  connect: text(process.env.EXPO_PUBLIC_STRIPE_CONNECT_ADDRESS, 'https://connect.stripe.com'),
  exampleEmail: text(process.env.EXPO_PUBLIC_EXAMPLE_EMAIL, 'you@zorvi.example'),
  exampleLink: text(process.env.EXPO_PUBLIC_EXAMPLE_LINK, 'https://www.zorvi.example'),
  /** Explains where Mailchimp's keys are found. */
  mailchimpHelp: text(
    process.env.EXPO_PUBLIC_MAILCHIMP_HELP,
    'https://mailchimp.com/help/about-api-keys/',
  ),
  /** Makes short links; without one, long links are shared. */
  shortLinkService: text(process.env.EXPO_PUBLIC_SHORT_LINK_SERVICE),
  support: text(process.env.EXPO_PUBLIC_SUPPORT_EMAIL, 'support@zorvi.example'),
  /** The product's website, with its terms, its privacy notice and the help pages. */
  website: text(process.env.EXPO_PUBLIC_WEBSITE, 'https://www.zorvi.example'),
}

/** Under which names a push carries its notification, as the back end that sends it calls them. */
export const NotificationDataKeys = {
  description: text(process.env.EXPO_PUBLIC_NOTIFICATION_DATA_KEY, 'notification'),
  options: text(process.env.EXPO_PUBLIC_NOTIFICATION_OPTIONS_KEY, 'notificationOptions'),
}

/** Shown where nobody has chosen a picture. */
export const DefaultPictures = {
  /** Invites people to let the app read their contacts. */
  contacts: text(process.env.EXPO_PUBLIC_CONTACTS_PICTURE),
  event: text(process.env.EXPO_PUBLIC_DEFAULT_EVENT_PICTURE),
  /** Tells those who run a group of discounts by role. */
  eventDiscount: text(process.env.EXPO_PUBLIC_EVENT_DISCOUNT_PICTURE),
  /** Invites a group to hold its first event. */
  firstEvent: text(process.env.EXPO_PUBLIC_FIRST_EVENT_PICTURE),
  /** A sample of the card that celebrates a member's first events. */
  milestoneCard: text(process.env.EXPO_PUBLIC_MILESTONE_CARD_PICTURE),
  group: text(process.env.EXPO_PUBLIC_DEFAULT_GROUP_PICTURE),
  /** Introduces paid membership to a group's leaders. */
  paidMembership: text(process.env.EXPO_PUBLIC_PAID_MEMBERSHIP_PICTURE),
  /** Older versions of the app show these in place of a message's pictures, or of its video. */
  updateForImage: text(process.env.EXPO_PUBLIC_UPDATE_FOR_IMAGE_PICTURE),
  updateForVideo: text(process.env.EXPO_PUBLIC_UPDATE_FOR_VIDEO_PICTURE),
  /** What a shared link shows where its group has no picture. */
  linkPreview: text(process.env.EXPO_PUBLIC_LINK_PREVIEW_PICTURE),
}

/** The group whose members are the app's support team. */
export const PrimarySupportGroupId = text(process.env.EXPO_PUBLIC_PRIMARY_SUPPORT_GROUP_ID)
/** A second group of helpers, treated alike on every screen. */
export const SecondSupportGroupId = text(process.env.EXPO_PUBLIC_SECOND_SUPPORT_GROUP_ID)

/** After how many days a group hides a member who stays away, where it isn't the usual number. */
export const InactiveThresholdOverrides: Readonly<Record<string, number>> = Object.fromEntries(
  text(process.env.EXPO_PUBLIC_INACTIVE_THRESHOLDS)
    .split(',')
    .map(entry => entry.split(':'))
    .filter(([groupId, days]) => groupId && Number(days) > 0)
    .map(([groupId, days]) => [groupId, Number(days)]),
)

/** The groups whose events can open to some of their members first. */
export const PRIORITY_ACCESS_GROUP_IDS: ReadonlySet<string> = new Set(
  text(process.env.EXPO_PUBLIC_PRIORITY_ACCESS_GROUPS).split(',').filter(Boolean),
)

/** People who are never asked how they like the app. */
export const SurveyExcludedUserIds: ReadonlySet<string> = new Set(
  text(process.env.EXPO_PUBLIC_SURVEY_EXCLUDED_USERS).split(',').filter(Boolean),
)
